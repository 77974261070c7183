import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { pdfPatience } from './pdfPatience'

test('a document isn\'t given up while its tab is out of sight, where nothing is drawn', () => {
  vi.useFakeTimers()
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  const scope = effectScope()
  const patience = scope.run(pdfPatience)!
  patience.begin()
  vi.advanceTimersByTime(OV_CONSTANTS.POLICY_PDF_TIMEOUT * 2)
  expect(patience.isOver).toBe(false)
  hidden.mockReturnValue(false)
  vi.advanceTimersByTime(OV_CONSTANTS.POLICY_PDF_TIMEOUT)
  expect(patience.isOver).toBe(true)
  scope.stop()
  vi.useRealTimers()
})
