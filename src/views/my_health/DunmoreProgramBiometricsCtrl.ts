import type { MomentInput } from 'moment'
import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { focusNewPage } from '@/core/focusPage'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { DunmoreTestTypes } from '@/modules/my_health/medical_documents/medicalDocsService'

const { CLIENT_SLUGS: { TARROW_COMPANY }, ISO_DATE_FORMAT, settings } = OV_CONSTANTS
const SCREENS = { AFFIDAVIT: 0, SIGNATURE: 1 }
/** In the order in which they are asked and sent. */
const TESTS: Record<keyof DunmoreTestTypes, string> = {
  ldl: 'LDL', hdl: 'HDL', cholesterol: 'Total Cholesterol', triglycerides: 'Triglycerides', glucose: 'Glucose',
}
const tests = Object.keys(TESTS) as (keyof DunmoreTestTypes)[]

/** Every text of an answer, however deep. */
const textsIn = (value: unknown): string[] => {
  if (typeof value === 'string') return [value]
  return value && typeof value === 'object' ? Object.values(value).flatMap(textsIn) : []
}

/** Reports what a screening has measured: first the values, then the signature. */
export function DunmoreProgramBiometricsCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, medicalDocsService, profileService } = services
  const newest = latest()

  const vm = reactive({
    SCREENS,
    currentScreen: SCREENS.AFFIDAVIT,
    title: translate('Biometrics Verification Affidavit'),
    formData: {
      physician: '', reported_date: undefined as MomentInput, fasting: '', waist: '', systolic: '', diastolic: '',
      ...Object.fromEntries(tests.map((test) => [test, ''])) as Record<keyof DunmoreTestTypes, string>,
    },
    /** Those that the program asks for. */
    tests: loading(async () => {
      const [types, { client_slug }] = await Promise.all([medicalDocsService.getDunmoreTestTypes(), profileService.getProfile()])
      if (client_slug === TARROW_COMPANY) void fillPhysician()
      return tests.filter((test) => types[test]).map((test) => ({ test, id: types[test], name: TESTS[test] }))
    }),
    dates: { maxDate: new Date() },
    signature: '',
    errors: [] as (string | Markup)[],
    submit, goBack,
  })

  watch(() => vm.currentScreen, focusNewPage)

  async function fillPhysician() {
    vm.title = translate('Biometrics Verification')
    try {
      const { physician_name } = await newest(medicalDocsService.getPhysicianAffidavitDoctorName())
      vm.formData.physician ||= physician_name
    } catch {
      vm.errors = [translate('An error occurred while loading Biometric details.')]
    }
  }

  async function submit() {
    const [, signature] = vm.signature.split('base64,')
    if (!signature) return
    vm.errors = []
    const { diastolic, fasting, physician, reported_date, systolic, waist } = vm.formData
    try {
      await newest(medicalDocsService.submitBiometrics({
        fasting: fasting === 'true', signature, physician, reported_date: toDay(reported_date)?.format(ISO_DATE_FORMAT),
        vitals: [
          { name: 'Waist Circumference', unit: 'inches', value: waist },
          { name: 'Blood Pressure', systolic, diastolic, unit: 'mmHg', value: 0 },
        ],
        test_results: vm.tests.data!.map(({ id, test }) => ({ id, value: vm.formData[test] })),
      }))
      commonUtils.showSuccessToast(translate('Got it! Your form was submitted successfully.'))
      leave()
    } catch (error) {
      const refusals = error instanceof ApiError && error.status === settings.BAD_REQUEST ? textsIn(error.response.data) : []
      vm.errors = refusals.length ? refusals : [translateMarkup('An error occurred. Please contact us at [[email]].')]
    }
  }

  function leave() { void commonUtils.goBackToState(params.params, 'dashboard') }
  function goBack() {
    if (vm.currentScreen === SCREENS.SIGNATURE) vm.currentScreen = SCREENS.AFFIDAVIT
    else leave()
  }
  return vm
}
export type DunmoreProgramBiometricsCtrl = ReturnType<typeof DunmoreProgramBiometricsCtrl>
