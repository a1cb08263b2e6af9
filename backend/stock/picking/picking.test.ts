/*
 * Runs the picking endpoints against a sample shop. The tests that call task() start from two
 * fresh sales, build a task on both, and then pick, store out or revoke before checking what is
 * left. The 'web' shop works without store-out and 'warehouse' with it, which decides both the
 * save endpoint and the remainder that counts. Quantities in requests are in the line's unit,
 * while stock is in main units.
 */
import { expect, test } from 'vitest'
import type { OrderGoods, TaskLine, WirePickOrder } from '@/features/stock/picking/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { readDocument, revokeDocument } from '../../books/documents'
import { CLIENTS } from '../../books/seed/fixed'
import { readStock, storeOut } from '../../books/stock'
import { bookSale, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS } from '../../session/accounts'
import { testShop } from '../../testShop'

const { chips, water } = GOODS
const { owner } = ACCOUNTS

/** Two sales: 2 boxes of water for the member, and 5 chips for nobody in particular. */
function shop(name: 'web' | 'warehouse') {
  const { db, asOwner, asSalesperson } = testShop(name)
  // Only the warehouse's sales are deferred, so only they wait to be stored out. The shared remark
  // lets the list queries find just these two.
  const common = { isDeferred: name === 'web' ? 0 : 1, remark: '装车' } as const
  const book = (order: Parameters<typeof bookSale>[1]) =>
    readDocument(db, bookSale(db, { ...common, ...order }, owner))
  const boxes = book({
    clientId: CLIENTS.member.id,
    lines: [seedLine({ ...water, ...water.box }, 2)],
  })
  const bags = book({ lines: [seedLine(chips, 5)] })
  const ask = <Reply>(action: string, sent: object, as = asOwner) =>
    as<Envelope<Reply>>(`/admin/inner/picking/${action}.ac`, sent)
  // The same lines serve building and saving, which read pendingQuantity and quantity
  // respectively. A quantity of 0 leaves the line out, so lines(0, 3) sends only chips.
  const lines = (ofBoxes: number, ofBags: number) =>
    [
      { order: boxes, goodsSn: water.goodsSn, quantity: ofBoxes },
      { order: bags, goodsSn: chips.goodsSn, quantity: ofBags },
    ]
      .filter(({ quantity }) => quantity !== 0)
      .map(({ order, goodsSn, quantity }) => ({
        orderSn: order.ordersSn,
        relatedDtId: order.lines[0]?.id,
        goodsSn,
        quantity,
        pendingQuantity: quantity,
      }))

  async function task() {
    type Built = { pickingTask: { id: number } }
    const built = await ask<Built>('buildPickingTask', { pickingTaskDts: lines(2, 5) })
    const key = { pickingTaskId: built.object.pickingTask.id }
    const read = async () => (await ask<TaskLine[]>('queryDtListByPickingTaskId', key)).object
    return {
      key,
      read,
      // One pair for each task line, what is pending and then what this task has picked, with
      // water before chips as they were sent.
      progress: async () =>
        (await read()).map((line) => [line.pendingQuantity, line.pickedQuantity]),
      save: (action: string, ofBoxes: number, ofBags: number) =>
        ask(action, { pickingOrder: key, pickingOrderDts: lines(ofBoxes, ofBags) }),
    }
  }
  const stock = () => [water, chips].map(({ id }) => readStock(db, [id])(id).number)
  return { db, boxes, bags, ask, asOwner, asSalesperson, lines, task, stock }
}

test('two tasks on one sale pick no more than it holds, and each save is a row of its own', async () => {
  const { ask, task, stock, lines, asSalesperson } = shop('web')
  const before = stock()
  // Both tasks are built before anything is picked, so each may ask for the full 2 boxes and 5
  // bags.
  const [mine, other] = [await task(), await task()]
  await mine.save('savePickingOrder', 2, 3)
  // The other task has picked nothing, yet its pending figures shrink to what the sales still
  // hold: 2 - 2 = 0 boxes and 5 - 3 = 2 bags.
  expect(await other.progress()).toEqual([
    [0, 0],
    [2, 0],
  ])
  // 3 bags are within this task's own 5 but above the 2 that the sale has left.
  expect((await other.save('savePickingOrder', 0, 3)).content).toContain('不能大于待拣数量')
  expect((await ask('buildPickingTask', { pickingTaskDts: lines(0, 3) })).content).toContain(
    '已变化',
  )
  await other.save('savePickingOrder', 0, 1)
  // For the bags, this task has 5 - 3 = 2 left of its own but the sale only 5 - 3 - 1 = 1, and the
  // smaller one shows.
  expect(await mine.progress()).toEqual([
    [0, 2],
    [1, 3],
  ])
  // Without store-out a pick records progress and moves no stock.
  expect(stock()).toEqual(before)
  expect((await ask('queryDtListByPickingTaskId', mine.key, asSalesperson)).statusCode).toBe(0)

  const listed = async (pickingStatus?: number) => {
    const query = { remarkKey: '装车', pickingStatus }
    return (await ask<RowsPage<WirePickOrder>>('queryWholesaleOrdersPickingList', query)).object
      .rows
  }
  // The water sale is fully picked and drops out, which leaves the bags with 1 to pick.
  expect(await listed()).toMatchObject([{ pendingQuantityTotal: 1 }])
  // Status 0 asks for sales without any pick, and both have some.
  expect(await listed(0)).toEqual([])
  const picked = await Promise.all(
    (await listed(2)).map((row) => ask<OrderGoods[]>('queryOrderGoodsList', row)),
  )
  // The latest save comes first with its 1 bag. The earlier save covered two sales, so it gives
  // two rows, the later sale first: 3 bags, then 2 boxes.
  expect(picked.map(({ object }) => object[0]?.skuList[0]?.pickedUnitQuantity)).toEqual([1, 3, 2])
})

test('an order that has left meanwhile fails alone, and the other leaves in main units', async () => {
  const { db, bags, task, stock } = shop('warehouse')
  const [hadWater = 0, hadChips = 0] = stock()
  const { save, progress } = await task()
  // The bags leave by another way after the task was built, so nothing of them waits when the
  // picks are saved.
  storeOut(db, bags, owner)
  expect((await save('savePickingOrderAndOut', 1, 5)).object).toEqual({
    storeWoutOrdersResult: {
      errorWoutSn: [{ orderSn: bags.ordersSn, tipsMessage: '该单据没有待出库的商品' }],
    },
  })
  // One box is 24 in the main unit. The 5 bags are gone once, through the direct store-out, and
  // not a second time.
  expect(stock()).toEqual([hadWater - 24, hadChips - 5])
  // The picks of the order that failed stay recorded, hence 5 picked for the bags.
  expect(await progress()).toEqual([
    [1, 1],
    [0, 5],
  ])
})

test('a revoked sale has nothing left to pick, and the refusal says why', async () => {
  const { db, bags, task } = shop('web')
  const { save, progress } = await task()
  revokeDocument(db, bags, owner)
  const { statusCode, content } = await save('savePickingOrder', 2, 5)
  expect([statusCode, content]).toEqual([0, `${bags.ordersSn}已撤销`])
  // The water line came first and was valid, but the refusal undoes the whole save, so its 2 boxes
  // are still pending. The revoked sale shows 0 pending.
  expect(await progress()).toEqual([
    [2, 0],
    [0, 0],
  ])
})

test('a sale that was revoked while it was picked does not leave, and is named as such', async () => {
  const { db, bags, task } = shop('warehouse')
  const { save } = await task()
  revokeDocument(db, bags, owner)
  // With store-out a revoked order does not fail the save as a whole: it comes back in the result
  // under its own number.
  const { storeWoutOrdersResult } = (await save('savePickingOrderAndOut', 1, 5)).object as {
    storeWoutOrdersResult: unknown
  }
  const errorWoutSn = [{ orderSn: bags.ordersSn, tipsMessage: '单据已撤销' }]
  expect(storeWoutOrdersResult).toEqual({ errorWoutSn })
})

test('a search matches any of the goods texts, within all conditions on the order', async () => {
  const { ask, task, asOwner } = shop('warehouse')
  const { key, read } = await task()
  const [boxes, bags] = (await read()).map(({ id }) => id)
  // The first case matches through barCode although goodsName does not fit. In the second the name
  // fits the water, but clientId 0 means a sale without a client, so nothing is left. Status 0 is
  // an order of which nothing has left yet, and status 1 one that has left in part.
  const cases: [object, unknown[]][] = [
    [{ goodsName: chips.barCode, barCode: chips.barCode }, [bags]],
    [{ goodsName: '矿泉水', clientId: 0 }, []],
    [{ clientId: 0, status: '0' }, [bags]],
    [{ clientId: CLIENTS.member.id, depotId: 1, printStatus: 0 }, [boxes]],
    [{ status: '1' }, []],
    [{ businessTimeEnd: '2020-01-01 00:00:00' }, []],
  ]
  for (const [search, ids] of cases) {
    const found = await ask('queryDtIdListByPickingTaskIdForWout', { ...key, ...search })
    expect(found.object, JSON.stringify(search)).toEqual(ids)
  }

  const { rows } = await asOwner<RowsPage<WirePickOrder>>(
    '/admin/inner/storehouse/wout/storeWoutOrdersListJSON.ac',
    { remarkKey: '装车', sidx: 'pendingQuantityTotal', sord: 'asc' },
  )
  // The totals are in the lines' units, so 2 boxes sort before 5 bags although they hold 48
  // pieces.
  expect(rows.map((row) => row.pendingQuantityTotal)).toEqual([2, 5])
})

test('the sample shop has an order to pick with two batches of one SKU', async () => {
  const { ask } = shop('web')
  const listed = await ask<RowsPage<WirePickOrder>>('queryWholesaleOrdersPickingList', {
    remarkKey: '两个批次',
  })
  const [item] = (await ask<OrderGoods[]>('queryOrderGoodsList', { ...listed.object.rows[0] }))
    .object
  // Both batches sit in the skuList of one item, because lines are grouped by spuId.
  expect(new Set(item?.skuList.map(({ batchId }) => batchId)).size).toBe(2)
})
