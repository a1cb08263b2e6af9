import { shallowReactive, shallowRef } from 'vue'
import type { LineBatch } from '@/domain/goods/types/batches'
import { isRefused } from '@/foundation/core/http'
import { add } from '@/foundation/core/numbers/exact'
import {
  inBatch,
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

function createQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return <Result>(task: () => Promise<Result> | Result): Promise<Result> => {
    const result = last.then(task)
    last = result.catch(() => undefined)
    return result
  }
}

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
  const known = shallowReactive(new Map<string, CountedGoods>())
  /** The known goods that are counted, the latest first. */
  const order = shallowRef<readonly string[]>([])
  const totals = shallowRef({ ...opened.totals, goodsCount: opened.records })
  const categories = shallowReactive(new Map<number, number>())
  /** Something has changed since the last draft. */
  const isChanged = shallowRef(false)

  const unsent = shallowReactive(new Set<string>())
  const failed = shallowReactive(new Set<string>())
  /** The cloud has lines of these goods, or may have: an answer can be lost. */
  const onCloud = new Set<string>()
  const onDevice = new Set<string>()
  const held = new Map<string, NonNullable<KeptGoods['held']>>()
  /** Another device has lowered a figure or moved it to another batch, so she must look at it. */
  let isTakenFrom = false

  const inTurn = createQueue()
  const onTheWire = createQueue()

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
    for (const row of rows) {
      const { goodsSn } = row
      const present = known.get(goodsSn)
      known.set(goodsSn, present ? withNews(present, row, storehouseId) : row)
      if (present) continue
      held.set(goodsSn, [row.unitList])
      if (isCounted(row)) counted.push(goodsSn)
    }
    for (const goodsSn of counted) {
      onCloud.add(goodsSn)
      // Further than all are those that another device has counted first.
      if (wasComplete) addToTotals(NOTHING, totalsOf(known.get(goodsSn)), 1)
    }
    if (counted.length > 0) order.value = [...order.value, ...counted]
  }

  /** A page of all that the sub-order holds tells its totals too, unless they have changed meanwhile. */
  const learnPage = <Page extends Omit<Opened, 'categories'>>(read: () => Promise<Page>) =>
    onTheWire(async () => {
      const before = totals.value
      const page = await read()
      if (unsent.size === 0 && totals.value === before) {
        totals.value = { ...page.totals, goodsCount: page.records }
      }
      learn(page.rows)
      return page
    })

  function moveCategory({ categoryId = 0 }: CountedGoods, from: number, to: number) {
    const total = moved(categories.get(categoryId), from, to)
    const isCountedThere = (goods: CountedGoods) =>
      (goods.categoryId ?? 0) === categoryId && isCounted(goods)
    if (total !== 0 || [...known.values()].some(isCountedThere)) categories.set(categoryId, total)
    else categories.delete(categoryId)
  }

  function show(goods: CountedGoods, toTop = false) {
    const { goodsSn } = goods
    const before = known.get(goodsSn)
    const [from, to] = [totalsOf(before), totalsOf(goods)]
    const gained = Number(isCounted(goods)) - Number(isCounted(before))
    known.set(goodsSn, goods)
    addToTotals(from, to, gained)
    moveCategory(goods, from.unitNumber, to.unitNumber)
    if (gained !== 0 || (toTop && order.value[0] !== goodsSn)) {
      const others = order.value.filter((other) => other !== goodsSn)
      order.value = gained < 0 ? others : [goodsSn, ...others]
    }
    isChanged.value = true
  }

  const heldOf = (goodsSn: string) => held.get(goodsSn) ?? [[]]
  const asKept = (goods: CountedGoods): KeptGoods => ({ goods, held: heldOf(goods.goodsSn) })

  /** Later, the device's records must add only what the cloud lacks. */
  const keepAgain = (goodsSns: readonly string[]) =>
    inTurn(async () => {
      const all = goodsSns.flatMap((sn) => (onDevice.has(sn) && known.get(sn)) || [])
      if (all.length > 0) await ports.keep(all.map(asKept))
    })

  /** Until the answer comes, and if it never does, the cloud may hold the old or the new. */
  async function changeHeld(
    changed: readonly Pick<CountedGoods, 'goodsSn' | 'unitList'>[],
    request: () => Promise<void>,
  ) {
    for (const { goodsSn, unitList } of changed) held.set(goodsSn, [...heldOf(goodsSn), unitList])
    try {
      await request()
    } catch (error) {
      if (isRefused(error)) {
        for (const { goodsSn } of changed) held.set(goodsSn, heldOf(goodsSn).slice(0, -1))
      }
      throw error
    }
    for (const { goodsSn, unitList } of changed) held.set(goodsSn, [unitList])
    keepAgain(changed.map(({ goodsSn }) => goodsSn)).catch(() => undefined)
  }

  /** A save sets whole quantities, so what she has counted on another device meanwhile must be in them. */
  async function joinOthers(goodsSns: readonly string[]) {
    const wanted = new Set(goodsSns)
    const changed: CountedGoods[] = []
    for (const now of await ports.read(goodsSns)) {
      const own = wanted.has(now.goodsSn) ? known.get(now.goodsSn) : undefined
      if (!own) continue
      const { goods, there } = withOthers(asKept(own), now)
      held.set(goods.goodsSn, [there])
      if (goods === own) continue
      const isMoved = own.batch && !isSameBatch(own.batch, goods.batch)
      if (isMoved || totalsOf(goods).number < totalsOf(own).number) isTakenFrom = true
      show(goods)
      changed.push(goods)
    }
    const kept = changed.filter(({ goodsSn }) => onDevice.has(goodsSn))
    if (kept.length > 0) await ports.keep(kept.map(asKept))
  }

  const joinHeld = (goodsSn: string) =>
    onTheWire(() => (onCloud.has(goodsSn) ? joinOthers([goodsSn]) : undefined))

  /** Sends the goods as they are when their turn comes. What changes meanwhile stays unsent. */
  const send = (wanted?: readonly string[]) =>
    onTheWire(async () => {
      const goodsSns = (wanted ?? [...unsent]).filter((goodsSn) => unsent.has(goodsSn))
      if (goodsSns.length === 0) return
      let sent: CountedGoods[] = []
      try {
        await joinOthers(goodsSns)
        sent = goodsSns.flatMap((goodsSn) => known.get(goodsSn) ?? [])
        for (const goodsSn of goodsSns) onCloud.add(goodsSn)
        await changeHeld(sent, () => ports.save(sent))
      } catch (error) {
        for (const goodsSn of goodsSns) failed.add(goodsSn)
        throw error
      }
      for (const { goodsSn, unitList, batch } of sent) {
        const present = known.get(goodsSn)
        if (present?.unitList === unitList && present.batch === batch) unsent.delete(goodsSn)
        failed.delete(goodsSn)
      }
    })

  /**
   * Offline, a change is done once it is on the device, and what is there is kept up to date. It
   * shows meanwhile, as a phone's storage can take longer than a frame; what the device has refused
   * shows no more.
   */
  async function take(goods: CountedGoods, toTop?: boolean) {
    const { goodsSn } = goods
    const isKept = ports.isOffline() || onDevice.has(goodsSn)
    const kept = isKept ? ports.keep([asKept(goods)]) : undefined
    const [before, wasChanged] = [known.get(goodsSn), isChanged.value]
    show(goods, toTop)
    try {
      await kept
    } catch (error) {
      if (before) show(before)
      isChanged.value = wasChanged
      throw error
    }
    if (isKept) onDevice.add(goodsSn)
    unsent.add(goodsSn)
  }

  const change = (goodsSn: string, edit: (goods: CountedGoods) => CountedGoods, toTop?: boolean) =>
    inTurn(async () => {
      const goods = known.get(goodsSn)
      if (!goods) return
      await take(edit(goods), toTop)
      if (!ports.isOffline()) send([goodsSn]).catch(ports.reportFailure)
    })

  /** After a failure the cloud may or may not have the lines, so they count as unsent. */
  async function takeOffCloud(goods: CountedGoods, request: TallyPorts['deleteGoods']) {
    if (!onCloud.has(goods.goodsSn)) return
    try {
      const { goodsSn } = goods
      await onTheWire(() => changeHeld([{ goodsSn, unitList: [] }], () => request(goods)))
    } catch (error) {
      if (!isRefused(error)) unsent.add(goods.goodsSn)
      throw error
    }
    isChanged.value = true
  }

  const remove = (goodsSn: string) =>
    inTurn(async () => {
      await joinHeld(goodsSn)
      const goods = known.get(goodsSn)
      if (!goods || !isCounted(goods)) return
      await takeOffCloud(goods, ports.deleteGoods)
      show(uncounted(goods))
      for (const marks of [unsent, failed, onCloud]) marks.delete(goodsSn)
      if (onDevice.delete(goodsSn)) await ports.drop([goodsSn])
    })

  /** Lines are saved by batch: those of the old one must go, or the goods would count twice. */
  const setBatch = (goodsSn: string, batch: LineBatch | undefined) =>
    inTurn(async () => {
      await joinHeld(goodsSn)
      const goods = known.get(goodsSn)
      if (!goods || isSameBatch(goods.batch, batch)) return
      if (!isCounted(goods)) return void known.set(goodsSn, { ...goods, batch })
      const wasOnCloud = onCloud.has(goodsSn)
      await takeOffCloud(goods, ports.deleteLines)
      held.set(goodsSn, [unitsIn(goods, batch)])
      unsent.add(goodsSn)
      await take(inBatch(goods, batch))
      if (ports.isOffline() && !wasOnCloud) return
      try {
        await send([goodsSn])
      } catch (error) {
        if (isRefused(error)) {
          held.set(goodsSn, [[]])
          await take(goods)
        }
        throw error
      }
    })

  /** Takes back scans that the device has kept. All counted goods must be known by then. */
  async function restore(scans: readonly CountedGoods[]) {
    for (const goods of scans) {
      const present = known.get(goods.goodsSn)
      // What the device has kept is already all of its batch.
      const otherBatches = present?.otherBatches?.filter(
        (other) => other.batch?.batchSn !== goods.batch?.batchSn,
      )
      show(isCounted(present) ? { ...goods, batch: present?.batch, otherBatches } : goods)
      unsent.add(goods.goodsSn)
      onDevice.add(goods.goodsSn)
    }
    for (const { goodsSn, batch } of scans) if (batch) await setBatch(goodsSn, batch)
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
    for (const former of [known, held, onCloud, categories]) former.clear()
    isTakenFrom = false
    order.value = []
    totals.value = { ...sums.totals, goodsCount: records }
    for (const [categoryId, total] of sums.categories) categories.set(categoryId, total)
    learn(rows)
  }

  /** A sum of 0 may be one that was not told. */
  function agreesWith({ rows, records, totals: { unitNumber } }: Opened) {
    const isSame = (row: CountedGoods) => {
      const present = known.get(row.goodsSn)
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
    learn(seen.map(uncounted))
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
    unsent: unsent as ReadonlySet<string>,
    failed: failed as ReadonlySet<string>,
    onDevice: onDevice as ReadonlySet<string>,
    /** Takes over from an earlier tally of the same sub-order, whose changes are sent but unsaved. */
    carryOn(kept: Iterable<string>) {
      for (const goodsSn of kept) onDevice.add(goodsSn)
      isChanged.value = true
    },
    goodsOf: (goodsSn: string) => known.get(goodsSn),
    isComplete,
    renew,
    /** Whether the cloud, which gives some of its rows, holds just what is counted here. */
    agreesWith,
    /** With all rows that the cloud holds. Only within `conclude` or `onceSent`, when no change is under way. */
    takeOver,
    learn,
    learnPage,
    asKept,
    change,
    remove,
    setBatch,
    restore,
    conclude,
    /** Ends when every change shows, whether it is sent or not. */
    idle: () => inTurn(() => undefined),
    /** Ends when nothing is under way any more. */
    settled: () => inTurn(() => onTheWire(() => undefined)),
    /** Sends all that the cloud lacks, after what is under way. */
    flush: () => inTurn(() => send()),
    /** Further changes wait until the task has ended. */
    onceSent: <Result>(task: () => Promise<Result>) => inTurn(() => send().then(task)),
  }
}
