/*
 * Runs the app's own quotation calls against a connected shop and checks what comes back or is
 * stored. One test follows a quotation from saving to deletion, the other covers updates and the
 * two refusals. Each test connects its own shop before its first call.
 */
import { expect, it, vi } from 'vitest'
import {
  deleteQuotation,
  getQuotation,
  getQuotations,
  saveQuotation,
  updateFinallyExportInfo,
} from '@/features/sales/quotations/api'
import type { SentQuotation } from '@/features/sales/quotations/types'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { connectShop } from '../../connectShop'
import { FIXED_QUOTATIONS } from './seed'

const { water } = GOODS
/**
 * A function rather than a constant, so that each save has fresh mocks and no pending key.
 */
const ticket = () => ({
  pendingKey: undefined,
  confirmResend: vi.fn(),
  reportBookedEarlier: vi.fn(),
})

const lineOf = (quantity: number, price: number) => ({
  goodsSn: water.goodsSn,
  unitId: water.box.unitId,
  quantity,
  price,
})

const quotationOf = (...requestPriceOrderDts: ReturnType<typeof lineOf>[]) => ({
  clientId: '' as const,
  clientName: '',
  remark: '',
  requestPriceOrderDts,
})

/**
 * Without an id from the save this gives 0, which no row has, since the ids count from 1.
 */
const savedId = async (quotation: SentQuotation) => (await saveQuotation(quotation, ticket())) ?? 0

it('keeps a quotation with its own sums, shows its stock only when asked, and deletes it by number', async () => {
  const db = connectShop()
  const id = await savedId(quotationOf(lineOf(2, 45), lineOf(0.575, 3.8)))
  const stored = await getQuotation(id)
  // 2 × 45 is 90 and 0.575 × 3.8 is 2.185, which is rounded to 2.19 before adding: 92.19. Rounding
  // down would give 92.18.
  expect(stored).toMatchObject({ priceTotal: 92.19, quantityTotal: 2.575, clientId: undefined })
  expect(stored.responsePriceOrderDts[0]).toMatchObject({ goodsId: water.id, unit: '箱' })
  expect(stored.responsePriceOrderDts[0]).not.toHaveProperty('currentNumber')
  const withStock = await getQuotation(id, { storehouseId: 1 })
  expect(withStock.responsePriceOrderDts[0]).toHaveProperty('currentNumber')

  await updateFinallyExportInfo(stored.priceOrderSn)
  expect(db.value('SELECT finallyExportTime FROM priceOrders WHERE id = ?', id)).toBeGreaterThan(0)
  await deleteQuotation(stored.priceOrderSn)
  expect((await getQuotations(stored.priceOrderSn, 1)).records).toBe(0)
  // The search is by remark here. That the seeded quotation is still found shows that the deletion
  // did not take everything.
  expect((await getQuotations(FIXED_QUOTATIONS.plain, 1)).rows).toHaveLength(1)
})

it('replaces the lines on an update, and refuses one of an older version or with too many lines', async () => {
  connectShop()
  const id = await savedId(quotationOf(lineOf(2, 45)))
  const { optimisticLockVersion } = await getQuotation(id)
  // This same object is sent twice. The first save raises the stored version, so the second one
  // carries a version that is out of date.
  const update = { ...quotationOf(lineOf(3, 44)), id, optimisticLockVersion }
  await saveQuotation(update, ticket())
  expect((await getQuotation(id)).responsePriceOrderDts).toMatchObject([{ quantity: 3, price: 44 }])
  await expect(saveQuotation(update, ticket())).rejects.toThrow('数据已被其他账号修改')
  // One line more than the 500 that a quotation may have.
  const tooMany = quotationOf(...Array.from({ length: 501 }, () => lineOf(1, 1)))
  await expect(saveQuotation(tooMany, ticket())).rejects.toThrow('不能超过500')
})
