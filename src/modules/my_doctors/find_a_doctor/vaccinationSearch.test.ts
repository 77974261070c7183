import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { vaccinationSearch } from './vaccinationSearch'

test('whoever has answered by mistake answers anew, and each answer searches again', () => {
  const open = vi.spyOn(Orvia.services.modalService, 'open').mockReturnValue({ close() {} } as never)
  const search = vi.fn()
  const { askAgain, begin } = vaccinationSearch(Orvia.services, search)
  const press = (text: string) => {
    const { buttons } = open.mock.lastCall![0].resolve as { buttons: { text: string, onClick(): void }[] }
    buttons.find((button) => button.text === text)!.onClick()
  }
  begin({})
  press('No')
  for (const answer of ['Yes', 'Yes', 'No']) {
    askAgain()
    press(answer)
  }
  expect(search.mock.calls).toEqual([true, true, undefined].map((hospital_location_only) => [{ hospital_location_only }]))
})
