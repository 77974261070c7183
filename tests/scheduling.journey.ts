import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

async function openAs(route: string, name = 'ada') {
  const page = await app.open()
  await signIn(page, name)
  await page.waitForURL(/#\/dashboard\//)
  await page.evaluate((hash) => { location.hash = hash }, route)
  return page
}

test('an appointment moves to another time, even when the first one is taken, and is canceled with a reason', async () => {
  const page = await openAs('/appointments/details/403/')
  await press(page, 'Reschedule appointment')
  await page.locator('.slots .chip').first().click()
  await press(page, 'Update appointment')
  await press(page, 'Looks good')
  await press(page, 'Choose another time')
  await page.locator('.slots .chip').nth(2).click()
  await press(page, 'Update appointment')
  await press(page, 'Looks good')
  await press(page, 'Got it')

  await press(page, 'Cancel appointment')
  await page.getByRole('button', { name: /Selection/ }).click()
  await press(page, 'I am feeling better')
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel appointment' }).click()
  await press(page, 'Done')
  await page.getByText('Canceled', { exact: true }).waitFor()
  expect(await page.getByRole('button', { name: 'Reschedule appointment' }).count()).toBe(0)
})

test('a visit is booked by its questions, time and patient, and the form before it is filled in', async () => {
  const page = await openAs('/appointments/upcoming/')
  await page.getByText('Annual Physical').waitFor()
  await page.evaluate(() => {
    window.Orvia.services.modalService.open({
      templateUrl: 'modules/find_care/modals/schedule_appointment/schedule_appointment_modal',
      controller: 'scheduleAppointmentsStepsModalCtrl', resolve: { providerData: { id: 24 } },
    })
  })
  const dialog = page.getByRole('dialog')
  await dialog.getByText('No', { exact: true }).click()
  await dialog.getByText('Myself').click()
  await dialog.getByRole('group', { name: /last three years/ }).getByText('Yes').click()
  await dialog.getByLabel(/Selection/).click()
  await page.getByRole('option', { name: 'Check-up' }).click()
  await dialog.getByLabel(/Your answer/).fill('3')
  await dialog.getByLabel(/Your answer/).press('Tab')
  await dialog.getByLabel(/Date of Birth/).fill('05/14/1984')
  await dialog.getByLabel(/Date of Birth/).press('Tab')
  await press(page, 'Continue')
  await dialog.getByRole('button', { name: /Reason for visit/ }).click()
  await press(page, 'Annual Physical')
  await dialog.getByLabel(/40 characters/).fill('My knee')
  await page.locator('.slots .chip').nth(1).click()
  await press(page, 'Continue')
  await press(page, 'Confirm')

  await dialog.getByRole('button', { name: /Complete pre-visit form/ }).click()
  await dialog.getByText('No', { exact: true }).click()
  for (const [list, choice] of [['Country of origin', 'United States'], ['Marital status', 'Married'], ['Employment status', 'Retired']] as const) {
    await dialog.getByLabel(list).click()
    await page.getByRole('option', { name: choice }).click()
  }
  await press(page, 'Add a photo of insurance card')
  await dialog.getByRole('button', { name: 'Orvia Choice PPO' }).click()
  await dialog.getByAltText('Front of the card').waitFor()
  await press(page, 'Save responses')
  await press(page, 'Looks good')
  await page.getByRole('button', { name: 'Edit pre-visit form' }).waitFor()
  const [booked] = await app.platform.requests('appointments.scheduleAppointment')
  expect(booked!.body).toMatchObject({ physician: 24, visit_reason_text: 'Annual Physical', appointment_modality: 'in_person' })
  const registered = await app.platform.requests('appointments.registerAppointmentMember')
  expect(registered.at(-1)!.body).toMatchObject({
    interpreter: 'N', relation_to_guarantor: 'SE', documents: [{ document_type: 'insurance_card', member_card_id: 1 }],
  })
})
