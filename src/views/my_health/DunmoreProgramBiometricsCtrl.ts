/*
 * Takes a member through two screens, measured values and then a signature, and sends both in one
 * request. What is typed lives in `vm.formData`, which a stored draft fills on opening and which
 * is kept together with the current screen. `submit` turns those strings into the platform's body.
 * A refusal comes back through `refuse`, which matches each error text to a field by its position
 * in that body, so the order of the lists in `submit` and in `fieldAt` has to stay the same.
 */
import { nextTick, reactive, watch } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { focusNewPage } from '@/core/focusPage'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { sending } from '@/core/sending/sending'
import { draftOf } from '@/core/storage/draft'
import { markup, translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { DunmoreTestTypes } from '@/modules/my_health/medical_documents/medicalDocsService'
import { useForm } from '@/shared/forms/useForm'

const { CLIENT_SLUGS: { TARROW_COMPANY }, settings: { BAD_REQUEST } } = OV_CONSTANTS
/**
 * The draft keeps `currentScreen` as one of these numbers, so renumbering them would open a stored
 * draft on another screen.
 */
const SCREENS = { AFFIDAVIT: 0, SIGNATURE: 1 }
/** In the order in which they are asked and sent. */
const TESTS: Record<keyof DunmoreTestTypes, string> = {
  ldl: 'LDL', hdl: 'HDL', cholesterol: 'Total Cholesterol', triglycerides: 'Triglycerides', glucose: 'Glucose',
}
const tests = Object.keys(TESTS) as (keyof DunmoreTestTypes)[]

interface Refusal { text: string, /** Path to the error in the platform's answer. */ path: string[] }
/**
 * Walks the answer down to its strings; numbers, booleans and null yield nothing. `{ vitals: [{},
 * { diastolic: ['Too low'] }] }` becomes one refusal with the text "Too low" and the path
 * `['vitals', '1', 'diastolic', '0']`.
 */
const refusalsIn = (value: unknown, path: string[] = []): Refusal[] => {
  if (typeof value === 'string') return [{ text: value, path }]
  return value && typeof value === 'object' ? Object.entries(value).flatMap(([key, part]) => refusalsIn(part, [...path, key])) : []
}

/** Reports what a screening has measured: first the values, then the signature. */
export function DunmoreProgramBiometricsCtrl(services: Services) {
  const { commonUtils, medicalDocsService, profileService } = services
  const form = useForm()
  const draft = draftOf<{ formData: typeof vm.formData, currentScreen: number }>('dunmore_biometrics')
  const failure = () => translateMarkup('An error occurred. Please contact us at [[email]].')

  const vm = reactive({
    SCREENS, form,
    currentScreen: SCREENS.AFFIDAVIT,
    title: translate('Biometrics Verification Affidavit'),
    formData: {
      physician: '', reported_date: undefined as string | undefined, fasting: '', waist: '', systolic: '', diastolic: '',
      ...Object.fromEntries(tests.map((test) => [test, ''])) as Record<keyof DunmoreTestTypes, string>,
    },
    tests: loading(async () => {
      const types = await medicalDocsService.getDunmoreTestTypes()
      // Tests for which the platform names no id are dropped; the rest keep the order of `TESTS`.
      return tests.filter((test) => types[test]).map((test) => ({ test, id: types[test], name: TESTS[test] }))
    }),
    /** The physician's name. Only Tarrow's members have it filled in for them. */
    physician: loading(async () => {
      const { client_slug } = await profileService.getProfile()
      if (client_slug !== TARROW_COMPANY) return ''
      vm.title = translate('Biometrics Verification')
      return (await medicalDocsService.getPhysicianAffidavitDoctorName())?.physician_name
    }),
    dates: { maxDate: new Date() },
    signature: '',
    submitting: sending(failure, { outcomes: { [BAD_REQUEST]: refuse } }),
    show, submit, goBack,
  })

  // The signature isn't part of the draft, so whoever comes back to the second screen has to sign
  // again.
  Object.assign(vm, draft.get())
  // A physician's name that the platform has filled in doesn't count as typed.
  draft.keep(() => ({ formData: vm.formData, currentScreen: vm.currentScreen }), () =>
    ({ ...vm.formData, physician: vm.formData.physician !== (vm.physician.data ?? '') }))
  draft.whenTaken(leave)
  backBySteps(() => vm.currentScreen === SCREENS.AFFIDAVIT, goBack)
  watch(() => vm.currentScreen, focusNewPage)

  // `||=` leaves a name alone that was typed or came from the draft.
  watch(() => vm.physician.data, (name) => { if (name) vm.formData.physician ||= name })

  function submit() {
    // The signature is a data URL, of which only the part after "base64," is sent. An empty one
    // has no second part, and nothing is sent.
    const [, signature] = vm.signature.split('base64,')
    if (!signature) return
    const { diastolic, fasting, physician, reported_date, systolic, waist } = vm.formData
    const body = {
      fasting: fasting === 'true', signature, physician, reported_date,
      vitals: [
        { name: 'Waist Circumference', unit: 'inches', value: Number(waist) },
        { name: 'Blood Pressure', systolic: Number(systolic), diastolic: Number(diastolic), unit: 'mmHg', value: 0 },
      ],
      test_results: vm.tests.data!.map(({ id, test }) => ({ id, value: Number(vm.formData[test]) })),
    }
    const success = translate('Got it! Your form was submitted successfully.')
    // The draft is forgotten only once the request has succeeded, so a refused form keeps what was
    // typed.
    return vm.submitting.send(() => medicalDocsService.submitBiometrics(body).then(draft.forget), () => {
      commonUtils.showSuccessToast(success)
      leave()
    }, { success })
  }

  /** Replaces the page, so that "Back" doesn't open the sent form. */
  function leave() { void leadBack('dashboard', {}, { replace: true }) }

  /** The field that an error is about, by its path in the answer. Empty for errors about a whole list. */
  function fieldAt([part = '', place, key]: string[]): string {
    if (part in vm.formData) return part
    // Lists are matched by place: with LDL, HDL and glucose on offer, `['test_results', '2',
    // 'value']` leads to `glucose`. In the second of the vitals, whatever isn't about `diastolic`
    // goes to `systolic`. Without a key, as in `['vitals', '0']`, the error belongs to no single
    // field.
    const fields: Record<string, string[]> = {
      vitals: ['waist', key === 'diastolic' ? key : 'systolic'], test_results: vm.tests.data!.map(({ test }) => test),
    }
    return (key && fields[part]?.[Number(place)]) || ''
  }
  /** Shows errors below their fields on the first screen. Returns the others, one a line. */
  function refuse({ response }: ApiError): Markup | undefined {
    const answer = response.data as { data?: unknown } | undefined
    const texts: Record<string, string[]> = {}
    for (const { path, text } of refusalsIn(answer?.data ?? answer)) (texts[fieldAt(path)] ??= []).push(text)
    const { '': others = [], ...refusals } = texts
    // The focus goes to the first refused field in the order of `formData`, not in that of the
    // answer.
    const first = Object.keys(vm.formData).find((field) => field in refusals)
    if (first) {
      vm.currentScreen = SCREENS.AFFIDAVIT
      // Errors may arrive while the signature is showing, so the fields of the first screen have
      // to be drawn before one can take the focus.
      void nextTick(() => {
        for (const [field, lines] of Object.entries(refusals)) form.setError(field, lines.join(' '))
        form.fields[first]?.element()?.focus()
      })
    }
    if (others.length) return others.map((text) => markup`${text}`).reduce((above, text) => markup`${above}<br>${text}`)
    // The general message is left for answers in which no text was found at all.
    return first ? undefined : failure()
  }

  function show(screen: number) {
    vm.submitting.failure = undefined
    vm.currentScreen = screen
  }
  function goBack() {
    // Leaving is held back while the form is on its way.
    if (vm.submitting.isSending) return
    if (vm.currentScreen === SCREENS.SIGNATURE) show(SCREENS.AFFIDAVIT)
    else void leadBack('dashboard')
  }
  return vm
}
export type DunmoreProgramBiometricsCtrl = ReturnType<typeof DunmoreProgramBiometricsCtrl>
