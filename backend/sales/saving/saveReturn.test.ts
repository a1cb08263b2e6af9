/*
 * Tests how returns and exchanges are saved, mostly by posting to the real route of a test shop
 * and reading the document back from its database. Each case builds its own shop through counter
 * or testShop, so balances, points and stock start afresh. Sales, purchases and store-outs that a
 * case needs are booked directly through the books; the return itself goes through save, which
 * gives the stored document on success and the refusal's text otherwise. The later tests deal with
 * how much of a sale or of one store-out may still come back.
 */
import { describe, expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import type { PayWay } from '@/domain/documents/rules/payments'
import type { ReturnGood, SaveReturnRequest } from '@/features/sales/types'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { readClient } from '../../books/clients'
import {
  bookDocument,
  deleteDraft,
  readDocument,
  returnsOf,
  revokeDocument,
} from '../../books/documents'
import { CLIENTS, SETTLEMENT_ACCOUNTS, SPEAKER_SERIAL_NOS } from '../../books/seed/fixed'
import { storeOut } from '../../books/stock'
import { DIRECTION, STATE, type StoredDocument } from '../../books/types'
import { writeSetting } from '../../frame/settings'
import { ACCOUNTS } from '../../session/accounts'
import { testShop } from '../../testShop'
import { bookSale, type Priced, seedLine } from '../seed/bookSale'

const { chips, tissue, milk, speaker, stopped } = GOODS
const { plain, member } = CLIENTS

/**
 * A line of goods coming back, at full price with no discount; type 2 marks the direction, and out
 * turns it into 1 for goods handed over in exchange.
 */
const back = (goods: Priced, unitQuantity: number, more?: Partial<ReturnGood>): ReturnGood => ({
  goodId: goods.id,
  unitId: goods.unitId,
  unitQuantity,
  type: 2,
  price: goods.price,
  discount: 100,
  truePrice: goods.price,
  isGift: 0,
  remark: '',
  serialNos: [],
  ...more,
})
const out = (goods: Priced, unitQuantity: number) => back(goods, unitQuantity, { type: 1 })

/**
 * Header fields to override, together with three that save takes out because they belong elsewhere
 * in the request.
 */
type Changes = Partial<SaveReturnRequest['order']> & {
  paid?: number
  way?: PayWay
  saveType?: 'insert'
}

/**
 * Gives a new shop with a save that fills in a valid cash return for the plain client, so that a
 * test names only what matters to it.
 */
function counter() {
  const shop = testShop()
  async function save(saleGoods: ReturnGood[], changes: Changes = {}) {
    // What is left in header is spread last into the order, so it overrides the defaults there,
    // even with 0 or undefined.
    const { paid = 0, way = 'cash', saveType = 'confirm', ...header } = changes
    const reply = await shop.asOwner<Envelope<{ id: number } | undefined>>(
      '/admin/inner/sale/rejectWholesaleOrdersSave.ac',
      {
        saveType,
        saleGoods,
        saleCombinedPays: [{ accountId: SETTLEMENT_ACCOUNTS.cash.id, type: way, amount: paid }],
        order: {
          clientId: plain.id,
          clientName: '',
          depotId: 1,
          businessTime: Date.now(),
          remark: '',
          otherCost: 0,
          wipeZero: 0,
          promotionAmount: 0,
          ...header,
        },
      },
    )
    // A refusal carries no object, so its message comes back as a string. Tests tell the outcomes
    // apart by that.
    return reply.object ? readDocument(shop.db, reply.object.id) : reply.content
  }
  return { ...shop, save }
}

describe('saving a return', () => {
  // Prices are fixed here, so that the sums below can be followed: three of ten are 30, one coat
  // is 45.5.
  const [ten, coat] = [
    { ...chips, price: 10 },
    { ...tissue, price: 45.5 },
  ]

  // A negative balance is money the shop owes her. The exchange leaves 45.5 - 30 - 0.5 = 15 for
  // her to pay; collecting 5 on a refund of 30 makes it 35 that she is owed.
  it.each<[string, ReturnGood[], Changes, number]>([
    ['wipe-zero lessens a refund', [back(ten, 3)], { wipeZero: 0.5 }, -29.5],
    ['and what an exchange collects', [back(ten, 3), out(coat, 1)], { wipeZero: 0.5 }, 15],
    ['a refund settles it', [back(ten, 3)], { paid: 30, payOrCharge: 0 }, 0],
    ['money collected on a refund adds to it', [back(ten, 3)], { paid: 5, payOrCharge: 1 }, -35],
    ['stopped goods still come back', [back(stopped, 1)], {}, -12],
  ])('%s', async (_name, lines, changes, balance) => {
    const { db, save } = counter()
    await save(lines, changes)
    expect(readClient(db, plain.id).balance).toBe(balance)
  })

  // Each expected text is only a fragment of the refusal. The wipe-zero of 31 is just above the
  // refund of 30, and the 900 chips coming back do not help the stock of tissue going out.
  it.each<[ReturnGood[], Changes, string]>([
    [[back(ten, 3)], { clientId: 0, paid: 30, payOrCharge: 1 }, '匿名客户'],
    [[back(ten, 3)], { paid: 30, way: 'barpay', payOrCharge: 0 }, '收款方式不正确'],
    [[back(ten, 3)], { wipeZero: 31 }, '抹零'],
    [[back(milk, 1)], {}, '批次'],
    [[back(speaker, 1, { serialNos: SPEAKER_SERIAL_NOS.slice(0, 1) })], {}, '未售出'],
    [[back(ten, 900), out(coat, 900)], {}, `【${tissue.name}】库存不足`],
    [[back(ten, 3)], { clientId: member.id, promotionAmount: 1 }, '积分抵现金额超出'],
  ])('refuses case %#', async (lines, changes, reason) => {
    const { db, save } = counter()
    writeSetting(db, 'saleNegativeStore', 2)
    expect(await save(lines, changes)).toContain(reason)
  })

  // What counts is where the piece went last: it can come back only if its latest movement was a
  // sale and it has really left.
  it.each([
    ['with her', true, ['sale']],
    ['sold but still here', false, ['sale']],
    ['bought back', false, ['sale', 'purchase']],
    ['bought back and sold again', true, ['sale', 'purchase', 'sale']],
    ['bought back and sent to a supplier', false, ['sale', 'purchase', 'purchaseReturn']],
  ] as const)('a client returns a piece that is %s: %s', async (where, isTaken, kinds) => {
    const { db, save } = counter()
    const serialNos = SPEAKER_SERIAL_NOS.slice(0, 1)
    for (const kind of kinds) {
      // Sales and returns to a supplier both take the piece out; only a purchase brings it in.
      const direction = kind === 'purchase' ? DIRECTION.in : DIRECTION.out
      const lines = [{ goodsId: speaker.id, unitQuantity: 1, direction, serialNos }]
      // A deferred sale without a store-out leaves the piece in the storehouse, although it is
      // sold.
      const isDeferred = where === 'sold but still here' ? 1 : 0
      bookDocument(db, { kind, storehouseId: 1, isDeferred, lines }, ACCOUNTS.owner)
    }
    const saved = await save([back(speaker, 1, { serialNos })])
    expect(typeof saved === 'object').toBe(isTaken)
  })

  // The goods differ by 45.5 - 30 = 15.5, and 20 paid in points makes that -4.5. Those points cost
  // 2,000; the remaining 25.5 earns 25, and the 30 returned takes back 30.
  it('takes points off the exchange goods, and takes back those of what is returned', async () => {
    const changes = { clientId: member.id, promotionAmount: 20 }
    expect(await counter().save([back(ten, 3), out(coat, 1)], changes)).toMatchObject({
      needAmount: -4.5,
      scoreChange: -2000 + 25 - 30,
    })
  })

  // Coupon and points have paid 41 of 71.22. That has cost 3,100 points, and the rest has earned 30.
  it.each([
    ['all', [71.22], [3070]],
    ['a part, then the rest', [12.56, 58.66], [546 - 5, 2554 - 25]],
    ['all, and more than was sold', [71.22, 71.22], [3070, -30]],
  ])('undoes what the sale did to the points: %s', async (_, prices, changes) => {
    const { db, save } = counter()
    const lines = [{ ...seedLine(chips, 1), price: 71.22, truePrice: 71.22, trueAmount: 71.22 }]
    // The coupon costs no points; the 31 paid with points cost 3,100, and the 30.22 left to pay
    // earned 30.
    const letOff = { couponPromotionAmount: 10, promotionAmount: 31, scoreChange: 30 - 3100 }
    const sale = bookSale(db, { clientId: member.id, lines, ...letOff }, ACCOUNTS.owner)
    const header = { clientId: member.id, sourceSn: readDocument(db, sale).ordersSn }
    // What is swapped for the same goods has not come back.
    const swapped = [back({ ...chips, price: 71.22 }, 1), out({ ...chips, price: 71.22 }, 1)]
    // Both sides cancel out, and the full refund of points in the cases that follow shows that the
    // swap has used up nothing of the sale.
    expect(await save(swapped, header)).toMatchObject({ scoreChange: 0 })
    // The returns follow one another against the same sale. 12.56 of 71.22 gives back 546 of the
    // 3,100 points and takes 5 of the 30; the second return gets the rest, 2,554 and 25. Once all
    // 3,100 are back, a further return only takes points.
    for (const [index, price] of prices.entries()) {
      const document = await save([back({ ...chips, price }, 1)], header)
      expect(document).toMatchObject({ scoreChange: changes[index] })
    }
  })

  it('takes no points for goods that earned none under a discount that is over', async () => {
    const { db, save } = counter()
    // Marks the line as sold under a discount. The return finds this through sourceSn; without it,
    // goods worth 30 would cost her 30 points.
    const lines = [{ ...seedLine(chips, 5), isDiscounted: 1 as const }]
    const sale = bookSale(db, { clientId: member.id, lines }, ACCOUNTS.owner)
    const changes = { clientId: member.id, sourceSn: readDocument(db, sale).ordersSn }
    expect(await save([back(ten, 3)], changes)).toMatchObject({ scoreChange: 0 })
  })

  it('counts among its sale’s returns once completed, whoever brings the goods', async () => {
    const { db, save } = counter()
    const sale = { clientId: plain.id, lines: [seedLine(chips, 5)] }
    const { id, ordersSn: sourceSn } = readDocument(db, bookSale(db, sale, ACCOUNTS.owner))
    // Saved only as a draft, so the sale must still show no returns.
    await save([back(chips, 1)], { sourceSn, saveType: 'insert' })
    expect(returnsOf(db, id)).toEqual([])
    await save([back(chips, 1)], { sourceSn, clientId: member.id })
    await save([back(chips, 1)], { sourceSn })
    // Matching an array also checks its length: exactly the two confirmed returns, the first of
    // them by a client who did not buy the goods.
    expect(returnsOf(db, id)).toMatchObject([{ clientId: member.id }, { clientId: plain.id }])
  })

  it('of a client who was stopped brings what she has bought, and nothing else', async () => {
    const { db, save } = counter()
    const { id: clientId } = CLIENTS.stopped
    // Books a new sale on each call; without an argument it is anonymous, so nothing shows that
    // the stopped client bought the goods.
    const sell = (to?: number) => {
      const sale = { clientId: to, lines: [seedLine(chips, 5)] }
      return readDocument(db, bookSale(db, sale, ACCOUNTS.owner)).ordersSn
    }
    const hers = await save([back(chips, 1)], { clientId, sourceSn: sell(clientId) })
    expect(hers).toMatchObject({ clientId, state: STATE.booked })
    expect(await save([back(chips, 1)], { clientId, sourceSn: sell() })).toBe('该客户已停用')
  })

  it('of a draft names that until it is deleted', async () => {
    const { db, save } = counter()
    const draft = { state: STATE.draft, lines: [seedLine(chips, 5)] }
    const { id: sourceId, ...sale } = readDocument(db, bookSale(db, draft, ACCOUNTS.owner))
    // The cast holds only if the save succeeded, since save may also give a string.
    const saved = (await save([back(chips, 1)], { sourceSn: sale.ordersSn })) as StoredDocument
    expect(saved).toMatchObject({ sourceId })
    // Deleting the draft must not take the return with it: the return stays readable, only its
    // link becomes null.
    deleteDraft(db, { ...sale, id: sourceId }, ACCOUNTS.owner)
    expect(readDocument(db, saved.id)).toMatchObject({ sourceId: null })
  })
})

it('takes goods back at the cost at which their sale let them go', async () => {
  const { db, save } = counter()
  const sold = { clientId: plain.id, lines: [seedLine(chips, 5)] }
  const sale = readDocument(db, bookSale(db, sold, ACCOUNTS.owner))
  // A large purchase at 9 each moves the cost of the stock away from what it was at the sale.
  // Without it, both returns below could come in at the same cost.
  const line = { goodsId: chips.id, unitQuantity: 1000, direction: DIRECTION.in, trueAmount: 9000 }
  bookDocument(db, { kind: 'purchase', storehouseId: 1, lines: [line] }, ACCOUNTS.owner)
  const returned = { lines: [{ costPrice: sale.lines[0]?.costPrice }] }
  // Naming the sale brings back its own cost; the same return without a source must get another
  // one.
  expect(await save([back(chips, 1)], { sourceSn: sale.ordersSn })).toMatchObject(returned)
  expect(await save([back(chips, 1)])).not.toMatchObject(returned)
})

it('counts as returnable only what was sold within the return validity', async () => {
  const { db, asOwner } = testShop()
  // The time given with the user dates the sale ten days back, outside the seven days set below.
  const tenDaysAgo = { id: ACCOUNTS.owner.id, time: Date.now() - 10 * 86_400_000 }
  bookSale(db, { clientId: plain.id, lines: [seedLine(chips, 5)] }, tenDaysAgo)
  const fields = new URLSearchParams({
    clientId: String(plain.id),
    goodsList: '[]',
    goodsReturnList: JSON.stringify([{ goodsSn: chips.goodsSn }]),
  })
  // A function, so that the same question can be put before and after the setting changes.
  const ask = () => asOwner(`/admin/inner/sale/getGoodsStoreAndReturnCount.ac?${fields}`)
  expect(await ask()).toMatchObject({ goodsSaleReturnList: [{ returnNum: 5 }] })
  writeSetting(db, 'returnGoodValidDay', 7)
  expect(await ask()).toMatchObject({ goodsSaleReturnList: [] })
})

// Of 10 sold, 6 left with the other load and 4 with the one being revoked. A return that names
// only the sale is first put down to the other load: 6 fit there, but the seventh must have come
// from this one. A return without a source blocks nothing.
it.each([
  { from: 'this load', quantity: 4, answer: '请先撤销关联的退货单：XT' },
  { from: 'this load', client: member, quantity: 4, answer: '请先撤销关联的退货单：XT' },
  { from: 'the other load', quantity: 4, answer: '操作成功' },
  { from: 'the sale', quantity: 6, answer: '操作成功' },
  { from: 'the sale', quantity: 7, answer: '请先撤销关联的退货单：XT' },
  { from: 'nowhere', quantity: 7, answer: '操作成功' },
])(
  'revoking a store-out after $quantity came back by a return made from $from: $answer',
  async ({ from, client = plain, quantity, answer }) => {
    const { db, asOwner, save } = counter()
    const sold = { clientId: plain.id, isDeferred: 1 as const, lines: [seedLine(chips, 10)] }
    const sale = readDocument(db, bookSale(db, sold, ACCOUNTS.owner))
    const [other, load] = [6, 4].map((number) => {
      const quantities = new Map(sale.lines.map(({ id }) => [id, number]))
      // The sale is read again for each store-out, since the one before has changed what is still
      // waiting.
      const id = storeOut(db, readDocument(db, sale.id), ACCOUNTS.owner, quantities)
      return readDocument(db, id).ordersSn
    })
    // Gives undefined for the sale and for nowhere, so those returns name no load.
    const outOrderSn = new Map([
      ['this load', load],
      ['the other load', other],
    ]).get(from)
    const sourceSn = from === 'nowhere' ? undefined : sale.ordersSn
    await save([back(chips, quantity)], { clientId: client.id, sourceSn, outOrderSn })
    const path = `/admin/inner/storehouse/wout/destroyOrder.ac?ordersSn=${load}`
    expect((await asOwner(path)).content).toContain(answer)
  },
)

it('returns nothing of a store-out that was revoked while the return was a draft', async () => {
  const { db, save } = counter()
  const sold = { clientId: plain.id, isDeferred: 1 as const, lines: [seedLine(chips, 10)] }
  const sale = readDocument(db, bookSale(db, sold, ACCOUNTS.owner))
  const load = readDocument(db, storeOut(db, sale, ACCOUNTS.owner))
  const source = { sourceSn: sale.ordersSn, outOrderSn: load.ordersSn }
  const draft = await save([back(chips, 10)], { ...source, saveType: 'insert' })
  revokeDocument(db, load, ACCOUNTS.owner)
  const { ordersSn, optimisticLockVersion } = draft as StoredDocument
  // The source is not sent again: the refusal has to come from the load that the draft itself
  // remembers.
  expect(await save([back(chips, 10)], { ordersSn, optimisticLockVersion })).toContain(
    '出库单已撤销',
  )
})

// Of 10 that were sold, 6 have left: 4 with this store-out and 2 with another.
it.each([
  { first: 3, from: 'this load', then: 1, answer: undefined },
  { first: 3, from: 'this load', then: 2, answer: '还可退1袋' },
  { first: 2, from: 'the sale', then: 4, answer: undefined },
  { first: 3, from: 'the sale', then: 4, answer: '还可退3袋' },
  { first: 7, from: 'the sale', then: 1, answer: '还可退0袋' },
])('of a load of 4, $then more after $first of $from: $answer', async (row) => {
  // Returns that name only the sale use up the 2 of the other load first. After 2 of them this
  // load can still take back 4; after 3, one counts against it and 3 are left; after 7, none.
  const { db, save } = counter()
  const sold = { clientId: plain.id, isDeferred: 1 as const, lines: [seedLine(chips, 10)] }
  const sale = readDocument(db, bookSale(db, sold, ACCOUNTS.owner))
  // Keeps only the number of the first store-out, the one of 4; the one of 2 is there to absorb
  // returns.
  const [outOrderSn] = [4, 2].map((number) => {
    const quantities = new Map(sale.lines.map(({ id }) => [id, number]))
    const id = storeOut(db, readDocument(db, sale.id), ACCOUNTS.owner, quantities)
    return readDocument(db, id).ordersSn
  })
  const source = { sourceSn: sale.ordersSn, outOrderSn }
  // The undefined overrides the load from source, so this return names the sale alone.
  const first = row.from === 'this load' ? source : { ...source, outOrderSn: undefined }
  await save([back(chips, row.first)], first)
  const reply = await save([back(chips, row.then)], source)
  if (row.answer) expect(reply).toContain(row.answer)
  else expect(reply).toMatchObject({ state: STATE.booked })
})
