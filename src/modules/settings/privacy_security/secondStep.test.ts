/*
 * Runs `secondStep` with a mocked server and dialog, to see what the switch shows while the code
 * is asked for and after the dialog is dismissed.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { secondStep } from './secondStep'

const { mixPanelService, modalService, twoFactorAuthService } = Orvia.services
vi.spyOn(mixPanelService, 'trackEvent').mockReturnValue()

test('a switch follows at once, and says that nothing protects the account when the code is given up', async () => {
  vi.spyOn(twoFactorAuthService, 'enableTwoFactorAuth').mockResolvedValue({})
  // Keeps the reject function of the dialog's result, so that the test decides when the member
  // gives up.
  let giveUp = () => {}
  const open = vi.spyOn(modalService, 'open').mockReturnValue(
    { result: new Promise((_, dismissed) => { giveUp = dismissed }) } as ReturnType<typeof modalService.open>)
  const step = secondStep(Orvia.services)
  step.load({ status: 'false' })
  // Not awaited yet, as this promise stays pending until the dialog has closed.
  const flipped = step.toggle2FA()
  await vi.waitFor(() => expect(open).toHaveBeenCalled())
  expect(step.switches.isOn).toBe(true)
  giveUp()
  await flipped
  expect(step.switches.isOn).toBe(false)
})
