/** Class that gives a page, and whatever leads there, the colour of its part of the app. */
export type Area = `area-${'me' | 'health' | 'medicines' | 'care' | 'kinfold' | 'money' | 'journey' | 'help'}`

const named = (words: string) => new RegExp(words.split(' ').join('|'))

// Parts of state names; the first line that fits decides. Whatever fits none is about the member.
const AREAS: [Area, RegExp][] = [
  ['area-care', named('virtual_health telemedicine')],
  ['area-kinfold', named('kinfold parent_attestation minor_account')],
  ['area-medicines', named('medicine medication medrefill formulary prescription pharmac pricing')],
  ['area-journey', named(
    'journey challenge reward achievement badge video_transcript ^questionnaire_ program affidavit feature_detail')],
  ['area-money', named(
    '^claim billing insurance payor ^plan_ id_card eob quenby records_transfer coffee_page estimates accountsummary financial '
    + '_document$ your_documents')],
  ['area-health', named(
    'clinical encounter health_timeline health_data health_id health_assessments labs lab_detail allerg family_ '
    + 'fitness sources care_need care_plan medical_ quiz assessment questionnaire letters growthchart')],
  ['area-care', named(
    'doctor facility provide portal rezirire care speciality emergency appointment scheduling visit virtual teladoc '
    + 'telemedicine symptom price_compare vaccine squeeze messages mychart')],
  ['area-help', named(
    'support knowledge chat lifeworks covid resource explore place transportation parking spot map route_preview '
    + 'location favorites valet')],
]

export const areaOf = (state = ''): Area => AREAS.find(([, names]) => names.test(state))?.[0] ?? 'area-me'
