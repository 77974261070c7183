// @vitest-environment node
// What members do stays done: each answer that knows of it says so afterwards.
import { beforeEach, expect, test } from 'vitest'
import type { ClinicalSummary } from '@/modules/my_health/clinical_summary/clinicalSummary'
import { calls } from './calls'
import { hashed } from './secrets'
import { platform } from './server'

beforeEach(() => platform.reset())

const HEADERS = { accept: 'application/json', portal: 'orvia', 'app-portal': 'orvia', host: 'platform.test' }

/** Calls go by their endpoint key, with ids and query behind it: "GET allergies/101?type=2". A refusal is thrown. */
const askWith = (token: string) => async <Data>(call: string, body: object = {}): Promise<Data> => {
  const [, method, key, ids = '', query] = /^(\w+) ([^/?]+)\/?([^?]*)\??(.*)$/.exec(call)!
  const given = ids.split('/').filter(Boolean)
  const path = calls.find(([one, way, path]) => one === key && way === method && path.split('{').length - 1 === given.length)?.[2]
  const { body: answer, status } = await platform.handle({
    method: method!, path: path?.replace(/\{\w+\}/g, () => given.shift()!) ?? `${key!.split('.')[0]}/graphql`, body: { operationName: key!.split('.')[1], ...body },
    query: Object.fromEntries(new URLSearchParams(query)), headers: { ...HEADERS, authorization: `Token ${token}` },
  })
  if (status !== 200) throw new Error(`${status} ${JSON.stringify(answer)}`)
  return ((answer as { data?: Data }).data ?? answer) as Data
}
const askAs = (name: string) => askWith(platform.signIn(platform.members.find((one) => one.name === name)!))
type Ask = ReturnType<typeof askWith>

/** By whom, what they do and look at, and what that shows. */
const cases: Record<string, [as: string, does: (ask: Ask) => Promise<unknown>, shows: unknown]> = {
  // Accounts
  'whoever registers by a sample’s name has a record of their own': ['ada', async (ask) => {
    const user = { email: 'ada@new.test', password: hashed('N3w!password'), first_name: 'Ada', last_name: 'New', date_of_birth: '1990-01-01', gender: 'F', phone: '2025550177' }
    const { auth_token } = await ask<{ auth_token: string }>('POST register', { user })
    const { summary } = await askWith(auth_token)<ClinicalSummary>('GET clinical_summary_overview')
    return summary.diagnosis
  }, []],
}

test.each(Object.entries(cases))('%s', async (_, [name, does, shows]) => {
  expect(await does(askAs(name))).toEqual(shows)
})
