/*
 * Offers small lookups about providers, and writes a newly added provider into the form that was
 * left to add it. Texts and choices come from the constants of the current language. It also
 * registers a cleanup that empties the values kept in the routes of the provider forms.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { inTab } from '@/core/storage/stored'
import { updateipCookieData } from '@/shared/commonUtils/device/updateipCookieData'
import { getCurrentLanguageCode } from '@/shared/commonUtils/language/getCurrentLanguageCode'
import { getDoctorName } from '@/shared/commonUtils/text/getDoctorName'
import type { WithPhysician } from '@/shared/commonUtils/text/getDoctorName'
import type { Choice } from '@/shared/records/choice'

/**
 * A function, so that the language is read at each call and not once at loading.
 */
const words = () => OV_CONSTANTS[getCurrentLanguageCode()]
const DEFAULT_RADIUS = 50
const prescription = inTab<object>('prescription_form_data')

const doctorFactory = {
  getDoctorName: (id: number | string, records: WithPhysician[]): string => getDoctorName(id, records) ?? '',

  getNetworkType: (code?: string): string | undefined =>
    (words().NETWORK_TYPE_CHOICES as Record<string, string | undefined>)[code ?? ''],

  /** Stores a new provider in the half-filled form that waits for one; `form` is its route name. */
  updateDoctorCookieData(form: string, doctorId: number) {
    // Without a stored form there is nothing to complete, so no form is created just for the
    // provider.
    const kept = prescription.get()
    if (form === 'add_prescription' && kept) prescription.set({ ...kept, doctor: doctorId })
    // Other route names, 'add_prescription' included, give `undefined` here and are skipped below.
    const key = { add_encounter: 'encounters_form_data', add_procedure: 'add_procedure_form_data' }[form]
    if (key && Orvia.services.appStorage.get(key)) updateipCookieData(key, 'physician', doctorId)
  },

  /** The client's search radius, or 50 miles if it isn't among the choices. */
  getDefaultProviderSearchDistance(id?: number): Choice {
    // An `undefined` id matches no choice with a number, so the default of 50 applies.
    const choiceOf = (miles?: number) => words().RADIUS_CHOICES.find((choice) => choice.id === miles)
    return choiceOf(id) ?? choiceOf(DEFAULT_RADIUS)!
  },
}

declare module '@/core/orvia' {
  interface Services { doctorFactory: typeof doctorFactory }
}
Orvia.service('doctorFactory', () => doctorFactory)

/** Forms whose route `data` holds values from other screens. */
const FORMS = ['doctor_add', 'doctor_edit', 'facility_add_edit']
forgetWithMember({
  forget() {
    // The keys stay and just their values become null, in the same `data` object that the route
    // holds.
    for (const name of FORMS) {
      const { data = {} } = router.stateRegistry.get(name)!
      for (const key of Object.keys(data)) data[key] = null
    }
  },
})
