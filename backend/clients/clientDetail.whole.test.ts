/*
 * Checks the batch changes and the three buying reports, mostly through the front end's own API
 * functions, so the requests, the endpoints and the SQL are tested together. The report cases book
 * the same four orders and differ only in the filter they send.
 */
import { describe, expect, it } from 'vitest'
import {
  batchUpdateClientItem,
  batchUpdateClientShopVisible,
  getClient,
} from '@/features/clients/api'
import { clientListQuery } from '@/features/clients/searchApi'
import { type BoughtRow, BUYING_REPORTS } from '@/features/clients/parts/buying/types'
import { getReportPage } from '@/domain/reporting/api'
import { totalOf } from '@/domain/reporting/rules/days'
import { CLIENT_ITEMS, CLIENTS, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { STATE } from '../books/types'
import { connectShop } from '../connectShop'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'
import { testShop } from '../testShop'

const { plain, prepaid } = CLIENTS

describe('a batch of clients', () => {
  it('is changed whole or not at all', async () => {
    connectShop()
    // The unknown id stands second, so the first client has been written when the request fails.
    // Her unchanged category shows that this write was undone.
    await expect(batchUpdateClientItem([plain.id, 99_999], CLIENT_ITEMS.vip.id)).rejects.toThrow()
    expect((await getClient(plain.id)).clientItem).toBe(plain.clientItem)

    await batchUpdateClientShopVisible([plain.id, prepaid.id], 0)
    await batchUpdateClientShopVisible([plain.id], 1)
    // The list's filter uses numbers of its own: 2 finds the clients whose state was set to 0
    // above.
    const { rows } = await clientListQuery({ page: 1, viewShopState: 2 })
    expect(rows.map(({ id }) => id)).toEqual([prepaid.id])
  })

  it.each(['batchUpdateClientItem', 'batchUpdateClientShopVisible'])(
    'needs a right for %s',
    async (action) => {
      // The body has the fields of both endpoints, so neither can fail for a missing one before
      // the right is checked.
      const change = { clientIdList: [plain.id], clientItemId: 1, viewShopState: 0 }
      const reply = await testShop().asSalesperson(`/admin/inner/client/${action}.ac`, change)
      expect(reply).toMatchObject({ statusCode: 0, content: expect.stringContaining('权限不足') })
    },
  )
})

describe('what a client has bought', () => {
  const tissue = (quantity: number) => seedLine({ ...GOODS.tissue, price: 10.1 }, quantity)
  const candle = seedLine({ ...GOODS.candle, price: 7 }, 1)
  const { wechat } = SETTLEMENT_ACCOUNTS
  // The first sale comes to 3 × 10.1 + 7 = 37.3, the second to 20.2 and the return to -10.1,
  // together 47.4. The draft's 7 must stay out of that. The two sales lie a minute apart on either
  // side of midnight in Beijing, so a wrong time zone would move one across the `endTime` of a
  // case below.
  const ORDERS: Parameters<typeof bookSale>[1][] = [
    { lines: [tissue(3), candle], businessTime: Date.parse('2025-03-01T23:59+08:00'), paid: 0 },
    {
      lines: [tissue(2)],
      businessTime: Date.parse('2025-03-02T00:00+08:00'),
      paid: 5,
      accountId: wechat.id,
    },
    { kind: 'saleReturn', lines: [tissue(1)], paid: 0 },
    { lines: [candle], state: STATE.draft, paid: 0 },
  ]

  // The totals stand in the order of `BUYING_REPORTS`. They agree except in the last case, where
  // goods and lines count the candle's 7 alone and the order report counts its whole order.
  it.each<[string, object, number[]]>([
    ['sold, less returns', {}, [47.4, 47.4, 47.4]],
    ['returned', { orderType: 2 }, [-10.1, -10.1, -10.1]],
    ['at retail, which is 0 and not "all"', { orderType: 0 }, [0, 0, 0]],
    ['in drafts', { orderStatus: 1 }, [7, 7, 7]],
    ['before a day in Beijing', { endTime: '2025-03-02 00:00:00' }, [37.3, 37.3, 37.3]],
    ['in the public store', { storehouseStoreId: 0 }, [0, 0, 0]],
    ['paid to an account', { accountId: wechat.id }, [20.2, 20.2, 20.2]],
    ['of some goods, whose orders count whole', { searchKey: GOODS.candle.name }, [7, 7, 37.3]],
  ])('%s', async (_, filter, totals) => {
    const db = connectShop()
    for (const order of ORDERS) bookSale(db, { ...order, clientId: plain.id }, ACCOUNTS.owner)
    // By default booked documents of all types are asked for; the case's filter is spread last so
    // that it can replace either.
    const query = { clientId: plain.id, orderStatus: 2, orderType: -1, ...filter }
    const pages = await Promise.all(
      Object.values(BUYING_REPORTS).map((path) =>
        getReportPage<BoughtRow>(path, query, { sends: 'form' }),
      ),
    )
    // Rows by order carry `trueTotalAmount`, the others `trueAmount`. `??` keeps an amount of 0
    // from falling through to the next.
    const amountOf = (row: BoughtRow) => row.trueTotalAmount ?? row.trueAmount ?? undefined
    expect(pages.map(({ rows }) => totalOf(rows, amountOf))).toEqual(totals)
  })
})
