/*
 * Maps names to functions that open dialogs about medicines and pharmacies with sample values. The
 * medicine entries build on one shared record, and the pharmacy filter takes its choices from the
 * shared sample data, read at the moment the dialog is opened.
 */
import { loading } from '@/core/loading/loading'
import { openSample } from '../openSample'
import { locations, radii } from '../sample_data'

const place = { city: 'Boise', state: 'ID', zipcode: '83702' }
/**
 * The first pharmacy alone carries member_pharmacy, so the list shows both kinds of entry. The
 * count given with these results further down is written by hand as 2 and has to follow the length
 * of this array.
 */
const pharmacies = [
  { id: 1, name: 'Elm Street Pharmacy', address_line_1: '318 Elm Street', miles: 0.42, member_pharmacy: { current: true }, ...place },
  { id: 2, name: 'Northgate Pharmacy', address_line_1: '1109 20th Street', miles: 0.87, ...place },
]

const medicine = { memberPharmaceuticalId: 61, pharmaceuticalName: 'Lisinopril' }

/**
 * In the pharmacy filter the preset distance is the second radius, 10 miles. It is taken from the
 * same computed list as the choices, so it is one of the choice objects themselves and not a
 * lookalike.
 */
export default {
  'Set a medicine reminder': () => openSample('medicineSetReminderModal', { ...medicine, editMode: false, alertData: null }, {
    controller: 'MedicationSetReminderModalCtrl', size: 'SIZE_414',
  }),
  'Refill a medicine': () => openSample('medicationRefillModal', { data: { ...medicine, name: 'Lisinopril' } }, {
    controller: 'MedicationRefillModalCtrl', size: 'SIZE_400',
  }),
  'Report a refill': () => openSample('addMedicationRefillModal', medicine, { controller: 'AddRefillModalCtrl', size: 'SIZE_400' }),
  'Choose a pharmacy': () => openSample('pharmaciesSearch', {
    filters: {}, mayAdd: true, found: loading(async () => ({ results: pharmacies, count: 2 })),
  }, { size: 'SIZE_414' }),
  'Add a pharmacy': () => openSample('pharmacy_add', {}, { controller: 'PharmacyAddCtrl', size: 'SIZE_414' }),
  'Filter pharmacies': () => openSample('filterPharmaciesModal', {
    formData: { distance: radii.value[1] }, radiusChoices: radii.value, locationChoices: locations.value,
  }, { controller: 'FilterPharmaciesModalCtrl', size: 'SIZE_414' }),
}
