/*
 * Follows members from sign-in through greeting, to-do list or membership agreement to the
 * dashboard, and checks which steps and signatures the platform receives on the way. The name used
 * at sign-in decides which of these screens comes first. Prepared answers are set before the
 * action that triggers the request, because each of them holds for one request only. The signature
 * tests draw with the mouse on the canvas and then measure the picture that was sent.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signIn, useApp } from './app'

const app = useApp()
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
/**
 * Lists the reported steps in the order in which the platform received them, so tests can compare
 * order as well as number.
 */
const steps = async () => (await app.platform.requests('set_onboarding_step')).map(({ body }) => body.onboarding_step)

test('a new member is greeted and, with nothing to do, goes on to the dashboard', async () => {
  const page = await app.open()
  await signIn(page, 'ivy')
  await page.getByRole('heading', { name: 'Hello, Ivy!' }).waitFor()
  await press(page, 'Let\'s Get Started')
  await page.waitForURL(/#\/dashboard\/.*registrationComplete=true/)
  // Only the first two steps are compared, as the dashboard may report more once it is open.
  expect((await steps()).slice(0, 2)).toEqual(['INTRO_COMPLETED', 'TO_DO_LIST_CHECKED'])
})

test('a to-do opens its screen, which leads back to the list; whoever skips is not asked again', async () => {
  await app.platform.hasMet('show_digital_wallet_explainer_modal')
  const page = await app.open()
  await signIn(page, 'tom')
  const withoutScreen = page.getByText('Choose how we reach you')
  await withoutScreen.waitFor()
  // A navigation inside the app adds an entry to the history, so an unchanged length shows that a
  // click opened no page.
  const pages = () => page.evaluate(() => history.length)
  const before = await pages()
  await withoutScreen.click()
  // Polling for the reported step comes first. Compared right after the click, the history would
  // look unchanged even if a page were about to open.
  await expect.poll(steps).toEqual(['TO_DO_LIST_CHECKED'])
  expect(await pages()).toBe(before)

  await page.getByText('Add an ID card').click()
  await page.waitForURL(/#\/id-cards\/\?params=/)
  // The parameters are encoded twice in the address, so one decoding would still leave the quotes
  // escaped.
  expect(decodeURIComponent(decodeURIComponent(page.url()))).toContain('"back":"onboarding_todo_list"')
  expect(await steps()).toEqual(['TO_DO_LIST_CHECKED'])

  // The address changes before the list is gone, so this waits until the new screen has really
  // replaced it.
  await page.getByText('Add an ID card').waitFor({ state: 'detached' })
  await page.goBack()
  await press(page, 'Skip')
  await page.waitForURL(/#\/dashboard\//)
  // By now the dashboard's menu may have reported a step of its own, so only count this one.
  expect((await steps()).filter((step) => step === 'TO_DO_LIST_CHECKED')).toHaveLength(1)
})

test('a list that does not arrive keeps nobody from the dashboard', async () => {
  await app.platform.answers({ key: 'onboarding_task_list', status: 400, times: 1 })
  const page = await app.open()
  await signIn(page, 'tom')
  await page.getByText('An error occurred while loading to-dos.').waitFor()
  await press(page, 'Skip')
  await page.waitForURL(/#\/dashboard\//)
})

test('whoever closes the membership agreement stays at sign-in, though the session can not be ended', async () => {
  const page = await app.open()
  await app.platform.answers({ key: 'logout', status: 500, times: 1 })
  await signIn(page, 'form')
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()
  await expect.poll(async () => (await app.platform.requests('logout')).length).toBe(1)
  // Whatever the app does after the failed logout has to be over before the sign-in form is
  // checked, or a late redirect would go unnoticed.
  await page.waitForLoadState('networkidle')
  expect(await page.getByLabel(/^Email/).inputValue()).toBe('form@sample.test')
})

async function drawLine(page: Page) {
  const { x, y, width, height } = (await page.locator('canvas').boundingBox())!
  // The line runs along the longer side and covers 60% of it. On a canvas of 300 by 700, `down` is
  // 210, so the mouse goes from 140 to 560 at the middle of the width.
  const [right, down] = height > width ? [0, height * 0.3] : [width * 0.3, 0]
  await page.mouse.move(x + width / 2 - right, y + height / 2 - down)
  await page.mouse.down()
  // Intermediate moves make this a stroke; a single jump would give the canvas only one move
  // event.
  await page.mouse.move(x + width / 2 + right, y + height / 2 + down, { steps: 5 })
  await page.mouse.up()
}
/** Width by height of the signature that the platform received. */
async function signedShape(page: Page) {
  const document = (await app.platform.requests('client_document')).at(-1)!
  return page.evaluate(async (signature) => {
    const picture = new Image()
    picture.src = `data:image/png;base64,${signature}`
    // Width and height are 0 until the picture is decoded.
    await picture.decode()
    return picture.width / picture.height
  }, String(document.body.signature))
}

test('the membership agreement is signed along the long side of a phone, and the signature arrives upright', async () => {
  const page = await app.open()
  await signIn(page, 'form')
  await press(page, 'Sign Agreement')
  const done = page.getByRole('button', { name: 'Done' })
  expect(await done.isDisabled()).toBe(true)

  await drawLine(page)
  // The signature is still there after another look at the form.
  await page.goBack()
  await press(page, 'Sign Agreement')
  await done.click()
  await page.waitForURL(/#\/dashboard\//)

  // A line drawn down a high, narrow canvas would have a ratio below 1. Above 5, the picture must
  // have been turned before it was sent.
  expect(await signedShape(page)).toBeGreaterThan(5)
})

test('all that shows is signed, and nothing else: no noise of a browser that guards against fingerprints, but the line from before the tablet was turned', async () => {
  const page = await app.open('/', { width: 768, height: 1024 })
  await signIn(page, 'form')
  await press(page, 'Sign Agreement')
  const done = page.getByRole('button', { name: 'Done' })
  await page.evaluate(() => {
    const { prototype } = CanvasRenderingContext2D
    const { getImageData } = prototype
    prototype.getImageData = function (...place: Parameters<typeof getImageData>) {
      // The first call puts the original method back, so only one reading of the canvas is noisy
      // and the next line can be signed normally.
      prototype.getImageData = getImageData
      const { data, height, width } = getImageData.apply(this, place)
      // The bytes are clamped at 255: the first ones become 0, 37, 74 and so on up to 222, and
      // from index 7 (259) on all are 255. The result has nothing to do with what was drawn.
      return new ImageData(data.map((_, index) => index * 37), width, height)
    }
  })
  await drawLine(page)
  await page.getByText('Your browser is blocking pictures and signatures on this page.').waitFor()
  expect(await done.isDisabled()).toBe(true)

  // This line is drawn before the tablet is turned and the next one after it, so the signature
  // holds one from each position.
  await drawLine(page)
  await page.setViewportSize({ width: 1024, height: 768 })
  await drawLine(page)
  await done.click()
  await page.waitForURL(/#\/dashboard\//)
  // One of the two lines alone would be much wider.
  expect(await signedShape(page)).toBeLessThan(10)
})
