/*
 * Opens the dialogs met while looking for care: filters, maps, provider lists, calls to book and
 * COVID-19 tests. Most data comes from `sample_data`, and some entries reshape it first to the
 * field names they pass on. The functions run only when a dialog is chosen.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { callToBook } from '@/shared/doctor_card/callToBook'
import { openSample } from '../openSample'
import { doctors, insurances, locations, provider, radii, specialities, states, visitors } from '../sample_data'

const { commonUtils } = Orvia.services
/**
 * The three test dialogs, for reserving, for a patient and for a child, all receive this key.
 */
const { covidProvider } = OV_CONSTANTS.mainMenuKeys
/**
 * Used only as text in the maps dialog, which gets its coordinates separately, so a new address
 * needs new coordinates too.
 */
const place = '410 Elm Street, Boise, ID 83702'

/**
 * Lists such as `radii.value` are read at the moment of opening, so a dialog gets their current
 * contents. 'Several addresses' moves each `name` to `practice_location_name` and numbers the
 * streets by index: the first is 410 Elm Street, the second 411. 'Bluetooth is off' runs the same
 * check as the transportation page.
 */
export default {
  'Availability': () => commonUtils.openAvailabilityModal(),
  'Location': () => commonUtils.openLocationFilterModal(
    radii.value, locations.value, states, undefined, 'Filters'),
  'Choices of a filter': () => commonUtils.openListFilterModal({
    list: specialities.value, listType: 'checkbox', filterTitle: translate('Speciality'), searchBar: true,
  }),
  'Who is this visit for?': () => commonUtils.openVisitForModal(visitors.value),
  'Insurance': () => commonUtils.openInsuranceModal({ insurances, singleInsurance: true }),
  'Maps': () => commonUtils.openMapsModal(43.61, -116.2, undefined, `${translate('Start your drive to')} ${place}`),
  'Several addresses': () => openSample('selectMapLocationModal', {
    locations: provider.practiceLocations.map(({ name, ...address }, index) => ({
      address: { ...address, address_line_1: `${410 + index} Elm Street`, practice_location_name: name },
    })),
  }, { controller: 'OpenMapLocationCtrl' }),
  'Call to book': () => callToBook(provider),
  'Address not found': () => openSample('genericInfoModal', {}, { controller: 'AddAddressModalCtrl', size: 'SIZE_414' }),
  'Need a Provider?': () => openSample('listViewExplainerModal', {
    telemedecineDetails: { enabled: true }, hasDoctors: false,
  }, { controller: 'DoctorsSectionExplainerModalCtrl', size: 'SIZE_414' }),
  'Provider directory': () => openSample('providerDirectoryModal', {
    physicians: doctors.value.map(({ id, full_name, speciality }) => ({ id, name: full_name, specialities: speciality })),
  }),
  'Provider added': () => commonUtils.openFacilityCreateSuccessModal('Hannah Ivers', translate('provider')),
  'Emergency': () => commonUtils.openEmergentConditionModal(),
  'Bluetooth is off': () => commonUtils.checkBluetoothAndRaiseModal(),
  'Reserve a test': () => commonUtils.redirectToSpecialCareModal({
    variant: 'reserveCovidTest', mainMenuKeysId: covidProvider,
  }),
  'Test for a patient': () => commonUtils.redirectToSpecialCareModal({
    variant: 'scheduleCovidTest', mainMenuKeysId: covidProvider,
  }),
  'Test for a child': () => commonUtils.childCovidTestModal({ mainMenuKeysId: covidProvider }),
  'Another location': () => commonUtils.alternativeOptionsModal({}),
  'Testing before a procedure': () => openSample('preoperative'),
  'When results arrive': () => openSample('turnaroundModal'),
}
