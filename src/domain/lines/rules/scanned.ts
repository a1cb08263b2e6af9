import { groupBy } from '@/foundation/core/collections/collections'
import { calcDetailDiscount, calcDetailTruePrice } from '@/foundation/core/numbers/decimal'
import { add, quotient, roundHalfUp, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import {
  getElectronicWeight,
  getElectronicWeightCodeAmount,
  getElectronicWeightCodeQuantity,
} from '@/domain/goods/rules/scaleCodes'
import { asNewLine, isPicked, lineAmount, serialNosOf, withSerialNos, withType } from './lines'
import { atGoodsPrice, labelsTogether, priceWithLabels, withQuantity } from './scaleLabels'
import { type Answer, freshLineKey, type LineStore } from '../store/lineStore'
import { CLIENT_PARTY, type LinePolicy } from './policy'
import { checkChange } from './quantities'
import { GOODS_TRADE_TYPE, isRefusal, type OrderLine, type Refusal } from './types'

export type ScanType = 'barcode' | 'scale' | 'serial'

/** What one or more codes stand for: a line with the quantity that they add. */
export interface Scanned {
  type: ScanType
  line: OrderLine
}

/**
 * The scale knows only what the goods sell at, so that price turns an amount into a weight. Whoever buys
 * pays the amount on the label, less a discount of her own. Other documents take only the weight.
 */
function weighedLine(line: OrderLine, code: string, policy: LinePolicy): OrderLine | Refusal {
  const { quantity, message } = getElectronicWeightCodeQuantity(code, line.tradePrice)
  if (message) return { message, isToast: true }
  const weighed = { ...line, quantity }
  const amount = policy.source.party === CLIENT_PARTY && getElectronicWeightCodeAmount(code)
  if (!amount) return weighed
  const weight = toNumber(getElectronicWeight(code, line.tradePrice))
  const labels = { amount, quantity, weight, goodsPrice: line.price }
  return atGoodsPrice({ ...weighed, labels }, line.price, policy)
}

/**
 * Reads a code against the document's line for the unit that it named. One more of that joins the line
 * at its price, unless that is a label's. What may get a line of its own costs what it costs now.
 */
export function readScan(
  own: OrderLine,
  type: ScanType,
  code: string,
  { policy, offeredAnew }: Pick<LineStore, 'policy' | 'offeredAnew'>,
): Scanned | Refusal {
  const isAlike = !own.isGift && !own.labels && own.type === policy.newLineType
  const isJoined = type === 'barcode' && isAlike
  const serialNos = type === 'serial' ? [{ serialNo: code }] : undefined
  // A serial number is found in stock, so in a return it can only go in exchange.
  const isExchange = type === 'serial' && policy.incoming === 'return'
  const lineType = isExchange ? GOODS_TRADE_TYPE.WHOLESALE : policy.newLineType
  const offered = isJoined ? own : offeredAnew(own, lineType)
  const fresh = {
    ...asNewLine(offered),
    type: policy.newLineType,
    quantity: 1,
    isGift: 0,
    remark: '',
  } as const
  const one = withSerialNos(
    isExchange ? withType(fresh, GOODS_TRADE_TYPE.WHOLESALE) : fresh,
    serialNos,
  )
  const line = type === 'scale' ? weighedLine(one, code, policy) : one
  return isRefusal(line) ? line : { type, line }
}

/** Both on one line, at the price of the first. */
function joined(line: OrderLine, added: OrderLine, policy: LinePolicy): OrderLine {
  const serialNos = [...serialNosOf(line), ...serialNosOf(added)]
  const quantity = add(line.quantity, added.quantity)
  const whole = added.labels
    ? { ...line, quantity, labels: labelsTogether(line, added.labels) }
    : withQuantity(line, quantity, policy)
  return withSerialNos(whole, serialNos.length > 0 ? serialNos : undefined)
}

/** As `joined` where a unit has only one line: with a label that costs what both come to. */
function joinedOnlyLine(line: OrderLine, added: OrderLine, policy: LinePolicy): OrderLine {
  const whole = joined(line, added, policy)
  if (!added.labels) return whole
  const price = priceWithLabels(line, added.labels, policy)
  if (added.discount === line.discount) {
    const truePrice = calcDetailTruePrice(price, line.discount, policy.pricePrecision)
    return { ...whole, price, truePrice }
  }
  const paid = sumBy([line, added], (one) => lineAmount(one, policy))
  const truePrice = roundHalfUp(quotient(paid, whole.quantity), policy.pricePrecision)
  return { ...whole, price, truePrice, discount: calcDetailDiscount(truePrice, price) }
}

const isSameUnit = (a: OrderLine, b: OrderLine) => a.goodsSn === b.goodsSn && a.unitId === b.unitId

/** Whether a client still pays what her labels say, to the cent. */
function addsUp(line: OrderLine, weighed: OrderLine, policy: LinePolicy): boolean {
  if (policy.source.party !== CLIENT_PARTY) return true
  const amount = sumBy([line, weighed], (one) => lineAmount(one, policy))
  return amount.eq(lineAmount(joined(line, weighed, policy), policy))
}

/** What a label has priced can be sold in one unit at several prices, and those lines stay apart. */
function takes(line: OrderLine, { type, line: scanned }: Scanned, policy: LinePolicy): boolean {
  if (!isSameUnit(line, scanned) || line.type !== scanned.type) return false
  if (Boolean(line.labels) !== Boolean(scanned.labels)) return false
  if (type !== 'scale') return true
  const isSamePrice = line.truePrice === scanned.truePrice && line.discount === scanned.discount
  return isSamePrice && addsUp(line, scanned, policy)
}

function withOwnLine(lines: readonly OrderLine[], added: OrderLine): OrderLine[] {
  const after = lines.map((line) => line.unitId).lastIndexOf(added.unitId) + 1
  return [...lines.slice(0, after), { ...added, timeStamp: freshLineKey() }, ...lines.slice(after)]
}

/** A SKU's lines with the scan added. What is scanned is paid for, so it never joins a gift. */
function withScanned(
  lines: readonly OrderLine[],
  scanned: Scanned,
  policy: LinePolicy,
): OrderLine[] {
  const onlyLine =
    policy.linesPerUnit === 'one' &&
    lines.find((line) => isPicked(line) && isSameUnit(line, scanned.line))
  const target = onlyLine || lines.find((line) => !line.isGift && takes(line, scanned, policy))
  if (!target) return withOwnLine(lines, scanned.line)
  const join = onlyLine ? joinedOnlyLine : joined
  return lines.map((line) => (line === target ? join(line, scanned.line, policy) : line))
}

const linesOf = (store: LineStore, goodsSn: string) => store.entryOf(goodsSn)?.unitList ?? []

export function addScanned(store: LineStore, scanned: Scanned): Answer {
  const { goodsSn } = scanned.line
  return store.replaceLines(goodsSn, withScanned(linesOf(store, goodsSn), scanned, store.policy))
}

/** What the document refuses is left over, and only that: the user sees what it is about. */
export function addAllScanned(store: LineStore, staged: readonly Scanned[]) {
  const answers = staged.map((scanned) => ({ scanned, refusal: addScanned(store, scanned) }))
  const refused = answers.filter(({ refusal }) => refusal)
  return { refused: refused.map(({ scanned }) => scanned), refusal: refused[0]?.refusal }
}

/** Where a unit may have only one line, the scan joins that. */
export function addAsOwnLine(store: LineStore, scanned: Scanned): Answer {
  if (store.policy.linesPerUnit === 'one') return addScanned(store, scanned)
  const { line } = scanned
  return store.replaceLines(line.goodsSn, withOwnLine(linesOf(store, line.goodsSn), line))
}

/** The scans that wait to enter the document, with one more. */
export function stage(staged: readonly Scanned[], scanned: Scanned, policy: LinePolicy): Scanned[] {
  const same = staged.find(
    (other) => other.type === scanned.type && takes(other.line, scanned, policy),
  )
  if (!same) return [...staged, scanned]
  return staged.map((other) =>
    other === same ? { ...same, line: joined(same.line, scanned.line, policy) } : other,
  )
}

/** The lines that one SKU would have with its scans. */
const projectedOf = (store: LineStore, goodsSn: string, scans: readonly Scanned[]) =>
  scans
    .reduce((lines, scan) => withScanned(lines, scan, store.policy), linesOf(store, goodsSn))
    .filter(isPicked)

/** The lines that the document would have with these scans. */
export function projectedLines(store: LineStore, staged: readonly Scanned[]): readonly OrderLine[] {
  if (staged.length === 0) return store.lines
  const scansOf = groupBy(staged, ({ line }) => line.goodsSn)
  const goodsSns = new Set([...store.entries.map(({ goodsSn }) => goodsSn), ...scansOf.keys()])
  return [...goodsSns].flatMap((goodsSn) => projectedOf(store, goodsSn, scansOf.get(goodsSn) ?? []))
}

/** Why the document would not take the scans of this SKU, if so: one piece too many is told at once. */
export function refusalOfScans(store: LineStore, staged: readonly Scanned[], goodsSn: string) {
  const scans = staged.filter(({ line }) => line.goodsSn === goodsSn)
  return checkChange(linesOf(store, goodsSn), projectedOf(store, goodsSn, scans), store.policy)
}
