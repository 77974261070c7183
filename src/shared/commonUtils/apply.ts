import { commonUtils } from '.'

/** A step for promise chains: whatever it is called with, `run` gets the values that are given here. */
export const applyFunction = <Values extends unknown[], Result>(run: (...values: Values) => Result, ...values: Values) =>
  (): Result => run.apply(commonUtils, values)

/** The same with the values that the step is called with, such as a rejection. */
export const applyError = <Values extends unknown[], Result>(run: (...values: Values) => Result) =>
  (...values: Values): Result => run.apply(commonUtils, values)
