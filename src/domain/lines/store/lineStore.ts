import { asNewBatch } from '@/domain/goods/rules/stock/batches'
import { markRaw } from 'vue'
import { groupBy } from '@/foundation/core/collections/collections'
import type { Numeric } from '@/foundation/core/numbers/exact'
import { type CommonPrice, enterFigure, withCommonPrice, withOrderDiscount } from '../rules/entry'
import { createGoodsEntries } from './goodsEntries'
import { checkLimits, overLimitRefusal } from '../rules/limits'
import {
  cutStock,
  factsOf,
  isOfferOf,
  isPicked,
  isStillOffered,
  lineOfRow,
  serialNosOf,
  withSerialNos,
  withType,
} from '../rules/lines'
import type { LineSums, LineTest } from './lineSums'
import type { LinePolicy, LinePricing, Offers } from '../rules/policy'
import { priceAmong, pricedByType, withAgreedPrice } from '../rules/prices'
import {
  checkChange,
  oneMoreOf,
  readQuantity,
  splitLine,
  spreadTotal,
  steppedQuantity,
  tidyLines,
  withLoadedLine,
} from '../rules/quantities'
import { withoutLabels, withQuantity } from '../rules/scaleLabels'
import {
  type Figure,
  GOODS_TRADE_TYPE,
  type GoodsEntry,
  type GoodsUnitRow,
  isRefusal,
  type LineBatch,
  type LineKey,
  type LineSerialNo,
  type OrderLine,
  type Refusal,
  type StockFigures,
  type TradeType,
} from '../rules/types'

/** Nothing when the change was made. A refused change changes nothing. */
export type Answer = Refusal | undefined

type LineRule = (line: OrderLine) => OrderLine | OrderLine[] | Refusal

/** Which of the picked lines take a new party's prices. */
export type FreshPrice = boolean | ((line: OrderLine, offered: OrderLine) => boolean)

let lastKey = 0

/** Larger than every saved line's id, and never the same twice. */
export function freshLineKey(): number {
  lastKey = Math.max(lastKey + 1, Date.now())
  return lastKey
}

const unitKey = ({ goodsSn, unitId }: GoodsUnitRow) => `${unitId} ${goodsSn}`

/** The lines of one document. Its editor, picker, cart and line windows all share one store. */
export class LineStore {
  private readonly state: ReturnType<typeof createGoodsEntries>
  private readonly unpriced: Readonly<LineSums>
  private partyPricing: LinePricing | undefined
  /** The units as they were last read, with the party's offers: lines that are picked keep theirs. */
  private readonly units = new Map<string, GoodsUnitRow>()

  constructor(readonly policy: LinePolicy) {
    this.state = createGoodsEntries(policy)
    this.unpriced = this.state.subtotal((line) => !!line.isUnpriced)
    this.partyPricing = policy.pricing
    markRaw(this)
  }

  /** The goods in the document, in the order in which they entered it. */
  get entries(): readonly Readonly<GoodsEntry>[] {
    return this.state.picked.value
  }

  /** All lines with a quantity. Whoever reads this hears of every change: rows read `entries`. */
  get lines(): readonly OrderLine[] {
    return this.state.lines.value
  }

  /** Every goods item loaded so far, picked or not. */
  get loadedGoods(): Readonly<GoodsEntry>[] {
    return [...this.state.loaded.values()]
  }

  get sums(): Readonly<LineSums> {
    return this.state.sums
  }

  /** Whether amounts can be summed: without a line whose price is not told, a sum would pass for the whole. */
  get tellsAmounts(): boolean {
    return this.pricing !== undefined && this.unpriced.lineCount === 0
  }

  /** Grows whenever a save would send other lines: the cheap thing to watch. */
  get revision(): number {
    return this.state.revision.value
  }

  /** How the goods are priced for the present party. */
  get pricing(): LinePricing | undefined {
    return this.partyPricing
  }

  /** The sums of the lines that pass a test. From the first call on they move as `sums` do. */
  subtotal(test: LineTest): Readonly<LineSums> {
    return this.state.subtotal(test)
  }

  entryOf(goodsSn: string): Readonly<GoodsEntry> | undefined {
    return this.state.loaded.get(goodsSn)
  }

  lineOf({ goodsSn, timeStamp }: LineKey): OrderLine | undefined {
    return this.entryOf(goodsSn)?.unitList.find((line) => line.timeStamp === timeStamp)
  }

  /** The line that a tap or a scan adds to: of that unit or the main one, like a new one if possible. */
  lineOfUnit(goodsSn: string, unitId?: number): OrderLine | undefined {
    const lines = this.entryOf(goodsSn)?.unitList.filter((line) =>
      unitId === undefined ? line.main === 1 : line.unitId === unitId,
    )
    return (
      lines?.find((line) => !line.isGift && line.type === this.policy.newLineType) ?? lines?.[0]
    )
  }

  /** What is picked of all SKUs of a goods item. */
  quantityOfSpu(spuId: number): number {
    return this.state.quantityOfSpu(spuId)
  }

  amountOfSpu(spuId: number): number {
    return this.state.amountOfSpu(spuId)
  }

  /** The quantity picked under each first-level category; goods without one count under -1. */
  categoryCounts(rootOf: (categoryId: number) => number | undefined): Map<number, number> {
    return this.state.categoryCounts(rootOf)
  }

  /** A full document takes no new goods, but further lines of the goods that it has. */
  refusalWhenFull(goodsSn?: string): Answer {
    const { limitNum } = this.policy
    const isPickedAlready = goodsSn !== undefined && this.entryOf(goodsSn)?.totalQuantity
    if (this.sums.lineCount < limitNum || isPickedAlready) return undefined
    return overLimitRefusal(this.policy)
  }

  private readonly withoutPieces = <Row extends GoodsUnitRow>(row: Row): Row =>
    this.policy.isOnlyQuoted ? { ...row, batchEnable: 0, serialnoEnable: 0 } : row

  private offerOf(
    entry: GoodsEntry,
    unit: GoodsUnitRow,
    timeStamp: number,
    type = this.policy.newLineType,
  ): OrderLine {
    const { storageLocationName, paidPrice, unitList } = entry
    const row = { ...unit, ...cutStock(entry, this.policy), storageLocationName }
    return priceAmong({ ...lineOfRow(row, timeStamp, type), paidPrice }, unitList, this)
  }

  /**
   * In place of this line one at 0, at what its unit costs now. Whatever comes into the document anew has
   * its price and discount from here, and none from lines that are or were there.
   */
  readonly offeredAnew = (line: OrderLine, type?: TradeType): OrderLine => {
    const entry = this.state.loaded.get(line.goodsSn)
    const unit = this.units.get(unitKey(line))
    if (!entry || !unit) return line
    return { ...this.offerOf(entry, unit, line.timeStamp, type), batch: line.batch }
  }

  /** Puts goods on offer, priced for the party. Lines that are picked are never replaced. */
  addGoods(rows: readonly GoodsUnitRow[]): void {
    for (const row of rows.map(this.withoutPieces)) {
      const entry = this.state.ensureEntry(row)
      const { unitList } = entry
      this.units.set(unitKey(row), row)
      const own = unitList.find((line) => line.unitId === row.unitId)
      if (!own) {
        const line = this.offerOf(entry, row, freshLineKey())
        this.state.write(entry, line.main ? [line, ...unitList] : [...unitList, line])
      } else if (!isPicked(own) && !isOfferOf(row, own)) {
        const renewed = this.offeredAnew(own)
        this.state.write(
          entry,
          unitList.map((line) => (line === own ? renewed : line)),
        )
      }
    }
  }

  /**
   * As `addGoods`, for whole SKUs that were just read. Their stock is brought up to date, and goods of
   * which nothing is picked also take their present name and units.
   */
  renewGoods(rows: readonly GoodsUnitRow[]): void {
    for (const [goodsSn, units] of groupBy(rows.map(this.withoutPieces), (row) => row.goodsSn)) {
      const [row] = units
      const entry = this.entryOf(goodsSn)
      if (!row || !entry) continue
      if (entry.totalQuantity === 0 && !isStillOffered(entry.unitList, units)) {
        this.state.write(Object.assign(entry, factsOf(row)), [])
      }
      this.refreshStock([row])
    }
    this.addGoods(rows)
  }

  /** Takes over the lines of a saved, copied or restored document as they are, past every limit. */
  load(lines: readonly OrderLine[]): void {
    for (const line of lines.map(this.withoutPieces)) {
      lastKey = Math.max(lastKey, line.timeStamp)
      const entry = this.state.ensureEntry(line)
      entry.paidPrice = line.paidPrice
      this.state.write(entry, withLoadedLine(entry.unitList, line, this.policy))
    }
  }

  /** As `load`, in place of the line that has the same key. */
  loadOver(line: OrderLine): void {
    const entry = this.entryOf(line.goodsSn)
    if (entry) this.changeAll([entry], (own) => (own.timeStamp === line.timeStamp ? line : own))
  }

  /** Gives a SKU these lines instead of its present ones, if the document's rules allow it. */
  replaceLines(goodsSn: string, lines: readonly OrderLine[]): Answer {
    const entry = this.entryOf(goodsSn)
    if (!entry) return undefined
    const refusal =
      checkChange(entry.unitList, lines, this.policy) ??
      (lines.some(isPicked) ? this.refusalWhenFull(goodsSn) : undefined)
    if (!refusal) {
      const tidy = tidyLines(entry.unitList, lines, this.policy, this.offeredAnew)
      this.state.write(entry, pricedByType(entry.unitList, tidy, this))
    }
    return refusal
  }

  private change({ goodsSn, timeStamp }: LineKey, rule: LineRule): Answer {
    const line = this.lineOf({ goodsSn, timeStamp })
    if (!line) return undefined
    const outcome = rule(line)
    if (isRefusal(outcome)) return outcome
    const lines = this.entryOf(goodsSn)?.unitList ?? []
    return this.replaceLines(
      goodsSn,
      lines.flatMap((other) => (other === line ? outcome : other)),
    )
  }

  private changeAll(entries: readonly GoodsEntry[], rule: (line: OrderLine) => OrderLine): void {
    for (const entry of entries) this.state.write(entry, entry.unitList.map(rule))
  }

  setQuantity(key: LineKey, typed: Numeric): Answer {
    return this.change(key, (line) =>
      withQuantity(line, readQuantity(typed, this.policy), this.policy),
    )
  }

  stepQuantity(key: LineKey, step: Numeric): Answer {
    return this.change(key, (line) =>
      withQuantity(line, steppedQuantity(line, step, this.policy), this.policy),
    )
  }

  /** Spreads a total in main units over the SKU's units. */
  spreadTotal(goodsSn: string, totalNumber: Numeric): Answer {
    const lines = this.entryOf(goodsSn)?.unitList ?? []
    return this.replaceLines(goodsSn, spreadTotal(lines, totalNumber, this.policy))
  }

  /** A typed or chosen price, discount, true price or amount. */
  enter(key: LineKey, figure: Figure, typed: Numeric, notes?: object): Answer {
    return this.change(key, (line) =>
      enterFigure({ ...line, ...notes }, figure, typed, this.policy),
    )
  }

  /** A gift keeps its prices, so that taking the mark off brings its amount back. */
  setGoodsToGift(key: LineKey, toGift: boolean): Answer {
    const isGift = toGift && this.policy.isSaleSetGift ? 1 : 0
    return this.change(key, (line) => ({ ...line, isGift }))
  }

  /** Its former serial numbers come back, but for those that another line has taken since. */
  setType(key: LineKey, type: TradeType): Answer {
    const alike = this.entryOf(key.goodsSn)?.unitList.filter((line) => line.type === type) ?? []
    const taken = new Set(alike.flatMap(serialNosOf).map(({ serialNo }) => serialNo))
    return this.change(key, (line) => {
      if (line.type === type) return line
      const switched = withType(line, type)
      const own = serialNosOf(switched).filter(({ serialNo }) => !taken.has(serialNo))
      return withSerialNos(switched, own)
    })
  }

  /** A further line like this one, of one unit, after the first line of that unit. */
  copyLine(key: LineKey): Answer {
    const line = this.lineOf(key)
    const first = this.entryOf(key.goodsSn)?.unitList.find(({ unitId }) => unitId === line?.unitId)
    if (!line || !first) return undefined
    const copy = oneMoreOf(withoutLabels(line, this.policy), freshLineKey())
    return this.refusalWhenFull() ?? this.change(first, (kept) => [kept, copy])
  }

  splitLine(key: LineKey): Answer {
    return this.change(key, (line) => (line.quantity > 1 ? splitLine(line, freshLineKey()) : line))
  }

  setRemark(key: LineKey, remark: string): Answer {
    return this.change(key, (line) => ({ ...line, remark }))
  }

  setBatch(key: LineKey, batch: LineBatch | undefined): Answer {
    return this.change(key, (line) => (line.batchEnable ? { ...line, batch } : line))
  }

  /** The quantity grows to the number of serial numbers where it was less. */
  setSerialNos(key: LineKey, serialNos: LineSerialNo[]): Answer {
    return this.change(key, (line) => ({
      ...withSerialNos(line, serialNos),
      quantity: Math.max(line.quantity, serialNos.length),
    }))
  }

  removeLine(key: LineKey): Answer {
    return this.change(key, () => [])
  }

  removeGoods(goodsSn: string): Answer {
    return this.replaceLines(goodsSn, [])
  }

  /** One discount for every line of the document, or for none if one of them cannot take it. */
  setOrderDiscount(typed: Numeric): Answer {
    const discounted = new Map<OrderLine, OrderLine>()
    const ofAllUnits = this.policy.discountsAllUnits
    const lines = ofAllUnits ? this.entries.flatMap(({ unitList }) => unitList) : this.lines
    for (const line of lines) {
      const outcome = withOrderDiscount(line, typed, this.policy)
      if (isRefusal(outcome)) return outcome
      discounted.set(line, outcome)
    }
    this.changeAll(this.entries, (line) => discounted.get(line) ?? line)
    return undefined
  }

  /**
   * One discount for all lines of a SKU and one price for those of a unit, or for none if one of them
   * cannot take them. A piece would cost as much as the box: other units keep their own prices, and
   * what comes in later has its own.
   */
  setCommonPrice({ goodsSn, unitId }: GoodsUnitRow, { price, discount }: CommonPrice): Answer {
    const lines = (this.entryOf(goodsSn)?.unitList ?? []).map((line) => {
      const ownPrice = line.isUnpriced ? undefined : line.price
      const typed = { price: line.unitId === unitId ? price : ownPrice, discount }
      return isPicked(line) ? withCommonPrice(line, typed, this.policy) : line
    })
    const refusal = lines.map((line) => checkLimits(line, this.policy)).find(Boolean)
    return refusal ?? this.replaceLines(goodsSn, lines)
  }

  /** Goods on offer take the new party's prices at once; picked lines only where `freshPrice` says so. */
  setPricing(pricing: LinePricing, offers?: Offers, freshPrice: FreshPrice = false): void {
    const isFresh = typeof freshPrice === 'boolean' ? () => freshPrice : freshPrice
    this.partyPricing = pricing
    for (const [key, unit] of this.units) this.units.set(key, { ...unit, ...offers?.(unit) })
    this.changeAll(this.loadedGoods, (line) => {
      const offered = { ...line, ...offers?.(line) }
      if (isPicked(line) && !isFresh(line, offered)) return offered
      return priceAmong(offered, this.entryOf(line.goodsSn)?.unitList ?? [], this)
    })
  }

  /** What was agreed elsewhere stays what this party pays, whatever her discount. */
  keepAgreedPrices(isAgreed: LineTest = () => true): void {
    this.changeAll(this.entries, (line) =>
      isPicked(line) && isAgreed(line) ? withAgreedPrice(line, this) : line,
    )
  }

  /** Where another warehouse cannot be asked, the former one's figures would pass for its own. */
  forgetStock(goods: readonly { goodsSn: string }[]): void {
    this.refreshStock(goods.map(({ goodsSn }) => ({ goodsSn })))
  }

  /** New stock figures and storage locations, after a change of warehouse or a fresh look. */
  refreshStock(
    rows: readonly (StockFigures & { goodsSn: string; storageLocationName?: string })[],
  ) {
    for (const row of rows) {
      const entry = this.entryOf(row.goodsSn)
      if (!entry) continue
      const storageLocationName = row.storageLocationName ?? entry.storageLocationName
      const stock = { ...cutStock(row, this.policy), storageLocationName }
      Object.assign(entry, stock)
      this.changeAll([entry], (line) => ({ ...line, ...stock }))
    }
  }

  /**
   * A batch's stock belongs to one warehouse, and so do the serial numbers that are to leave it.
   * Goods that come in keep the number and dates that are printed on them.
   */
  leaveWarehouse(): void {
    const tracked = this.loadedGoods.filter((entry) => entry.batchEnable || entry.serialnoEnable)
    this.changeAll(tracked, (line) =>
      line.type === GOODS_TRADE_TYPE.WHOLESALE
        ? withSerialNos({ ...line, batch: undefined }, undefined)
        : { ...line, batch: line.batch && asNewBatch(line.batch), formerSerialNos: undefined },
    )
  }

  /** From now on, taking these lines out needs the right to delete draft lines. */
  markAsDraftLines(): void {
    this.changeAll(this.entries, (line) => (isPicked(line) ? { ...line, isDraftSave: true } : line))
  }
}
