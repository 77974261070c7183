/*
 * Drives the card wallet through a real page as one long journey, from adding a card to deleting
 * it. The steps share one page and one card, so each depends on the state the previous one left.
 * Failures are staged by queueing a one-time answer on the app's platform just before the click
 * that meets it; the next click then gets the ordinary answer. Requests the platform recorded are
 * read back to check what was sent, beside what the screen shows.
 */
import { expect, test } from 'vitest'
import { DESKTOP, signIn, useApp } from './app'

const app = useApp()
/** A phone's photo in full size, which its canvas can't hold. */
const photo = {
  name: 'card.svg', mimeType: 'image/svg+xml', buffer: Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="5712" height="4284"/>'),
}
/** A card on its side: once the photo is turned, the card fills it. */
const upright = {
  name: 'card.svg', mimeType: 'image/svg+xml',
  buffer: Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="540" height="900"/>'),
}

test('a card is photographed, renamed, printed, mailed and deleted; what is refused or fails stays on the screen', async () => {
  const page = await app.open('/id-cards/', DESKTOP)
  await signIn(page)
  await page.getByRole('button', { name: 'View My Digital Wallet' }).click()
  await page.getByRole('button', { name: 'Add New Card' }).click()
  const take = async (side: string) => {
    await page.getByLabel(`Add photo of ${side} of card`).setInputFiles(photo)
    await page.getByRole('dialog').getByRole('button', { name: 'Save image' }).click()
  }
  // Decoding first matters, because naturalWidth is 0 until the image has loaded.
  const widthOf = (name: string) => page.getByAltText(name).evaluate((image: HTMLImageElement) => image.decode().then(() => image.naturalWidth))
  const choose = async (type: string) => {
    await page.getByRole('button', { name: /^Card type/ }).click()
    await page.getByRole('dialog').getByRole('button', { name: type }).click()
  }
  await choose('Other')
  await take('front')
  // The 5712 by 4284 photo is scaled down to 4096 wide, which at the same ratio makes it 3072
  // high.
  expect(await widthOf('Front of the card')).toBe(4096)
  await page.getByRole('button', { name: 'Add card' }).click()
  await page.getByText('The photo is too dark to be read.').waitFor()
  // Only the type changes before the second try, so the form must have kept the photo after the
  // refusal.
  await choose('Dental Insurance')
  await page.getByRole('button', { name: 'Add card' }).click()

  await page.locator('.digital-card', { hasText: 'Dental Insurance' }).last().click()
  const update = page.getByRole('button', { name: 'Update' })
  // Update stays disabled until something differs from the saved card.
  expect([await page.getByLabel('Label (Optional)').inputValue(), await update.isDisabled()]).toEqual(['', true])
  await page.getByLabel('Label (Optional)').fill('My teeth')
  await page.getByLabel('Add photo of back of card').setInputFiles(upright)
  await page.getByRole('button', { name: 'Rotate image' }).click()
  await page.getByRole('button', { name: 'Save image' }).click()
  // Unturned, the picture would be 540 wide; a quarter turn makes its 900 side the width, so
  // anything above 800 proves the rotation was saved.
  expect(await widthOf('Back of the card')).toBeGreaterThan(800)
  await app.platform.answers({ key: 'id_cards', method: 'PATCH', status: 500, times: 1 })
  await update.click()
  await page.getByText('An error occurred while updating card.').waitFor()
  // Messages under a field's name are shown as they come, whereas the 500 above gives the general
  // text.
  const refusal = { data: { back_image: ['The photo is too dark to be read.'] } }
  await app.platform.answers({ key: 'id_cards', method: 'PATCH', status: 400, times: 1, body: refusal })
  await update.click()
  await page.getByText('The photo is too dark to be read.').waitFor()
  // A new failure replaces the old message. count() does not wait, so this check has to follow the
  // waitFor above.
  expect(await page.getByText('An error occurred while updating card.').count()).toBe(0)
  await update.click()
  await page.getByText('Your changes are saved.').waitFor()
  // The last PATCH is the one that went through. It carries just the two changed fields, so the
  // untouched front image is not sent again.
  const changed = (await app.platform.requests('id_cards')).filter(({ method }) => method === 'PATCH').at(-1)!
  expect([changed.body.name, Object.keys(changed.body)]).toEqual(['My teeth', ['name', 'back_image']])

  // Waiting for the popup starts before the click, or the event could be missed.
  const [paper] = await Promise.all([page.waitForEvent('popup'), page.getByRole('button', { name: 'Print card' }).click()])
  // The front and the back; polled because the images may arrive after the window opens.
  await expect.poll(() => paper.locator('img').count()).toBe(2)
  await paper.close()
  // In-app browsers open no second window, so the app stays in this one.
  await page.evaluate(() => { window.open = () => window })
  await page.getByRole('button', { name: 'Print card' }).click()
  await page.getByText('Your browser blocked the print window.').waitFor()

  await page.getByRole('button', { name: 'Share card' }).click()
  await page.getByLabel(/^Email address/).fill('desk@clinic.test')
  await page.getByLabel('Send card without encryption.').check()
  await page.getByRole('dialog').getByRole('button', { name: 'Share' }).click()
  await page.getByText('You have shared your My teeth with desk@clinic.test.').waitFor()
  await page.getByRole('button', { name: 'Done' }).click()
  expect((await app.platform.requests('share_id_card'))[0]!.body).toMatchObject({ pdf_encryption: false })

  await app.platform.answers({ key: 'id_cards', method: 'DELETE', status: 500, times: 1 })
  await page.getByRole('button', { name: 'Delete card' }).click()
  // The exact name is case-sensitive, which tells "Delete Card" from the "Delete card" button that
  // opened the dialog.
  await page.getByRole('button', { name: 'Delete Card', exact: true }).last().click()
  await page.getByText('An error occurred while deleting card.').waitFor()
  // The dialog is still open after the failure, so a retry needs no reopening.
  await page.getByRole('button', { name: 'Delete Card', exact: true }).last().click()
  await page.getByRole('button', { name: 'Add New Card' }).waitFor()
  expect(await page.getByText('My teeth').count()).toBe(0)
  // Going back must show the wallet again and not the page of the deleted card.
  await page.goBack()
  await page.getByRole('button', { name: 'Add New Card' }).waitFor()
})
