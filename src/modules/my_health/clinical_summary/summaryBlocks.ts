/*
 * Turns a member's clinical summary into a list of display blocks, each with a heading, rows and a
 * text for when it is empty. `summaryBlocks` first builds the whole list, then drops what is
 * hidden or may not be read, and withdraws the "Add" type where adding isn't possible. Rows are
 * functions, so helpers such as `medicineRow` and `immunizationRow` run only when a row is asked
 * for. Nothing is loaded or saved here: clicks go to the callbacks in `view`, and rights and
 * edition switches come from there too.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { KinfoldSectionPermissions, Section } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import { isAlike } from '@/core/sending/isAlike'
import { fromUTC, shownDay, toDay } from '@/core/texts/days'
import { isCalled } from '@/core/texts/isCalled'
import moment from '@/core/texts/moment'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import { unitOf } from '@/shared/filters/units'
import { medicineStrength } from '@/shared/summary_block/medicineFacts'
import type {
  ClinicalSummary, SummaryImmunization, SummaryMedication, SummaryTreatment, SummaryVital,
} from './clinicalSummary'
import { physicianName } from './physicianName'

/**
 * These ids name a block and are also handed to `openMedicine` as `scrollTo`, so both uses have to
 * take the same constant for the way back to find its block.
 */
const { CLINICAL_SUMMARY_SCROLL_ID, IMMUNIZATION_CATEGORY_COVID } = OV_CONSTANTS

/**
 * Taken from the keys of the constant, so a block can't name a type that has no entry there.
 */
export type AddType = keyof typeof OV_CONSTANTS.TYPE_OF_MODAL
export interface SummaryRow {
  title: string
  /** Picture of the record's type. `null` shows an icon instead, `undefined` nothing. */
  image?: string | null
  /** "PRE" for prescription, "OTC" for over the counter. */
  chip?: string
  /** Label and value; what has no value is left out. */
  facts: [label: string, value?: string | number | null][]
  /** The unit in it may be markup. */
  reading?: string
  /** Doses by several practitioners unfold below the row. */
  doses?: { provider: string, date: string }[]
  /**
   * Missing where a click leads nowhere, as with a care plan that has no detail or a diagnosis the
   * member didn't report.
   */
  open?: () => void
}
export interface SummaryBlock {
  /** Other screens lead back to the block with this id as `scrollTo`. */
  id: string
  heading: string
  /**
   * Key into `rights`: `read` decides whether the block stays, `all` whether its `addType` does.
   * Blocks may share a section, as both medication blocks do.
   */
  section: Section
  /** Functions, so that a record with missing fields only fails its own row. */
  rows: (() => SummaryRow)[]
  /**
   * May hold `[[clickButton]]…[[end]]` around words that act as a button, as in the family
   * history.
   */
  empty: string
  /** The kind that "Add" adds. Without it there is no such button. */
  addType?: AddType
  /** Kinds of records in the block. While one of them reloads, the block shows as loading. */
  kinds?: (string | undefined)[]
  banner?: string | null
  /** Leaves the block out, whatever the rights. */
  isHidden?: boolean
}

export interface SummaryView {
  rights: KinfoldSectionPermissions
  /** Whether records come from the health data service. Only some kinds can then be added, and surgeries are listed with procedures. */
  isNewer: boolean
  /** Some editions leave a few blocks out. */
  hasAllBlocks: boolean
  hasJourneys: boolean
  familyHasNoDiagnoses: boolean
  /**
   * Takes names such as "surgeries" or "immunizations", which are not the keys of `rights`
   * ("surgery", "immunization"). Mixing them up would ask about the wrong section.
   */
  hidesProviders: (section: string) => boolean
  openCareNeed: (careNeedId: number, name: string) => void
  openCarePlan: (id: number, mixpanelName: string) => void
  openMedicine: (id: number, scrollTo: string) => void
  editDiagnosis: (id: number) => void
}

/**
 * Read once when the module loads, so `Orvia.filters` must be set before this module is imported.
 */
const { filters } = Orvia
const day = (date?: string | null) => shownDay(fromUTC(date))
/** Not converted to local time: a surgery's month is the same everywhere. */
const writtenMonth = (date?: string | null) => toDay(date)?.format('MM/YYYY')

/**
 * `more` goes before the dosage, which is how historical medications put the prescribing physician
 * first. With `showsGeneric` false, the generic fact has no value even if a generic exists.
 */
function medicineRow(
  { category, frequency, pharmaceutical }: SummaryMedication, open: () => void, showsGeneric: boolean, more: SummaryRow['facts'] = [],
): SummaryRow {
  const { generic_name, has_generic_available, name } = pharmaceutical
  // Missing parts are dropped before joining, so "10 mg" and "Daily" give "10 mg | Daily", while
  // "Daily" alone has no separator.
  const dosage = [medicineStrength({ pharmaceutical }), frequency].filter(Boolean).join(' | ')
  // A category other than the two listed finds no chip. An available generic without a name shows
  // as "Yes".
  return {
    title: name, chip: { prescription: 'PRE', otc: 'OTC' }[category], open,
    facts: [
      ...more, ['Dosage', dosage], ['Generic Available', has_generic_available && showsGeneric ? generic_name || translate('Yes') : undefined],
    ],
  }
}

function readingOf({ name, unit, value }: SummaryVital['result']) {
  // A value that gives 0 or no number skips both conversions and is shown as it was recorded. So
  // is a height whose unit `unitOf` doesn't know.
  const number = numberOf(value)
  // Convert the height of the body, but no fundal height, and no percentile, ratio or score, whose unit may be missing.
  if (/^(?!.*(fund|percentile|ratio|score)).*height/i.test(name) && number && (!unit || unitOf(unit))) return filters.toFeetInch(number, unit ?? undefined)
  // One decimal is kept even for whole degrees: 99 becomes "99.0 °F".
  if (/temperature/i.test(name) && number) return `${filters.toFahrenheit(number, unit ?? undefined).toFixed(1)} °F`
  // Zero is a real reading, so it is kept while null, undefined and empty text are dropped: 0
  // without a unit gives "0", not an empty string.
  return [value, unit && translate(unit)].filter((part) => part || part === 0).join(' ')
}

function immunizationRow(immunization: SummaryImmunization, hidesProvider: boolean): SummaryRow {
  const { category, date, multiple_physician_locations, multiple_practitioners, name, provider_name } = immunization
  const places = multiple_physician_locations ?? []
  const isCovid = category === IMMUNIZATION_CATEGORY_COVID
  // Places and practitioners are matched by position, so both lists must stay in the same order. A
  // COVID dose names its place instead of its practitioner, or "Unknown" if the list of places is
  // shorter. With providers hidden, the word "Date" takes the provider's position, so the dose's
  // date still has a label.
  const doses = (multiple_practitioners ?? []).map(({ date, practitioner }, index) => ({
    provider: hidesProvider ? translate('Date') : isCovid ? places[index] || translate('Unknown') : practitioner, date: day(date) ?? '-',
  }))
  const several = translate('Multiple')
  // Several COVID places count as "Multiple" even without a list of practitioners. Two places and
  // no practitioners thus give provider "Multiple" but the record's own date, because the date
  // below looks at `doses` alone.
  const provider = doses.length || (isCovid && places.length > 1) ? several : (isCovid && places[0]) || provider_name
  return {
    title: name, doses: doses.length ? doses : undefined,
    facts: [['Provider', hidesProvider ? undefined : provider], ['Date', doses.length ? several : day(date)]],
  }
}

/** The blocks of the health summary that the acting member may see. */
export function summaryBlocks(overview: ClinicalSummary, view: SummaryView): SummaryBlock[] {
  const { extra_data, summary, use_care_need_old_flow } = overview
  const { hasAllBlocks, hidesProviders, isNewer, rights } = view
  const today = moment().startOf('day')
  const procedures = summary.procedures ?? []
  // Splits procedures into upcoming and historical. Today's midnight itself is not after `today`,
  // so it counts as historical, while a later time today is upcoming. A procedure without a date
  // is historical, so each one lands in exactly one of the two lists.
  const isToCome = ({ date }: SummaryTreatment) => !!fromUTC(date)?.isAfter(today)

  // Only "surgeries" fills a missing physician with "NA". The combined block passes that name too,
  // so its procedures get "NA" as well. Merged surgeries arrive with a name already worked out, so
  // `physicianName` must also accept its own result.
  const treatments = (entries: SummaryTreatment[], section: string, dateOf = day): SummaryBlock['rows'] => entries.map((entry) => () => ({
    title: entry.type,
    facts: [
      ['Physician', hidesProviders(section) ? undefined : physicianName(entry.physician) ?? (section === 'surgeries' ? translate('NA') : undefined)],
      ['Date', dateOf(entry.date)],
    ],
  }))
  // No date counts as 0, the start of 1970, which puts undated entries after the recent ones when
  // sorted newest first.
  const valueOf = ({ date }: SummaryTreatment) => fromUTC(date)?.valueOf() ?? 0
  const surgeries = summary.surgeries ?? []
  // The combined block is guarded by the right to surgeries alone. Without this check, it would
  // show procedures to someone who may read only surgeries.
  const readable = rights.procedure.read ? procedures : []
  // Both date and type must match, so the same operation on another day stays a separate row. It
  // is curried to serve directly as the test in `filter` and `some`.
  const isSame = (one: SummaryTreatment) => ({ date, type }: SummaryTreatment) => isAlike(one.date, date) && isAlike(one.type, type)
  /** Surgeries and procedures in one list. An operation found in both shows once, with the physician that either names. */
  const newestFirst = [
    ...surgeries.map((surgery) => ({
      ...surgery, physician: [surgery, ...readable.filter(isSame(surgery))].map(({ physician }) => physicianName(physician)).find(Boolean),
    })),
    ...readable.filter((procedure) => !surgeries.some(isSame(procedure))),
  ].sort((one, other) => valueOf(other) - valueOf(one))

  // The order here is the order returned. Work on whole lists, such as filtering and sorting,
  // happens now rather than inside a row's function, so it has to cope with missing fields itself,
  // as `one?.name` does for diagnoses. `isNewer` picks either the combined surgery block or the
  // three separate ones.
  const blocks: SummaryBlock[] = [
    {
      id: 'careNeeds', heading: 'Care Needs', section: 'careNeeds', isHidden: !view.hasJourneys,
      banner: overview.care_need_banner_content,
      rows: use_care_need_old_flow
        ? (summary.care_needs?.challenges ?? []).map(({ care_need_id, care_need_title, date }) => () => ({
            title: care_need_title, facts: [['Date Added', shownDay(date)]], open: () => view.openCareNeed(care_need_id, care_need_title),
          }))
        : (summary.eligible_care_needs ?? []).map(({ due_date, id, title }) => () =>
            ({ title, facts: [['Due Date', shownDay(due_date)]], open: () => view.openCareNeed(id, title) })),
      empty: extra_data?.has_insurance_or_medical_connection
        ? 'You don’t appear to have any care needs at this time. We’ll notify you the next time you’re due.'
        : 'To begin seeing care needs, please connect to your healthcare portals, such as your doctors or health plan.',
    },
    {
      id: 'carePlans', heading: 'Care Plans', section: 'carePlans', isHidden: !hasAllBlocks, addType: 'carePlans',
      rows: (summary.care_plans ?? []).map(({ date, has_detail, id, item, mixpanel_name }) => () => ({
        title: item, facts: [['Date Added', day(date)]], open: has_detail ? () => view.openCarePlan(id, mixpanel_name) : undefined,
      })),
      empty: 'To see care plans, please connect to your portals or add manually.',
    },
    {
      id: CLINICAL_SUMMARY_SCROLL_ID.ALLERGIES, heading: 'Allergies', section: 'allergy', addType: 'allergies',
      rows: (summary.allergies ?? []).map(({ allergy, name, severity }) => () => ({
        title: isCalled(allergy.name, 'Other') && name ? name : allergy.name, image: allergy.type?.image ?? null,
        facts: [['Type', allergy.type && translate(allergy.type.name)], ['Severity', severity && translate(severity)]],
      })),
      empty: 'To see allergies, please connect to your portals or add manually.',
    },
    {
      id: 'diagnosis', heading: 'Diagnoses', section: 'diagnose', addType: 'diagnosis',
      rows: (summary.diagnosis ?? []).filter((one) => one?.name).map(({ diagnosis_age, id, name, self_reported }) => () => ({
        title: name, facts: [['Age Diagnosed', diagnosis_age]],
        open: self_reported && rights.diagnose.all ? () => view.editDiagnosis(id) : undefined,
      })),
      empty: 'To see diagnoses, please connect to your portals or add manually.',
    },
    {
      id: CLINICAL_SUMMARY_SCROLL_ID.MEDICATIONS, heading: 'Active Medications', section: 'medication', addType: 'medications',
      rows: (summary.medications?.active_medications ?? []).map((medicine) => () =>
        medicineRow(medicine, () => view.openMedicine(medicine.id, CLINICAL_SUMMARY_SCROLL_ID.MEDICATIONS), hasAllBlocks)),
      empty: extra_data?.has_prescriptions
        ? 'We don’t see any current medicines for you. They can be added manually or by connecting with your healthcare portals.'
        : 'To see current medicines, please connect to your portals or add manually.',
    },
    {
      id: CLINICAL_SUMMARY_SCROLL_ID.HISTORICAL_MEDICATION, heading: 'Historical Medications', section: 'medication',
      rows: (summary.medications?.historical_medications ?? []).map((medicine) => () => medicineRow(
        medicine, () => view.openMedicine(medicine.id, CLINICAL_SUMMARY_SCROLL_ID.HISTORICAL_MEDICATION), true,
        [['Prescribing Physician', medicine.prescribed_by]])),
      empty: extra_data?.has_prescriptions
        ? 'We don’t see any past medicines for you. They can be added manually or by connecting with your healthcare portals.'
        : 'To see past medicines, please connect to your portals or add manually.',
    },
    {
      id: 'combineSurgeriesAndProcedures', heading: 'Surgeries & Procedures', section: 'surgery', isHidden: !isNewer,
      kinds: ['surgeries', 'historicalProcedure', 'upcomingProcedure'],
      rows: treatments(newestFirst, 'surgeries', writtenMonth),
      empty: 'To see surgeries and procedures, please connect to your portals or add manually.',
    },
    {
      id: 'surgeries', heading: 'Surgeries', section: 'surgery', isHidden: isNewer, addType: 'surgeries',
      rows: treatments(surgeries, 'surgeries', writtenMonth),
      empty: 'To see surgeries, please connect to your portals or add manually.',
    },
    {
      id: 'historicalProcedures', heading: 'Historical Procedures', section: 'procedure', isHidden: isNewer, addType: 'historicalProcedure',
      rows: treatments(procedures.filter((one) => !isToCome(one)), 'procedures'),
      empty: 'To see historical procedures, please connect to your portals or add manually.',
    },
    {
      id: 'upcomingProcedures', heading: 'Upcoming Procedures', section: 'procedure', isHidden: isNewer, addType: 'upcomingProcedure',
      rows: treatments(procedures.filter(isToCome), 'procedures'),
      empty: 'To see upcoming procedures, please connect to your portals or add manually.',
    },
    {
      id: 'encounters', heading: 'Recent Encounters', section: 'encounter', isHidden: !hasAllBlocks, addType: 'encounters',
      rows: (summary.encounters ?? []).map(({ description, encounter_date, physician }) => () => ({
        title: translate(description),
        facts: [
          ['Physician', hidesProviders('encounters') ? undefined : physicianName(physician) ?? translate('No Physician')],
          ['Date', day(encounter_date)],
        ],
      })),
      empty: 'To see recent visits, please connect to your portals or add manually.',
    },
    {
      id: 'vitals', heading: 'Vitals', section: 'vital', addType: 'vitals',
      rows: (summary.vitals ?? []).map(({ date, result }) => () =>
        ({ title: translate(result.name), reading: readingOf(result), facts: [['Date Updated', day(date) ?? '-']] })),
      empty: 'To see vitals, please connect to your portals or add manually.',
    },
    {
      id: 'immunizations', heading: 'Immunizations', section: 'immunization', addType: 'immunization',
      rows: (summary.immunizations ?? []).map((one) => () => immunizationRow(one, hidesProviders('immunizations'))),
      empty: 'To see immunizations, please connect to your portals or add manually.',
    },
    {
      id: 'familyHistory', heading: 'Family Health History', section: 'familyHistory', isHidden: !hasAllBlocks, addType: 'familyHealthHistory',
      rows: (summary.family_health_history ?? []).map(({ diagnosis, diagnosis_age, family_member }) => () =>
        ({ title: diagnosis, facts: [['Family Member', family_member], ['Onset Age', diagnosis_age]] })),
      empty: view.familyHasNoDiagnoses ? 'No Known Diagnoses for Connected Family Members'
        : !rights.familyHistory.all ? 'No family health history has been added.'
        : 'No family health history has been added. [[clickButton]]Invite a family member[[end]] to start seeing family history.',
    },
  ]
  // The kinds that can still be added when `isNewer` is set. `undefined` is in the type only so
  // that a block without `addType` can be looked up, which finds nothing.
  const addsToNewer: (AddType | undefined)[] = ['diagnosis', 'vitals']
  // The order of the spread matters. `kinds` comes before it, so a block's own list replaces the
  // default, and `addType` after it, so the checked value wins. The default uses the type from
  // before the check: with `isNewer`, medications lose their "Add" button but still show as
  // loading when they reload.
  return blocks.filter(({ isHidden, section }) => !isHidden && rights[section].read).map((block) => ({
    kinds: [block.addType], ...block,
    addType: rights[block.section].all && (!isNewer || addsToNewer.includes(block.addType)) ? block.addType : undefined,
  }))
}
