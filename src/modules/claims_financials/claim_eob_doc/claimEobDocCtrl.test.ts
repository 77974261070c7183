import { expect, test } from 'vitest'
import { claimEobDocCtrl } from './claimEobDocCtrl'

test('a reload finds the document of each claim, and none for a claim that was never opened', () => {
  const open = (claimID: string, pdfUrl: string | null = null) => claimEobDocCtrl({} as never, { params: { claimID, pdfUrl } }).pdfUrl
  open('900', '/900.pdf')
  open('898', '/898.pdf')
  expect(['900', '898', '897'].map((id) => open(id))).toEqual(['/900.pdf', '/898.pdf', undefined])
})
