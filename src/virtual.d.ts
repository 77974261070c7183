/**
 * Types the environment module by the shape of the local JSON.
 */
declare module 'virtual:environment' {
  const record: typeof import('../environments/local.json')
  export default record
}
