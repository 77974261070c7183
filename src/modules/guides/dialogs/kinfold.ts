/*
 * Maps names to functions that open the kinfold dialogs with sample values. The switcher and the
 * activity filter are both handed the shared list of relatives, and the actions passed to the
 * duplicate alert and the merge do no more than write to the console.
 */
import { openSample } from '../openSample'
import { relatives } from '../sample_data'

export default {
  'KF Intro Modal': () => openSample('kfIntroModal'),
  'KF Learn More Modal': () => openSample('kfLearnMoreModal'),
  'KF Have Invite Modal': () => openSample('kfHaveInviteModal'),
  'KF Invite Reminder Modal': () => openSample('kfInviteReminderModal'),
  'KF Child Manage Modal': () => openSample('kfChildManageModal'),
  'Kinfold Duplicate Alert Modal': () => openSample('kfDuplicateAlertModal', { viewMembers: () => console.info('View Members') }),
  'Kinfold Switcher': () => openSample('kinfoldSwitcher', { members: relatives }),
  'Kinfold Activity Filter': () => openSample('kinfoldActivityFilter', { members: relatives }),
  'Member Merge': () => openSample('memberMergeModal', {
    names: { first: 'Theo Marsh', second: 'Theodore Marsh' }, merge: () => console.info('Merge'),
  }),
}
