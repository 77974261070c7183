// Platforms write the same thing in several ways. One sample member gets every record as the others don't, and the app reads both.

type Fields = Record<string, unknown>
const shout = (text: string) => text.toUpperCase()
/** "$640.00" and "1,240.50". */
const amount = (value: number) =>
  value.toLocaleString('en-US', value < 1_000 ? { style: 'currency', currency: 'USD' } : { minimumFractionDigits: 2 })
/** Names and other words stay as members have typed them, also "2024". */
const NO_WORDS = /^(?!.*(name|title|text|notes|summary|subject|description|instructions\w*|reaction|treatment|address_line_\d|number|code)$)/
const UNITS: Record<string, string | undefined> = { lbs: 'lb', cm: 'CM', Celsius: '°C', bpm: undefined }

/** What a field or value of this kind becomes. `isDetail`: one record was asked for, not a list of them. */
const rules: [field: RegExp, value: RegExp, write: (value: string, isDetail: boolean) => unknown][] = [
  [/(first|last|full|patient|physician)_name$|^member$|^alert_time_frame$/, /./, shout],
  [/email$/, /@/, (address) => address.replace(/^./, shout)],
  [/(^|_)id$/, /^\d+$/, String],
  [/phone/, /^(\+1)?\d{10}$/, (phone, isDetail) => `${isDetail ? '+1' : ''}${phone.slice(-10)}`],
  [/(paid|owe|amount|applied|deductible|out_of_pocket|by_self|by_insurance)$/, /^-?\d+(\.\d+)?$/, (value) => amount(Number(value))],
  [/^(value|most_recent_value|refills_remaining|days_supply|quantity)$/, /^\d/, String],
  [/^unit$/, /^(lbs|cm|Celsius|bpm)$/, (unit) => UNITS[unit]],
  [NO_WORDS, /^\d{4}-\d\d-\d\d$/, (day) => `${day}T00:00:00Z`],
  [/./, /\p{L}['’]\p{L}/u, (text, isDetail) => text.replace(/(?<=\p{L})['’](?=\p{L})/gu, isDetail ? '’' : '\'')],
]
/** Fields that only the list or only the record itself has, or has under another name. */
const records: Record<string, (record: Fields, isDetail: boolean) => Fields> = {
  'family_history_tree.base': ({ email, ...relative }, isDetail) => isDetail ? { ...relative, email } : relative,
  'kinfold_list': ({ first_name, last_name, ...person }) =>
    first_name ? { ...person, invitee_first_name: first_name, invitee_last_name: last_name } : person,
  'payor.base': ({ tier: _, ...plan }) => plan,
  'labs': withOpenRange, 'lab_panels': withOpenRange,
}
/** A healthy range has one end, or stands in words. */
function withOpenRange(test: Fields): Fields {
  if (!('reference_low' in test && 'reference_high' in test)) return test
  const { graph_high: _high, graph_low: _low, reference_high, reference_low, ...rest } = test
  return Number(test.id) % 2 ? { ...rest, reference_high } : { ...rest, graph_range: `${String(reference_low)} to ${String(reference_high)}` }
}

/** How the app is set up, and what members choose from, is the same for all. Only what they have ticked comes in any order. */
const IS_SETTLED = /settings|features|configurations|choices|permission|types|options|quiz|questionnaire|protocol/i
export function writtenOtherwise(data: unknown, key: string, ids: string[], isTurned: boolean): unknown {
  const isSettled = IS_SETTLED.test(key)
  const isDetail = ids.length > 0
  return JSON.parse(JSON.stringify(data), (field: string, value: unknown) => {
    if (Array.isArray(value)) {
      return isTurned && (!isSettled || field === 'current_value') && value.every((item) => typeof item !== 'object') ? value.reverse() : value
    }
    if (isSettled) return value
    if (value && typeof value === 'object') return records[key]?.(value as Fields, isDetail) ?? value
    if (typeof value !== 'string' && typeof value !== 'number') return value
    return rules.reduce<unknown>((written, [name, kind, write]) =>
      name.test(field) && kind.test(String(written)) ? write(String(written), isDetail) : written, value)
  })
}

/** Their choices keep the ids that they have for everybody, and whatever else is answered was typed. */
const IS_ANSWER = /quiz|questionnaire|survey|health_history/
/** The app sends ids as it got them, and the areas know them as numbers. */
export const readOtherwise = (body: Fields, key: string): Fields =>
  JSON.parse(JSON.stringify(body), (field, value: unknown) => {
    const mayBeId = IS_ANSWER.test(key) ? field.endsWith('_id') : NO_WORDS.test(field)
    return mayBeId && typeof value === 'string' && /^[1-9]\d{0,3}$/.test(value) ? Number(value) : value
  }) as Fields
