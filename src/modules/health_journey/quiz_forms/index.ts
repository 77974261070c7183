// Forms for the quizzes and the medical history: built from the server's records, sent back, and summed up.
export * from './allergies'
export * from './answers'
export * from './diseases'
export * from './readOnlyQuestions'
export * from './surgeries'
export * from './teladoc'
export { addModelToObject } from './rows'
export type * from './records'
