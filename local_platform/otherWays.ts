// Platforms write the same value in several formats. Orla gets those
// that other members don't, to show whether the app reads them, too.

type Fields = Record<string, unknown>
const shout = (text: string) => text.toUpperCase()
/** "$640.00" and "1,240.50". */
const amount = (value: number) =>
  value.toLocaleString('en-US', value < 1_000 ? { style: 'currency', currency: 'USD' } : { minimumFractionDigits: 2 })
/** Matches names of fields that hold no text. In the others, a text like "2024" stays as it is. */
const NO_WORDS = /^(?!.*(name|title|text|notes|summary|subject|description|instructions\w*|reaction|treatment|address_line_\d|number|code)$)/
const UNITS: Record<string, string | undefined> = { lbs: 'lb', cm: 'CM', Celsius: '°C', bpm: undefined }

/** How the value of a matching field is written. `isDetail`: one record was asked for, not a list. */
const rules: [field: RegExp, value: RegExp, write: (value: string, isDetail: boolean) => unknown][] = [
  [/(first|last|full|patient|physician)_name$|^member$|^alert_time_frame$/, /./, shout],
  [/email$/, /@/, (address) => address.replace(/^./, shout)],
  [/(^|_)id$/, /^\d+$/, String],
  [/phone/, /^(\+1)?\d{10}$/, (phone, isDetail) => `${isDetail ? '+1' : ''}${phone.slice(-10)}`],
  [/(paid|owe|amount|applied|deductible|out_of_pocket|by_self|by_insurance)$/, /^-?\d+(\.\d+)?$/, (value) => amount(Number(value))],
  [/^(value|most_recent_value|refills_remaining|days_supply|quantity)$/, /^\d/, String],
  [/strength$/, /^\d+$/, (strength) => `${strength}.0`],
  [/strength_measure$/, /./, shout],
  [/^unit$/, /^(lbs|cm|Celsius|bpm)$/, (unit) => UNITS[unit]],
  [NO_WORDS, /^\d{4}-\d\d-\d\d$/, (day) => `${day}T00:00:00Z`],
  [/./, /\p{L}['’]\p{L}/u, (text, isDetail) => text.replace(/(?<=\p{L})['’](?=\p{L})/gu, isDetail ? '’' : '\'')],
]
/** Changes whole records: some lack a field in the list or in detail, or name it differently. */
const records: Record<string, (record: Fields, isDetail: boolean) => Fields> = {
  'family_history_tree.base': ({ email, ...relative }, isDetail) => isDetail ? { ...relative, email } : relative,
  'kinfold_list': ({ first_name, last_name, ...person }) =>
    first_name ? { ...person, invitee_first_name: first_name, invitee_last_name: last_name } : person,
  'payor.base': ({ tier: _, ...plan }) => plan,
  'labs': withOpenRange, 'lab_panels': withOpenRange,
}
/** Leaves out one end of a healthy range, or writes the range as text. Each third test keeps its scale. */
function withOpenRange(test: Fields): Fields {
  const way = Number(test.id) % 3
  if (!way || !('reference_low' in test && 'reference_high' in test)) return test
  const { graph_high: _high, graph_low: _low, reference_high, reference_low, ...rest } = test
  return way === 1 ? { ...rest, reference_high } : { ...rest, graph_range: `${String(reference_low)} to ${String(reference_high)}` }
}

/**
 * Answers that hold settings, choices or questionnaires keep their
 * formats. Only the order of ticked choices (`current_value`) may change.
 */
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

/** In answers to questions, only `..._id` fields hold ids; other numbers may be typed. */
const IS_ANSWER = /quiz|questionnaire|survey|health_history/
/** The app sends ids back as the texts that it got; handlers expect numbers. */
export const readOtherwise = (body: Fields, key: string): Fields =>
  JSON.parse(JSON.stringify(body), (field, value: unknown) => {
    const mayBeId = IS_ANSWER.test(key) ? field.endsWith('_id') : NO_WORDS.test(field)
    return mayBeId && typeof value === 'string' && /^[1-9]\d{0,3}$/.test(value) ? Number(value) : value
  }) as Fields
