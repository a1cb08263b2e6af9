/*
 * Checks storing and revoking through both doors over the shop's own endpoints, against the orders
 * that the seed leaves waiting. A test takes a fresh shop, looks up an order by name, stores some
 * of it, and then reads stock, serial numbers or lists to see what changed. Many of the expected
 * figures follow from the seeded quantities, such as 10 chips in the sale, 8 in the transfer and 6
 * in the purchase, so changing the seed changes these tests. Direct bookings serve to set up stock
 * that a later request must respect.
 */
import { expect, it } from 'vitest'
import type { Delivery } from '@/domain/documents/delivery/types'
import type {
  StoreHeader,
  StoreRequest,
  WireStoreLine,
} from '@/features/stock/storeDocuments/types'
import type { Envelope } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { SPEAKER_SERIAL_NOS, STOREHOUSES } from '../../books/seed/fixed'
import { bookDocument, readDocument, revokeDocument } from '../../books/documents'
import { readSerialNos, readStock, storeOut } from '../../books/stock'
import { DIRECTION } from '../../books/types'
import { saveDelivery } from '../../delivery/shipping/deliveries'
import { DELIVERY_COMPANIES } from '../../delivery/shipping/seed'
import { writeSetting } from '../../frame/settings'
import { ACCOUNTS } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { testShop } from '../../testShop'
import { type Door, IN, OUT } from './doors'
import { waitingOrder } from './seed'

const { chips, speaker, tissue } = GOODS
const { main, backRoom } = STOREHOUSES

type Read = { order: StoreHeader; orderGoods: WireStoreLine[] }

/**
 * Builds a new shop per call, so no test sees the stock or settings of another. The helpers send
 * requests as the owner unless read is told otherwise.
 */
function shop() {
  const { db, asOwner, asSalesperson } = testShop('warehouse')
  const read = (door: Door, sn: string, as = asOwner) =>
    as<Read>(`${door.base}/${door.actions.pending}Get.ac?ordersSn=${sn}`)

  /** Stores that much of the line at `place`. */
  async function store(
    door: Door,
    sn: string,
    place: number,
    unitQuantity: number,
    serialNos: string[] = [],
    orderDelivery?: Delivery,
  ) {
    // Reads the pending document first, because a request names its line by id. `place` counts
    // from 0, and a place without a line sends id 0.
    const { id = 0, goodsSn = '' } = (await read(door, sn)).orderGoods[place] ?? {}
    return asOwner<Envelope<StoreHeader>>(`${door.base}/approvalConfirm.ac`, {
      ordersSn: sn,
      businessTime: Date.now(),
      orderGoods: [{ id, unitQuantity }],
      orderDelivery,
      goodsSerialnoList: serialNos.map((serialNo) => ({
        ordersDtId: id,
        goodsSn,
        serialNo,
        remark: '',
      })),
    } satisfies StoreRequest)
  }

  // Revokes by the businessSn in the reply to a store, which is the number of the finished
  // document, not of the pending one.
  const revoke = (door: Door, done: Envelope<StoreHeader>) =>
    asOwner(`${door.base}/destroyOrder.ac?ordersSn=${done.object?.businessSn}`)
  const listed = async (door: Door, query: object) =>
    (
      await asOwner<{ rows: StoreHeader[] }>(
        `${door.base}/${door.actions.pending}ListJSON.ac`,
        query,
      )
    ).rows
  return { db, asOwner, asSalesperson, read, store, revoke, listed }
}

it('lowers the stock but not what is available, within what is pending, until it is revoked', async () => {
  const { db, store, revoke, listed } = shop()
  const { orderSn, pendingSn } = waitingOrder(db, 'sale')
  const stock = () => readStock(db, [chips.id], main.id)(chips.id)
  const before = stock()
  const statuses = async (status?: number) =>
    (await listed(OUT, { orderNo: orderSn, status })).map((row) => row.status)
  expect(pendingSn).toMatch(/^DCK/)

  const done = await store(OUT, pendingSn, 0, 4)
  // Only `number` falls by 4. The other figures stay equal to those before, since the waiting sale
  // had already lowered what is available.
  expect(stock()).toEqual({ ...before, number: before.number - 4 })
  // With 4 of 10 gone the row has status 1. Filter 12 finds it as well as filter 1 does, and
  // filter 0 no longer does.
  expect([await statuses(12), await statuses(1), await statuses(0)]).toEqual([[1], [1], []])
  // 6 chips still wait, so 7 is more than the order allows, whatever the warehouse holds.
  expect((await store(OUT, pendingSn, 0, 7)).content).toContain('不能大于待出库数量')
  expect((await store(OUT, pendingSn, 0, -1)).content).toContain('不能小于0')

  expect((await revoke(OUT, done)).object).toEqual({ status: 9 })
  // Revoking brings back both the stock and status 0, so the whole order waits again.
  expect([stock(), await statuses()]).toEqual([before, [0]])
  // The same document cannot be revoked a second time.
  expect((await revoke(OUT, done)).statusCode).toBe(0)
})

it('knows where each serial number is, whichever door first named it', async () => {
  const { db, store, revoke } = shop()
  const [sale, purchase] = [waitingOrder(db, 'sale'), waitingOrder(db, 'purchase')]
  const held = () => readSerialNos(db, speaker.id, main.id)
  const [known = ''] = SPEAKER_SERIAL_NOS

  expect((await store(IN, purchase.pendingSn, 2, 1, [known])).content).toContain('已存在')
  expect((await store(OUT, sale.pendingSn, 3, 1, ['NEW'])).content).toContain('不在该仓库中')
  const came = await store(IN, purchase.pendingSn, 2, 1, ['NEW'])
  const left = await store(OUT, sale.pendingSn, 3, 1, ['NEW'])
  // NEW came and left again, so the warehouse holds just the numbers it began with.
  expect([left.statusCode, held()]).toEqual([1, SPEAKER_SERIAL_NOS])
  // The store-in cannot be undone while a later store-out has used its serial number. The reply
  // names the sale itself, not its store-out.
  expect((await revoke(IN, came)).content).toContain(`之后已有出入库，请先撤销${sale.orderSn}`)
  // Undone in reverse order: once the store-out is revoked NEW is back, and then the store-in can
  // go too.
  await revoke(OUT, left)
  expect(held()).toContain('NEW')
  await revoke(IN, came)
  expect(held()).toEqual(SPEAKER_SERIAL_NOS)
  // After both are undone, NEW counts as unknown again and may come in afresh.
  expect((await store(IN, purchase.pendingSn, 2, 1, ['NEW'])).statusCode).toBe(1)
})

it('takes no store-out back once one of its serial numbers has been returned', async () => {
  const { db, asOwner } = shop()
  const piece = { goodsId: speaker.id, unitQuantity: 1, serialNos: SPEAKER_SERIAL_NOS.slice(0, 1) }
  // The sale is deferred, so its piece leaves through storeOut below. The return is not, and
  // brings the same serial number back as soon as it is booked.
  const book = (kind: 'sale' | 'saleReturn', direction: -1 | 1, isDeferred: 0 | 1) => {
    const lines = [{ ...piece, direction }]
    const header = { kind, storehouseId: main.id, isDeferred, lines }
    return readDocument(db, bookDocument(db, header, ACCOUNTS.owner))
  }
  const left = readDocument(db, storeOut(db, book('sale', DIRECTION.out, 1), ACCOUNTS.owner))
  const back = book('saleReturn', DIRECTION.in, 0)
  const revoke = () => asOwner(`${OUT.base}/destroyOrder.ac?ordersSn=${left.ordersSn}`)
  // Taking the store-out back now would put a piece into the warehouse that the return has already
  // put there.
  expect((await revoke()).content).toContain(`请先撤销${back.ordersSn}`)
  revokeDocument(db, back, ACCOUNTS.owner)
  expect((await revoke()).statusCode).toBe(1)
})

it('takes a transfer back at its doors only while its goods are there', async () => {
  const { db, store, revoke, listed } = shop()
  const { orderSn, pendingSn } = waitingOrder(db, 'transfer')
  const left = await store(OUT, pendingSn, 0, 5)
  // The number for the receiving side is looked up after the store-out, by the order it belongs
  // to.
  const arriving = (await listed(IN, { orderNo: orderSn }))[0]?.winSn ?? ''
  // The transfer is for 8, but 5 have left, so no more than 5 can arrive.
  expect((await store(IN, arriving, 0, 6)).statusCode).toBe(0)
  const came = await store(IN, arriving, 0, 5)
  // The two sides must be undone from the end: first the arrival, then the departure.
  expect((await revoke(OUT, left)).content).toContain('请先撤销对应的入库单')

  // Sells all that the back room holds, the 5 arrived chips included, so that taking them back
  // would leave -5.
  const held = readStock(db, [chips.id], backRoom.id)(chips.id).number
  const lines = [{ goodsId: chips.id, unitQuantity: held, direction: DIRECTION.out }]
  const sale = bookDocument(db, { kind: 'sale', storehouseId: backRoom.id, lines }, { id: 1 })
  writeSetting(db, 'saleNegativeStore', 2)
  expect((await revoke(IN, came)).content).toContain('不能为负数')
  // With the sale revoked the chips are there again, and both sides can be undone in turn.
  revokeDocument(db, readDocument(db, sale), { id: 1 })
  await revoke(IN, came)
  await revoke(OUT, left)
  expect(await listed(IN, { orderNo: orderSn })).toMatchObject([{ status: 9 }])
})

// One row per way of judging: a sale booked at once uses up `number`, and a deferred one uses up
// `availableNumber` while its goods are still on the shelf.
it.each([
  { figure: 'number', judgedBy: 'currentNumber', isDeferred: 0, noun: '库存' },
  { figure: 'availableNumber', judgedBy: 'availableNumber', isDeferred: 1, noun: '可用库存' },
] as const)('takes a purchase back out only while its $figure allows it', async (row) => {
  const { db, store, revoke } = shop()
  const came = await store(IN, waitingOrder(db, 'purchase').pendingSn, 0, 6)
  // Sells exactly what the judged figure shows after the 6 chips came in, so revoking the store-in
  // would bring it to -6.
  const unitQuantity = readStock(db, [chips.id], main.id)(chips.id)[row.figure]
  const lines = [{ goodsId: chips.id, unitQuantity, direction: DIRECTION.out }]
  const sale = { kind: 'sale', storehouseId: main.id, isDeferred: row.isDeferred, lines } as const
  bookDocument(db, sale, { id: 1 })
  writeSetting(db, 'storedNumberJudgeWay', row.judgedBy)
  writeSetting(db, 'saleNegativeStore', 2)
  expect((await revoke(IN, came)).content).toContain(`】的${row.noun}不能为负数`)
  // The same revoke passes once the setting is 1, which shows that nothing but the setting held it
  // back.
  writeSetting(db, 'saleNegativeStore', 1)
  expect((await revoke(IN, came)).statusCode).toBe(1)
})

// Both kinds can leave in one step, but their endpoints differ in path and in the name of the
// number's field.
it.each([
  { name: 'sale', key: 'ordersSn', path: '/admin/inner/sale' },
  { name: 'transfer', key: 'orderSn', path: '/admin/inner/storehouse/storeTransferOrder' },
] as const)('lets no $name leave at once of which the warehouse holds too few', async (row) => {
  const { db, asOwner } = shop()
  const { orderSn } = waitingOrder(db, row.name)
  const held = () => readStock(db, [chips.id], main.id)(chips.id).number
  // Leaves 7 chips, one short of the transfer's 8 and three short of the sale's 10.
  const lines = [{ goodsId: chips.id, unitQuantity: held() - 7, direction: DIRECTION.out }]
  bookDocument(db, { kind: 'sale', storehouseId: main.id, lines }, { id: 1 })
  const leave = () => asOwner(`${row.path}/outStoreByOneTime.ac`, { [row.key]: orderSn })
  writeSetting(db, 'saleNegativeStore', 2)
  // The count is read again after the refusal: it is still 7, so nothing left halfway.
  expect([(await leave()).content, held()]).toEqual([`【${chips.name}】库存不足，不能出库`, 7])
  writeSetting(db, 'saleNegativeStore', 1)
  expect((await leave()).statusCode).toBe(1)
})

it('stores the rest of a batch when one document fails', async () => {
  const { db, asOwner } = shop()
  const { pendingSn } = waitingOrder(db, 'partlyIn')
  const number = () => readStock(db, [tissue.id], main.id)(tissue.id).number
  const before = number()
  // The unknown number goes first, so the second is stored only if the batch carries on after a
  // failure.
  const reply = await asOwner(`${IN.base}/batchApprovalConfirm.ac`, {
    lstWinSn: ['DRK0', pendingSn],
  })
  expect(reply.object).toEqual({ errorWinSn: { DRK0: '单据不存在或已被删除' } })
  // 10 of the 30 tissues came in the seed, which leaves 20 for this batch.
  expect(number()).toBe(before + 20)
})

it("tells a sale's prices by the company's choice, and a cost only to who may see it", async () => {
  const { db, read, asSalesperson } = shop()
  // Leaves the salesperson this right alone, so none that would show a cost.
  grantOnly(db, ACCOUNTS.salesperson.id, ['storeOutOrderApproval'])
  const priceOf = async (name: 'sale' | 'purchaseReturn') =>
    (await read(OUT, waitingOrder(db, name).pendingSn, asSalesperson)).orderGoods[0]?.truePrice
  // The return's price was made from the cost and stays hidden, while the sale's price is shown.
  expect([await priceOf('sale'), await priceOf('purchaseReturn')]).toEqual([chips.price, undefined])
  writeSetting(db, 'showStoreOutPrice', 2)
  expect(await priceOf('sale')).toBeUndefined()
})

it('gives a sale no waybill besides that of its store-out', async () => {
  const { db, asOwner, store } = shop()
  const { orderSn, pendingSn } = waitingOrder(db, 'sale')
  const waybill: Delivery = {
    deliveryType: 5,
    deliveryId: DELIVERY_COMPANIES.zto.id,
    toPoint: '科技园路1号',
    contact: '李梅',
    contactNumber: '13812345678',
    recipientProvincesId: 440000,
  }
  // The order has the delivery but no deliverySn, so storing it does not stop at the order's own
  // waybill and goes on to subscribe one for the store-out.
  saveDelivery(db, readDocument(db, orderSn), waybill)
  const done = await store(OUT, pendingSn, 0, 1, [], waybill)
  const ask = (action: string, sn?: string) =>
    asOwner(`/admin/inner/express/${action}ExpressOrder.ac`, { orderSn: sn })
  // The store-out already has a subscription, so the order is refused one.
  expect(await ask('subscribe', orderSn)).toMatchObject({
    statusCode: 0,
    content: '该单据的出库单已订阅电子面单',
  })
  // Giving up the store-out's waybill frees the order to subscribe its own.
  await ask('unsubscribe', done.object?.businessSn)
  expect((await ask('subscribe', orderSn)).statusCode).toBe(1)
})
