import { commonUtils } from '.'

/** A callback for promise chains: calls `run` with `values`, whatever the promise brings. */
export const applyFunction = <Values extends unknown[], Result>(run: (...values: Values) => Result, ...values: Values) =>
  (): Result => run.apply(commonUtils, values)

/** A callback that passes what the promise brings on to `run`, such as a rejection. */
export const applyError = <Values extends unknown[], Result>(run: (...values: Values) => Result) =>
  (...values: Values): Result => run.apply(commonUtils, values)
