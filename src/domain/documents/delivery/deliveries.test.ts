/*
 * Checks when merging two versions of a delivery asks the user, for goods that a colleague has
 * meanwhile set to be picked up.
 */
import { expect, it, vi } from 'vitest'
import { showConfirm } from '@/foundation/platform/windows/dialogs'
import { keepBothDeliveries } from './deliveries'
import { DeliveryServiceType } from './types'

// Only the confirm dialog is replaced, and it agrees at once; the other dialogs stay real.
vi.mock('@/foundation/platform/windows/dialogs', async (load) => ({
  ...(await load<object>()),
  showConfirm: vi.fn(async () => true),
}))

const { normal, selfPickUp } = DeliveryServiceType

it('asks before a waybill number meets goods that are picked up by now, and then keeps it', async () => {
  const opened = { id: 1, optimisticLockVersion: 1, deliveryType: normal, toPoint: '中山东路' }
  const stored = { id: 1, optimisticLockVersion: 2, deliveryType: selfPickUp }
  // Nothing was edited, so the stored version wins and no question is asked.
  await expect(keepBothDeliveries(stored, opened, { ...opened })).resolves.toMatchObject(stored)
  expect(showConfirm).not.toHaveBeenCalled()
  const edited = { ...opened, deliverySn: 'DB1' }
  const whole = await keepBothDeliveries(stored, opened, edited)
  // After the user agrees, her whole delivery is kept, old kind and address included, but with the
  // stored lock version 2 instead of 1.
  expect(whole).toEqual({ ...edited, optimisticLockVersion: 2 })
  expect(showConfirm).toHaveBeenCalledOnce()
})
