import { shallowReactive, shallowRef } from 'vue'
import type { LineBatch } from '@/domain/goods/types/batches'
import { isEqual } from '@/foundation/core/collections/records'
import { isRefused } from '@/foundation/core/http'
import { add } from '@/foundation/core/numbers/exact'
import { createQueue } from './queue'
import {
  inBatch,
  inOwnBatch,
  isCounted,
  totalsOf,
  uncounted,
  unitsIn,
  withOthers,
  withUnits,
} from './rules/counted'
import type { CountedGoods, CountTotals, KeptGoods } from './types'

/** The cloud's side of one sub-order, and the device's. */
export interface TallyPorts {
  /** Those of the goods that the cloud lists as counted by now. Others may come along. */
  read(goodsSns: readonly string[]): Promise<readonly CountedGoods[]>
  save(goods: readonly CountedGoods[]): Promise<void>
  deleteLines(goods: CountedGoods): Promise<void>
  deleteGoods(goods: CountedGoods): Promise<void>
  /** Changes wait on the device until they are sent on purpose. */
  isOffline(): boolean
  keep(all: readonly KeptGoods[]): Promise<void>
  drop(goodsSns: readonly string[]): Promise<void>
  /** Hears of a save that nobody waits for. */
  reportFailure(error: unknown): void
}

/** What the sub-order holds: the first of its rows, with their number and the totals of all. */
export interface Opened {
  rows: readonly CountedGoods[]
  records: number
  totals: CountTotals
  categories: ReadonlyMap<number, number>
}

type Held = Required<KeptGoods>['held']

/** Where a goods item stands. */
interface Standing extends Required<KeptGoods> {
  /** The cloud lacks what was counted last. */
  isUnsent?: boolean
  /** It was sent since, in vain. */
  hasFailed?: boolean
}

/** The cloud has lines of it, or may have: an answer can be lost. */
const isOnCloud = ({ goods, held }: Standing) =>
  !!goods.otherBatches?.length || held.some((unitList) => isCounted({ ...goods, unitList }))

const isSameBatch = (one?: LineBatch, other?: LineBatch) =>
  one?.batchSn === other?.batchSn && one?.batchId === other?.batchId

const NOTHING: CountTotals = totalsOf(undefined)

const moved = (total: number | undefined, from: number, to: number) => add(total, -from, to)

/** Of goods that are known already, only further units are news, and the stock in that warehouse. */
function withNews(known: CountedGoods, row: CountedGoods, storehouseId?: number): CountedGoods {
  const goods = withUnits(known, row.unitList)
  const { number, availableNumber, stockOf } = row
  return stockOf === storehouseId ? { ...goods, number, availableNumber, stockOf } : goods
}

/**
 * One sub-order while its owner counts in it. The cloud holds its lines; this knows the goods that
 * were seen so far. Only she changes it, so what is known here is never older than a reply, and the
 * totals are those that the cloud last told plus her changes. What she has counted on another device
 * comes with `renew` before she begins, of each goods item before it is saved or removed, and with
 * `takeOver` after a draft.
 */
export function createTally(opened: Opened, ports: TallyPorts) {
  const known = shallowReactive(new Map<string, Standing>())
  /** The known goods that are counted, the latest first. */
  const order = shallowRef<readonly string[]>([])
  const totals = shallowRef({ ...opened.totals, goodsCount: opened.records })
  const categories = shallowReactive(new Map<number, number>())
  /** Something has changed since the last draft. */
  const isChanged = shallowRef(false)
  /** Whose records the device has, also of goods that are not known here: see `carryOn`. */
  const onDevice = new Set<string>()
  /** Another device has lowered a figure or moved it to another batch, so she must look at it. */
  let isTakenFrom = false

  const inTurn = createQueue()
  const onTheWire = createQueue()
  const arrived = () => onTheWire(() => undefined)

  const goodsOf = (goodsSn: string) => known.get(goodsSn)?.goods
  const unsent = () => [...known.values()].filter((its) => its.isUnsent)

  /** Every counted goods item is known, so one that is not known is not counted. */
  const isComplete = () => order.value.length >= totals.value.goodsCount

  function addToTotals(from: CountTotals, to: CountTotals, gained: number) {
    totals.value = {
      unitNumber: moved(totals.value.unitNumber, from.unitNumber, to.unitNumber),
      number: moved(totals.value.number, from.number, to.number),
      goodsCount: totals.value.goodsCount + gained,
    }
  }

  function learn(rows: readonly CountedGoods[], storehouseId?: number) {
    const wasComplete = isComplete()
    const counted: string[] = []
    for (const goods of rows) {
      const its = known.get(goods.goodsSn)
      if (its) its.goods = withNews(its.goods, goods, storehouseId)
      else known.set(goods.goodsSn, shallowReactive({ goods, held: [goods.unitList] }))
      if (its || !isCounted(goods)) continue
      counted.push(goods.goodsSn)
      // Further than all are those that another device has counted first.
      if (wasComplete) addToTotals(NOTHING, totalsOf(goods), 1)
    }
    if (counted.length > 0) order.value = [...order.value, ...counted]
  }

  /** A page of all that the sub-order holds tells its totals too, unless they have changed meanwhile. */
  const learnPage = <Page extends Omit<Opened, 'categories'>>(read: () => Promise<Page>) =>
    onTheWire(async () => {
      const before = totals.value
      const page = await read()
      const told = { ...page.totals, goodsCount: page.records }
      if (!isEqual(told, before) && totals.value === before && unsent().length === 0) {
        totals.value = told
      }
      learn(page.rows)
      return page
    })

  function moveCategory({ categoryId = 0 }: CountedGoods, from: number, to: number) {
    const total = moved(categories.get(categoryId), from, to)
    const isCountedThere = ({ goods }: Standing) =>
      (goods.categoryId ?? 0) === categoryId && isCounted(goods)
    if (total !== 0 || [...known.values()].some(isCountedThere)) categories.set(categoryId, total)
    else categories.delete(categoryId)
  }

  function show(its: Standing, goods: CountedGoods, toTop = false) {
    const { goodsSn } = goods
    const [from, to] = [totalsOf(its.goods), totalsOf(goods)]
    const gained = Number(isCounted(goods)) - Number(isCounted(its.goods))
    its.goods = goods
    addToTotals(from, to, gained)
    moveCategory(goods, from.unitNumber, to.unitNumber)
    if (gained !== 0 || (toTop && order.value[0] !== goodsSn)) {
      const others = order.value.filter((other) => other !== goodsSn)
      order.value = gained < 0 ? others : [goodsSn, ...others]
    }
    isChanged.value = true
  }

  const isOnDevice = ({ goods }: Standing) => onDevice.has(goods.goodsSn)
  const keep = async (all: readonly Standing[]) =>
    all.length > 0 && ports.keep(all.map(({ goods, held }) => ({ goods, held })))

  /** Until the answer comes, and if it never does, the cloud may hold the old or the new. */
  async function save(all: readonly Standing[]) {
    for (const its of all) its.held = [...its.held, its.goods.unitList]
    try {
      await ports.save(all.map(({ goods }) => goods))
    } catch (error) {
      if (isRefused(error)) for (const its of all) its.held = its.held.slice(0, -1)
      throw error
    }
    for (const its of all) its.held = its.held.slice(-1)
    // Later, the device's records must add only what the cloud lacks.
    inTurn(() => keep(all.filter(isOnDevice))).catch(() => undefined)
  }

  /** A save sets whole quantities, so what she has counted on another device meanwhile must be in them. */
  async function joinOthers(all: readonly Standing[]) {
    const wanted = new Set(all)
    const changed: Standing[] = []
    for (const now of await ports.read(all.map(({ goods }) => goods.goodsSn))) {
      const its = known.get(now.goodsSn)
      if (!its || !wanted.has(its)) continue
      const { goods: own } = its
      const { goods, there } = withOthers(its, now)
      its.held = [there]
      if (goods === own) continue
      const isMoved = own.batch && !isSameBatch(own.batch, goods.batch)
      if (isMoved || totalsOf(goods).number < totalsOf(own).number) isTakenFrom = true
      show(its, goods)
      changed.push(its)
    }
    await keep(changed.filter(isOnDevice))
  }

  const joinHeld = (its: Standing) =>
    onTheWire(() => (isOnCloud(its) ? joinOthers([its]) : undefined))

  /** Sends the goods as they are when their turn comes. What changes meanwhile stays unsent. */
  const send = (wanted?: Standing) =>
    onTheWire(async () => {
      const waiting = wanted ? [wanted].filter((its) => its.isUnsent) : unsent()
      if (waiting.length === 0) return
      try {
        await joinOthers(waiting)
        await save(waiting)
      } catch (error) {
        for (const its of waiting) its.hasFailed = true
        throw error
      }
      for (const its of waiting) {
        its.isUnsent = its.goods.unitList !== its.held[0]
        its.hasFailed = false
      }
    })

  /** Offline, a change is done once it is on the device, and what is there is kept up to date. */
  async function keepOffline(its: Standing) {
    if (!ports.isOffline() && !isOnDevice(its)) return
    await keep([its])
    onDevice.add(its.goods.goodsSn)
  }

  /**
   * A change shows before it is on the device, as a phone's storage can take longer than a frame; what
   * the device has refused shows no more.
   */
  async function take(its: Standing, goods: CountedGoods, toTop?: boolean) {
    const [before, wasChanged] = [its.goods, isChanged.value]
    show(its, goods, toTop)
    try {
      await keepOffline(its)
    } catch (error) {
      show(its, before)
      isChanged.value = wasChanged
      throw error
    }
    its.isUnsent = true
  }

  /** Works on goods that are known, after what was asked for earlier. */
  const inTurnOn = (goodsSn: string, task: (its: Standing) => Promise<void>) =>
    inTurn(async () => {
      const its = known.get(goodsSn)
      if (its) await task(its)
    })

  const change = (goodsSn: string, edit: (goods: CountedGoods) => CountedGoods, toTop?: boolean) =>
    inTurnOn(goodsSn, async (its) => {
      await take(its, edit(its.goods), toTop)
      if (!ports.isOffline()) send(its).catch(ports.reportFailure)
    })

  /**
   * After a failure the cloud may or may not have the lines, so they count as unsent. The device knows
   * beforehand what that does to `held`, as the app may be killed before the answer comes.
   */
  async function takeOffCloud(its: Standing, request: TallyPorts['deleteGoods'], unanswered: Held) {
    if (!isOnCloud(its)) return
    const before = its.held
    its.held = unanswered
    try {
      await keepOffline(its)
      await onTheWire(() => request(its.goods))
    } catch (error) {
      if (isRefused(error)) its.held = before
      else its.isUnsent = its.hasFailed = true
      throw error
    }
    its.held = [[]]
    isChanged.value = true
  }

  const remove = (goodsSn: string) =>
    inTurnOn(goodsSn, async (its) => {
      await joinHeld(its)
      if (!isCounted(its.goods)) return
      // What she removes is not to come back: only what she counts after it is news.
      await takeOffCloud(its, ports.deleteGoods, [its.goods.unitList, ...its.held])
      show(its, uncounted(its.goods))
      its.isUnsent = its.hasFailed = false
      if (onDevice.delete(goodsSn)) await ports.drop([goodsSn])
    })

  /** Lines are saved by batch: those of the old one must go, or the goods would count twice. */
  const setBatch = (goodsSn: string, batch: LineBatch | undefined) =>
    inTurnOn(goodsSn, async (its) => {
      await joinHeld(its)
      const { goods } = its
      if (isSameBatch(goods.batch, batch)) return
      if (!isCounted(goods)) return void (its.goods = { ...goods, batch })
      const wasOnCloud = isOnCloud(its)
      await takeOffCloud(its, ports.deleteLines, [...its.held, []])
      its.held = [unitsIn(goods, batch)]
      its.isUnsent = true
      await take(its, inBatch(goods, batch))
      if (ports.isOffline() && !wasOnCloud) return
      try {
        await send(its)
      } catch (error) {
        if (isRefused(error)) {
          its.held = [[]]
          await take(its, goods)
        }
        throw error
      }
    })

  /** Takes back scans that the device has kept, as `rejoined` with what is known here. */
  async function restore(scans: readonly Required<KeptGoods>[]) {
    learn(scans.map(({ goods }) => uncounted(goods)))
    for (const { goods, held } of scans) {
      const its = known.get(goods.goodsSn)
      if (!its) continue
      // Hers are moved to her batch below, where the cloud has them in another.
      const { batch } = isCounted(its.goods) ? inOwnBatch(its.goods, goods.batch) : goods
      show(its, { ...goods, batch })
      its.held = held
      its.isUnsent = true
      onDevice.add(goods.goodsSn)
    }
    for (const { goods } of scans) if (goods.batch) await setBatch(goods.goodsSn, goods.batch)
  }

  /**
   * Runs the request that makes the changes part of the count, or gives them up. A scan that comes
   * meanwhile waits, so it is neither taken for saved nor dropped from the device.
   */
  const conclude = (request?: () => Promise<void>, { sends = true } = {}) =>
    inTurn(async () => {
      await (sends && request ? send() : onTheWire(() => undefined))
      await request?.()
      isChanged.value = false
      const goodsSns = [...onDevice]
      onDevice.clear()
      if (goodsSns.length > 0) await ports.drop(goodsSns)
    })

  function begin({ rows, records, ...sums }: Opened) {
    known.clear()
    categories.clear()
    isTakenFrom = false
    order.value = []
    totals.value = { ...sums.totals, goodsCount: records }
    for (const [categoryId, total] of sums.categories) categories.set(categoryId, total)
    learn(rows)
  }

  /** A sum of 0 may be one that was not told. */
  function agreesWith({ rows, records, totals: { unitNumber } }: Opened) {
    const isSame = (row: CountedGoods) => {
      const present = goodsOf(row.goodsSn)
      const [here, there] = [totalsOf(present), totalsOf(row)]
      return !present || (here.unitNumber === there.unitNumber && here.number === there.number)
    }
    const { goodsCount, unitNumber: own } = totals.value
    const isSameSum = records === goodsCount && [0, own].includes(unitNumber)
    return !isTakenFrom && isSameSum && rows.every(isSame)
  }

  /** Goods that were seen stay known, as a scan of them may be waiting. */
  function takeOver(stored: Opened) {
    const seen = [...known.values()]
    begin(stored)
    learn(seen.map(({ goods }) => uncounted(goods)))
  }

  const renew = (read: () => Promise<Opened>) =>
    inTurn(async () => {
      if (!isChanged.value) begin(await read())
    })

  begin(opened)
  return {
    order,
    totals,
    isChanged,
    categories: categories as ReadonlyMap<number, number>,
    isAllSent: () => unsent().length === 0,
    hasFailed: (goodsSn: string) => !!known.get(goodsSn)?.hasFailed,
    onDevice: onDevice as ReadonlySet<string>,
    /** Takes over from an earlier tally of the same sub-order, whose changes are sent but unsaved. */
    carryOn(kept: Iterable<string>) {
      for (const goodsSn of kept) onDevice.add(goodsSn)
      isChanged.value = true
    },
    goodsOf,
    isComplete,
    renew,
    /** Whether the cloud, which gives some of its rows, holds just what is counted here. */
    agreesWith,
    /** With all rows that the cloud holds. Only within `conclude` or `onceSent`, when no change is under way. */
    takeOver,
    learn,
    learnPage,
    change,
    remove,
    setBatch,
    restore,
    conclude,
    /** Ends when every change shows, whether it is sent or not. */
    idle: () => inTurn(() => undefined),
    /** Ends when what was changed until now is sent. Further changes do not wait. */
    arrived,
    /** Ends when nothing is under way any more. */
    settled: () => inTurn(arrived),
    /** Sends all that the cloud lacks, after what is under way. */
    flush: () => inTurn(() => send()),
    /** Further changes wait until the task has ended. */
    onceSent: <Result>(task: () => Promise<Result>) => inTurn(() => send().then(task)),
  }
}
