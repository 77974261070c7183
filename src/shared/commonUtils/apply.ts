import { commonUtils } from '.'

/** A callback for promise chains: calls `run` with `values` and ignores the promise's result. */
export const applyFunction = <Values extends unknown[], Result>(run: (...values: Values) => Result, ...values: Values) =>
  (): Result => run.apply(commonUtils, values)

/** A callback for promise chains: passes the promise's result, or its rejection, on to `run`. */
export const applyError = <Values extends unknown[], Result>(run: (...values: Values) => Result) =>
  (...values: Values): Result => run.apply(commonUtils, values)
