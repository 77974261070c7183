/** Class that gives a page, and whatever leads there, the colour of its part of the app. */
export type Area =
  | 'area-me' | 'area-health' | 'area-medicines' | 'area-care' | 'area-kinfold' | 'area-money' | 'area-journey' | 'area-help'

// Parts of state names; the first line that fits decides. Whatever fits none is about the member.
const AREAS: [Area, RegExp][] = [
  ['area-kinfold', /kinfold|parent_attestation|minor_account/],
  ['area-medicines', /medicine|medication|medrefill|formulary|prescription|pharmac|pricing/],
  ['area-journey', /journey|challenge|reward|achievement|badge|video_transcript|program|affidavit|feature_detail/],
  ['area-money', /^claim|billing|insurance|payor|^plan_|id_card|eob|quenby|records_transfer|estimates|accountsummary|financial|_document$|your_documents/],
  ['area-health', /clinical|encounter|health_(timeline|data|id|assessments)|lab(s|_detail)|allerg|family_|fitness|sources|care_need|care_plan|medical_|quiz|assessment|questionnaire|letters|growthchart/],
  ['area-care', /doctor|facility|provide|portal|rezirire|care|speciality|emergency|appointment|scheduling|visit|virtual|teladoc|telemedicine|symptom|price_compare|vaccine|squeeze|messages|mychart/],
  ['area-help', /support|knowledge|chat|lifeworks|covid|resource|explore|place|transportation|parking|spot|map|route_preview|location|favorites|valet/],
]

export const areaOf = (state = ''): Area => AREAS.find(([, names]) => names.test(state))?.[0] ?? 'area-me'
