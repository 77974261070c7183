/*
 * Runs the removal twice on one controller: the stub fails first with 500, then with 404, and the
 * second failure has to count as success.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import '@/services'
import { deleteDoctorModalCtrl } from './deleteDoctorModalCtrl'

test('what a first try has removed, though its answer was lost, can be brought back', async () => {
  const shown = vi.fn()
  Orvia.listen('snackbar', shown)
  const close = vi.fn()
  const deleteDoctor = vi.fn().mockRejectedValueOnce({ status: 500 }).mockRejectedValueOnce({ status: 404 })
  const vm = deleteDoctorModalCtrl({ doctorsService: { deleteDoctor } } as unknown as Services, {
    providerId: 24, isFacility: false, modalInstance: { close } as never,
  })
  await vm.remove()
  // After the 500 the member sees a failure and gets no offer to undo.
  expect([vm.removing.failure, shown.mock.calls.length]).toEqual(['Unable to delete doctor', 0])
  await vm.remove()
  // The 404 closes the dialog and shows the snack bar with its undo action.
  expect([close.mock.calls.length, shown.mock.lastCall?.[0]]).toEqual([1, expect.objectContaining({ actionText: 'UNDO' })])
})
