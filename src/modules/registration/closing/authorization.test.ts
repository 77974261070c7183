/*
 * Fills in the commitment form as after a reload, when the wizard's own form is empty and the
 * session has the member's data.
 */
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import { pagesOf, placeOf } from '../wizard/flows'
import { useWizard } from '../wizard/useWizard'
import { populateCommitmentForm } from './authorization'

test('whoever comes back to the form after a reload signs it with their name', () => {
  Orvia.services.appStorage.set('user_info', { first_name: 'Bea', last_name: 'Plain', date_of_birth: '1980-05-14' })
  const wizard = useWizard({ showPrivacyPage: 'true' })
  Object.assign(wizard, pagesOf('accessCode'))
  // Sets the cursor directly, as if the form had been open already.
  wizard.cursor = placeOf(wizard.pages, 'auth-step')
  populateCommitmentForm(wizard)
  // The stored ISO date has to come out as month, day and year.
  expect(wizard.forms.commitmentForm).toMatchObject({ firstName: 'Bea', lastName: 'Plain', birthDate: '05/14/1980' })
})
