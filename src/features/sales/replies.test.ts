/*
 * Puts stubbed server answers through the sale requests and checks what callers get when a part is
 * refused, missing or of another type. The stub replaces the global `fetch`, so it has to be in
 * place before the request is made.
 */
import { expect, it, vi } from 'vitest'
import { sampleRow } from '@/domain/lines/rules/sampleGoods'
import { getOrder } from './api'
import { saleLinePolicy } from './linePolicy'
import { getStartLists } from './editing/startApi'
import { getRefunded } from './onlineRefunds'
import { getClientOffers } from './pricingApi'
import { linesOfOrder } from './rules/orderLines'

const ORDER = {
  order: { id: 1, ordersSn: 'XS1', state: 1 },
  orderGood: [{ id: 7, goodsSn: 'A', unitQuantity: 1, type: 1, serialnoEnable: 1 }],
}

/**
 * Order requests get `ORDER`, all others the given body. That body is spread last, so its own
 * `statusCode` replaces the successful 1.
 */
function answerWith(serialNos: object) {
  vi.stubGlobal('fetch', async (address: string) => {
    const isOrder = address.includes('wholesaleOrdersGet')
    return new Response(JSON.stringify({ statusCode: 1, ...(isOrder ? ORDER : serialNos) }))
  })
}

it('keeps the serial numbers that name their line as text', async () => {
  // The order line's id is the number 7 and here it is text, yet the two must meet.
  answerWith({ object: [{ ordersDtId: '7', goodsSn: 'A', serialNo: 'N1' }] })
  const [line] = linesOfOrder(await getOrder('XS1'), saleLinePolicy())
  expect(line?.saleSerialNos).toMatchObject([{ serialNo: 'N1' }])
})

it('shows an order whose serial numbers cannot be read, and does not edit it', async () => {
  // Only the serial numbers are refused; the order itself still arrives. Showing it tolerates the
  // gap, while the plain call must reject.
  answerWith({ statusCode: 0 })
  const shown = await getOrder('XS1', 1, { isOnlyShown: true })
  expect(shown).toMatchObject({ orderGood: [{ goodsSn: 'A' }], serialNos: [] })
  await expect(getOrder('XS1')).rejects.toThrow()
})

it("gives goods without units the client's price", async () => {
  // The price row names no unit, and still has to reach a row whose `unitId` is -1.
  answerWith({ goodsPricesList: [{ goodsSn: 'A', clientPrice: 8 }] })
  const sold = sampleRow({ unitId: -1 })
  const offersOf = await getClientOffers({ clientId: 7 }, [sold])
  expect(offersOf(sold).clientPrice).toBe(8)
})

it.each([
  ['a refusal', false, { statusCode: 0 }],
  ['an answer without prices', true, {}],
])('%s ends a limited-time discount: %s', async (_, isEnded, reply) => {
  answerWith(reply)
  const offersOf = await getClientOffers({ clientId: 0, activityId: 5 }, [sampleRow()])
  // Tests for the key, not its value: an `activityDiscount` that is present but undefined also
  // counts as ended.
  expect('activityDiscount' in offersOf(sampleRow())).toBe(isEnded)
})

it('a refund that does not tell its amount gave all of it back', async () => {
  answerWith({})
  const salePayTrade = { tradeSn: 'T1', refundStatus: 'refund_success' } as const
  // The trade says the refund succeeded but the reply gives no sum, so Infinity stands for the
  // full amount.
  expect(await getRefunded({ ...(await getOrder('XS1')), salePayTrade })).toBe(Infinity)
})

it('opens an editor for who may see neither accounts nor staff', async () => {
  vi.stubGlobal('fetch', async (address: string) => {
    // Only addresses of accounts and users are refused; the rest answer with no rows, and the
    // lists must still resolve.
    const isRefused = /account|pubuser/.test(address)
    return new Response(
      JSON.stringify(isRefused ? { statusCode: 0, content: '权限不足' } : { rows: [] }),
    )
  })
  await expect(getStartLists()).resolves.toMatchObject({ totalAccounts: [], allSaler: [] })
})
