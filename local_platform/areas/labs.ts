/*
 * Builds sample lab results for a member and serves them as single tests, panels, test choices and
 * portals. `test` derives the graph range, dates and normal flags from a few values, and
 * `sampleOf` picks a set of tests according to the member's settings. `labsOf` gets that set
 * through `platform.own`, and `mark_labs_visited` changes it in place. A test can occur several
 * times as separate objects, so its id is what joins them.
 */
import type { LabPanel, LabPortalChoice, LabResult, LabTest, LabTestResult } from '@/modules/my_health/labs/lab'
import { hundreds } from '../hundreds'
import { extentOf } from '../members'
import type { Asked, Handlers } from '../platform'
import { at, physicians, practices, shownName } from '../world'
import { pictureAddress } from './files'

interface Special extends Partial<LabTest> {
  /** Newest first, a value every three months. */
  values: (number | string)[]
  /**
   * Leaves the newest result unvisited; older ones count as visited in any case.
   */
  isNew?: boolean
  /**
   * Decides in place of the range. Results in words need it, since they can't be compared with
   * limits.
   */
  isAbnormal?: boolean
  comments?: string
}
const ABOUT_A1C = `<p>This test tells how much sugar your blood has had <b>over the last two to three months</b>.</p>
  <p>It is part of every check of diabetes, and needs no empty stomach.</p>`

function isOutside(value: number | string, { reference_high: high, reference_low: low }: Partial<LabTest>) {
  // A value such as `<5` becomes NaN, for which both comparisons are false, so it counts as
  // inside. A missing limit is infinite, and a value equal to a limit is still inside.
  const number = Number(value)
  return number > Number(high ?? Infinity) || number < Number(low ?? -Infinity)
}

/** The scale only begins below zero if the healthy range does. */
const scaleFrom = (low: number, width: number) => low < 0 ? low - width / 2 : Math.max(low - width / 2, 0)
/**
 * Removes the long tails of decimal arithmetic from the ends of the scale, for instance after 1.1
 * - 0.6.
 */
const rounded = (value: number) => Number(value.toFixed(2))

/**
 * Everything in `more` is spread last and replaces what was computed. The C-Reactive Protein test
 * sets its own graph range this way.
 */
function test(
  id: number, name: string, unit: string, range: [low?: number, high?: number],
  { comments, isAbnormal, isNew, values, ...more }: Special,
): LabTest {
  const [reference_low, reference_high] = range
  const width = (reference_high ?? 0) - (reference_low ?? 0)
  // Compares with undefined because 0 is a real limit. A test with one limit, such as HDL
  // Cholesterol, gets no bar.
  const hasBar = reference_low !== undefined && reference_high !== undefined
  const limits = { reference_low, reference_high }
  // The scale adds half the width of the range on each side: 4 to 5.6 gives 3.2 to 6.4, and 0 to
  // 199 gives 0 to 298.5. Results are placed at -19, -110, -201 and so on, and every fourth has no
  // ordering physician. There must be at least one value.
  return {
    id, name, unit, most_recent_value: values[0]!, ...limits,
    ...hasBar && { graph_low: rounded(scaleFrom(reference_low, width)), graph_high: rounded(reference_high + width / 2) },
    test_results: values.map((value, index): LabTestResult => ({
      result_date: at(-19 - index * 91), value, visited: !isNew || index > 0,
      is_normal: !(isAbnormal ?? isOutside(value, limits)),
      ordered_by: index % 4 === 3 ? null : shownName(physicians.ortiz), organization_name: practices.laboratory.name,
      comments: index ? null : comments,
    })),
    ...more,
  }
}

/**
 * Glucose is the only test here outside its range, with 118 and 124 over a limit of 99.
 */
const metabolic = () => [
  test(2, 'Glucose', 'mg/dL', [70, 99], { values: [118, 124] }),
  test(8, 'Creatinine', 'mg/dL', [0.6, 1.1], { values: [0.8, 0.9] }),
  test(9, 'Kidney Filtration Rate (eGFR)', 'mL/min', [60], { values: [92], graph_range: '60 or higher' }),
  test(10, 'Sodium', 'mmol/L', [135, 145], { values: [139] }),
  test(11, 'Potassium', 'mmol/L', [3.5, 5.1], { values: [4.4] }),
  test(12, 'Chloride', 'mmol/L', [98, 107], { values: [102] }),
  test(13, 'Carbon Dioxide', 'mmol/L', [20, 29], { values: [25] }),
  test(14, 'Calcium', 'mg/dL', [8.6, 10.2], { values: [9.4] }),
  test(15, 'Blood Urea Nitrogen', 'mg/dL', [7, 20], { values: [14] }),
  test(16, 'Alanine Aminotransferase (ALT)', 'U/L', [7, 56], { values: [31] }),
  test(17, 'Aspartate Aminotransferase (AST)', 'U/L', [10, 40], { values: [22] }),
  test(19, 'Bilirubin', 'mg/dL', [0.1, 1.2], { values: [0.5] }),
  test(20, 'Albumin', 'g/dL', [3.5, 5], { values: [4.2] }),
]
const lipids = () => [
  test(3, 'Total Cholesterol', 'mg/dL', [0, 199], { values: [212, 224, 231] }),
  test(4, 'LDL Cholesterol', 'mg/dL', [0, 99], { values: [128, 139, 146] }),
  test(5, 'HDL Cholesterol', 'mg/dL', [40], { values: [52, 50, 51] }),
  test(6, 'Triglycerides', 'mg/dL', [0, 149], { values: [141, 163, 158] }),
]
const bloodCount = () => [
  test(21, 'White Blood Cells', '10³/µL', [4.5, 11], { values: [6.8] }),
  test(22, 'Hemoglobin', 'g/dL', [12, 15.5], { values: [13.1] }),
  test(23, 'Hematocrit', '%', [36, 46], { values: [39.4] }),
  test(24, 'Platelets', '10³/µL', [150, 400], { values: [268] }),
]
/**
 * Hemoglobin A1c must stay first, since `sampleOf` cuts the Diabetes Check out of this list by
 * position. In the TSH series, 4.6 is the one value above the limit of 4.
 */
const single = () => [
  test(1, 'Hemoglobin A1c', '%', [4, 5.6], {
    values: [6.8, 7.1, 7.4], isNew: true, description: ABOUT_A1C,
    comments: 'Better than last time. Go on with <b>Metformin</b>, and see you in three months.',
  }),
  test(
    7, 'Vitamin D', 'ng/mL', [30, 100],
    { values: [24], isNew: true, comments: 'A little low. One capsule a day will do.' },
  ),
  test(25, 'Thyroid-Stimulating Hormone (TSH)', 'mIU/L', [0.4, 4], {
    values: [2.1, 2.4, 1.9, 2.2, 2.8, 3.1, 4.6, 3.7, 2.9, 2.2, 2.5, 2],
  }),
  test(26, 'Base Excess', 'mmol/L', [-2, 2], { values: [-2.6, 0, -1.4] }),
  test(27, 'C-Reactive Protein', 'mg/L', [0, 10], { values: ['<5', 7.2, 12.8], graph_low: 0, graph_high: 15 }),
  test(28, 'COVID-19 Test', '', [], { values: ['not detected'], isAbnormal: false }),
  test(29, 'Strep Test', '', [], { values: ['positive'], isAbnormal: true, isNew: true }),
  test(30, 'Urine Color', '', [], { values: ['light yellow and clear, without visible particles'], isAbnormal: false }),
]

/** Results as hospitals send them: below what was measured, or with three decimals. */
const ofHospital = () => [
  test(33, 'HIV-1 RNA, QN', 'copies/mL', [0, 20], { values: [35, '<20', '<20', 48_700] }),
  test(36, 'TSH W/REFLEX TO FT4', 'mIU/L', [0.4, 4.5], { values: [0.004, 0.006, 0.03] }),
]
/** A test that was taken again since its panel. */
const repeated = (): LabTest => {
  const potassium = test(11, 'Potassium', 'mmol/L', [3.5, 5.1], { values: [6.4] })
  // `test` puts the newest result at -19. The later date makes this one newer than the potassium
  // in the panel, which has the same id 11.
  return { ...potassium, test_results: potassium.test_results.map((result) => ({ ...result, result_date: at(-4) })) }
}

const TRIGGERS = ['Peanut', 'Milk', 'Egg White', 'Wheat', 'Soy', 'Shrimp', 'Cat', 'Dog', 'Birch', 'Ragweed', 'Dust Mite', 'Mold']
/**
 * Index 14 gives `Antibodies 2, Egg White` with the value 0.6. Values run from 0 to 0.7 in steps
 * of 0.1, so four of every eight are above 0.35.
 */
const antibodies = () => hundreds((index) =>
  test(1_000 + index, `Antibodies ${Math.floor(index / 12) % 12 + 1}, ${TRIGGERS[index % 12]}`, 'kU/L', [0, 0.35], { values: [index % 8 / 10, 0.2] }))

interface Labs { result: LabResult, panels: LabPanel[] }
const noResults = (): LabResult => ({
  test_results: [], lab_data: [], additional_results: [], pending_range_results: [], pending_lab_connections: [],
  pending_lab_connections_list: [], is_lab_connected: false, source_data_recieved: false,
})
/**
 * Takes its date from the newest result of its first test, so it needs at least one test with a
 * result.
 */
const panel = (id: number, name: string, lab_data: LabTest[]): LabPanel =>
  ({ id, name, result_date: lab_data[0]!.test_results[0]!.result_date, status: 'Final', lab_data })

function sampleOf({ member }: Asked): Labs {
  // Made anew for each member, so their lists are never shared.
  const result = noResults()
  // The `labs` setting is checked first and wins over `hasHundreds` and the extent.
  if (member.labs === 'awaited') {
    const waiting = [practices.laboratory.name, practices.imaging.name]
    return { panels: [], result: { ...result, pending_lab_connections: waiting, pending_lab_connections_list: waiting } }
  }
  if (member.labs === 'empty') return { panels: [], result: { ...result, is_lab_connected: true } }

  // Of the 150 results, 50 are in no panel.
  if (member.hasHundreds) {
    // Called once, so the panels hold the same objects as the full list, and a result marked as
    // visited is marked in both.
    const all = antibodies()
    // Ten panels with ten tests each. There are nine different names, so the last panel is
    // `Allergy Panel 1` again, with the id 19 instead of 10.
    return {
      result: { ...result, is_lab_connected: true, source_data_recieved: true, test_results: all },
      panels: Array.from({ length: 10 }, (_, index) => panel(10 + index, `Allergy Panel ${index % 9 + 1}`, all.slice(index * 10, index * 10 + 10))),
    }
  }

  const connected = { is_lab_connected: true, source_data_recieved: true }
  switch (extentOf(member)) {
    case 'none': return { panels: [], result }
    // The two calls make separate copies of the same four tests, with equal ids. A mark on one
    // does not reach the other by itself.
    case 'some': return {
      panels: [panel(3, 'Blood Count', bloodCount())], result: { ...result, ...connected, test_results: bloodCount() },
    }
    case 'full': return {
      result: {
        ...result, ...connected, test_results: [...single(), ...metabolic()],
        lab_data: [...lipids(), ...bloodCount(), ...member.hasOtherWays ? ofHospital() : []],
        additional_results: member.hasOtherWays ? [repeated()] : [],
      },
      panels: [
        panel(1, 'Diabetes Check', single().slice(0, 1)), panel(2, 'Comprehensive Metabolic Panel', metabolic()),
        panel(3, 'Blood Count', bloodCount()), panel(4, 'Lipid Panel', lipids()),
      ],
    }
  }
}
/**
 * Must give the same object each time, because the visited marks are written straight into it.
 */
const labsOf = (asked: Asked) => asked.platform.own(asked.member, 'labs', () => sampleOf(asked))

const portals: LabPortalChoice[] = [
  { ...practices.laboratory, view_authorization: true }, { ...practices.imaging, view_authorization: false },
].map(({ id, name, view_authorization }) => ({ id, name, view_authorization, image: pictureAddress(name) }))

export const labs: Handlers = {
  labs: { GET: (asked) => labsOf(asked).result },
  lab_panels: { GET: (asked) => labsOf(asked).panels },
  labs_test_type_choices: {
    GET: (asked) => {
      const { lab_data, test_results } = labsOf(asked).result
      // `additional_results` is not included. The repeated potassium test there has the id 11,
      // which `test_results` lists already.
      return [...test_results, ...lab_data].map(({ id, name }) => ({ id, display_text: name }))
    },
  },
  mark_labs_visited: {
    POST: (asked) => {
      const { panels, result } = labsOf(asked)
      // Goes through the panels as well, since their tests are often separate copies. It does not
      // stop at the first match, and an id that matches nothing changes nothing.
      for (const one of [...result.test_results, ...result.lab_data, ...panels.flatMap(({ lab_data }) => lab_data)]) {
        if (String(one.id) === asked.ids[0]) for (const dated of one.test_results) dated.visited = true
      }
    },
  },
  labs_list: {
    // Both conditions must hold: the portal allows it and the member has the full extent. The
    // imaging portal therefore never does. Copies keep the shared `portals` unchanged.
    GET: ({ member }) => portals.map((one) =>
      ({ ...one, view_authorization: one.view_authorization && extentOf(member) === 'full' })),
  },
}
