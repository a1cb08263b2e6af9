import { shallowReactive } from 'vue'
import { getGoodsListStoredCount } from '@/domain/lines/goodsDetails'
import type { LineSerialNo } from '@/domain/lines/rules/types'
import { RequestError, unlessFailed } from '@/foundation/core/http'
import { reportFailure, withSpinner } from '@/foundation/platform'
import { createGoodsSerialNos } from '../../lines/goodsSerialNos'
import {
  deleteGoods,
  deleteLines,
  getCategoryTotals,
  getUnitsOfGoods,
  saveLines,
  saveSerialNos,
} from '../linesApi'
import { dropScans, keepScans } from '../offline/scanBuffer'
import { createQueue } from '../queue'
import { totalsOf } from '../rules/counted'
import { createTally } from '../tally'
import type { CountedGoods, KeptGoods } from '../types'
import type { EditedCount } from './editedCount'

export const BELOW_SERIAL_NOS = '该商品勾选了序列号，盘点数量不能小于序列号数量'

function refuseFullDevice(): never {
  const message = '本机存储空间不足，这次盘点的数量没有记下。请清理空间后重试'
  throw new RequestError('refused', { message })
}

/** One of the user's own sub-orders, ready to be counted in. */
export async function openShare(count: EditedCount, subOrderId: number, isOffline: () => boolean) {
  const place = () => ({ header: count.header(), subOrderId })
  const scanPlace = () => ({
    orderNo: count.orderNo,
    subOrderId,
    storehouseId:
      count.isNew.value || count.hasChanged('storehouseId') ? count.storehouseId.value : undefined,
    isNew: count.isNew.value,
  })
  async function read() {
    const lines = count.readLines(0, '', subOrderId)
    const [first, categories] = await Promise.all([lines, getCategoryTotals(place())])
    return { ...first, categories }
  }
  const keep = (all: readonly KeptGoods[], takenFrom?: string) =>
    keepScans(scanPlace(), all, takenFrom).catch(refuseFullDevice)

  /** After a move to another warehouse, lines still know the stock of the old one. */
  async function withStockHere(all: readonly CountedGoods[]): Promise<readonly CountedGoods[]> {
    const stockOf = count.storehouseId.value
    const isFromElsewhere = (goods: CountedGoods) => goods.stockOf !== stockOf
    const moved = all.filter(isFromElsewhere).map(({ goodsSn }) => goodsSn)
    if (moved.length === 0) return all
    const stock = await unlessFailed(getGoodsListStoredCount(stockOf, moved))
    const here = all.map((goods) =>
      isFromElsewhere(goods)
        ? { ...goods, number: undefined, ...stock?.get(goods.goodsSn), stockOf }
        : goods,
    )
    if (stock) tally.learn(here, stockOf)
    return here
  }

  type Lines = Awaited<ReturnType<typeof count.readLines>>

  /** All rows, of which the first are there. */
  async function readRest(first: Pick<Lines, 'rows' | 'records'>, searchKey = '') {
    const rows = [...first.rows]
    for (let isMore = true; isMore && rows.length < first.records;) {
      const next = await count.readLines(rows.length, searchKey, subOrderId)
      isMore = next.rows.length > 0
      rows.push(...next.rows)
    }
    return rows
  }

  const tally = createTally(await read(), {
    async read(goodsSns) {
      const searchKey = goodsSns.length === 1 ? goodsSns[0] : ''
      return readRest(await count.readLines(0, searchKey, subOrderId), searchKey)
    },
    save: async (goods) => saveLines(place(), await withStockHere(goods)),
    deleteLines: (goods) => deleteLines(place(), goods),
    deleteGoods: (goods) => deleteGoods(place(), goods),
    keep,
    // What the device cannot drop is offered again, and can be declined.
    drop: (goodsSns) => dropScans(count.orderNo, goodsSns).catch(() => undefined),
    isOffline,
    reportFailure,
  })

  async function loadRest() {
    if (!tally.isComplete()) await tally.settled()
    for (let nextRowIndex = 0; !tally.isComplete();) {
      const from = nextRowIndex
      const { rows } = await tally.learnPage(() => count.readLines(from, '', subOrderId))
      if (rows.length === 0) return
      nextRowIndex += rows.length
    }
  }
  const inTurn = createQueue()
  /** Reads all its lines, for work that cannot ask about them one by one. Who comes second finds them. */
  const loadAll = () => inTurn(loadRest)

  const withAllUnits = new Set<string>()

  /** A row may bring only some of its units, such as those that are counted. */
  async function loadUnits(goodsSn: string) {
    const goods = tally.goodsOf(goodsSn)
    if (!goods || isOffline() || withAllUnits.has(goodsSn)) return
    tally.learn([{ ...goods, unitList: await withSpinner(getUnitsOfGoods(goodsSn)) }])
    withAllUnits.add(goodsSn)
  }

  /** Reads it again, unless it has changes here. */
  const renew = () =>
    tally.renew(async () => {
      const opened = await read()
      withAllUnits.clear()
      return opened
    })

  /**
   * Comes after a draft or before the commit, and before any further change. Answers whether she has
   * counted on another device too, so that the cloud holds other quantities; these are known from then on.
   */
  async function takeOtherCounts(): Promise<boolean> {
    const stored = await read()
    if (tally.agreesWith(stored)) return false
    tally.takeOver({ ...stored, rows: await readRest(stored) })
    return true
  }

  /** What she has chosen and the cloud has not taken: the network may have failed, or a number is refused. */
  const unsentSerialNos = shallowReactive(new Map<string, LineSerialNo[]>())
  const serialNosOf = (goodsSn: string) =>
    unsentSerialNos.get(goodsSn) ?? count.serialNosOf(goodsSn)

  async function sendSerialNos(goodsSns = [...unsentSerialNos.keys()]) {
    for (const goodsSn of goodsSns) {
      const chosen = unsentSerialNos.get(goodsSn)
      if (!chosen) continue
      await saveSerialNos(place(), goodsSn, chosen)
      unsentSerialNos.delete(goodsSn)
    }
  }

  /**
   * The cloud tells a count's serial numbers, not whose they are. Those beyond what this sub-order
   * has counted are a colleague's, and must not keep her from counting.
   */
  function isBelowSerialNos(goods: CountedGoods) {
    const { number } = totalsOf(goods)
    const chosen = serialNosOf(goods.goodsSn).length
    return chosen > 0 && number < Math.min(chosen, totalsOf(tally.goodsOf(goods.goodsSn)).number)
  }

  const serialLists = createGoodsSerialNos()
  return {
    subOrderId,
    tally,
    serialLists,
    unsentSerialNos,
    serialNosOf,
    sendSerialNos,
    place,
    keep,
    loadAll,
    loadUnits,
    renew,
    takeOtherCounts,
    isBelowSerialNos,
    isOffline,
  }
}

export type Share = Awaited<ReturnType<typeof openShare>>
