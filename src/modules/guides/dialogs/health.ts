/*
 * Maps names to functions that open health dialogs with made-up values. Nothing opens on import:
 * an entry has to be called first. Some dialogs have their own opener in commonUtils; the others
 * go through openSample by template key, with the dialog's inputs as the second argument and
 * settings that differ from the defaults as the third.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { openSample } from '../openSample'

/**
 * Read once at import, so the services have to be set up before this module loads.
 */
const { commonUtils } = Orvia.services
const level = {
  level_name: 'Gold Level', level_position: 2, points: 13_000, rank_name: '1', rank_position: 4,
  colors: { dark: '#8a4f00', light: '#fdf3da', pill: '#f2b632', pill_text: '#0f2b31' },
}
const challenge = { id: 1, name: 'Walk for ten minutes', points: 50 }

/**
 * Waits for the result of the first dialog, because the second one needs the chosen allergen. If
 * that promise rejects, the second dialog does not open and the rejection goes back through the
 * entry to its caller.
 */
async function addAllergy() {
  const allergens = ['Dust Mites', 'Eggs', 'Latex', 'Peanuts', 'Penicillin', 'Pollen', 'Shellfish']
  const allergen = await openSample('addAllergyModal', { allergens }).result
  openSample('allergyDescriptionModal', { allergen })
}

export default {
  'Level Up Modal': () => commonUtils.openLevelUpModal(level),
  'Challenge completed': () => commonUtils.openChallengeCompleteModal([challenge], 1),
  'Feedback on a challenge': () => commonUtils.openFeedbackModal('Walk for ten minutes', 50, 1),
  'A video that can’t play': () => commonUtils.videoErrorModal(undefined, 'guides.modals'),
  'NPS': () => openSample('npsModal', { quizName: OV_CONSTANTS.params.npsSurvey }, {
    controller: 'JourneyQuizCtrl', size: 'SIZE_414',
  }),
  'Vitals Modal': () => openSample('vitalsModal', {
    vitals: [
      'Weight', 'Height', 'Temperature', 'Pulse', 'Blood pressure', 'Blood sugar', 'Oxygen', 'Breathing rate', 'Steps',
      'Sleep',
    ],
  }),
  'Health Provider Modal': () => openSample('healthProviderModal', {}, {
    controller: 'HealthProviderModalCtrl', size: 'SIZE_414',
  }),
  'Add Allergy': () => addAllergy(),
  'Medication Guessing Modal': () => openSample('medicationGuessingModal', {}, {
    size: 'SIZE_330', windowClass: 'modal-center-vertical',
  }),
  'Medications - Great Job': () => openSample('medicationsGreatJob'),
  'Medications - How to Transfer Prescription': () => openSample('medicationsHowToTransferPrescription'),
  'Intro - Connected Devices': () => openSample('introConnectedDevices'),
  'Intro - Health Journey': () => openSample('introHealthJourney'),
  'Intro - Health Record': () => openSample('introHealthRecord'),
  'Intro - Care Team': () => openSample('introCareTeam'),
}
