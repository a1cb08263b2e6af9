import { toBig, toNumber } from '@/foundation/core/numbers/exact'
import { lbAmount } from '@/foundation/core/numbers/money'
import { ORDER_STATE } from '../types'

export interface DocumentStatus {
  text: string
  tone: 'good' | 'warning' | 'neutral'
}

/** What sets a document apart from one that is simply booked, if anything. */
export function statusOfState(state?: number): DocumentStatus | undefined {
  if (state === ORDER_STATE.draft) return { text: '草稿', tone: 'warning' }
  return state === ORDER_STATE.revoked ? { text: '已撤销', tone: 'neutral' } : undefined
}

type Amounts = Partial<Record<'trueTotalAmount' | 'otherCost' | 'wipeZero', number | null>>

/** What a document comes to. A return may arrive below 0, and shows what goes back. */
export function getTotalAmount({ trueTotalAmount, otherCost, wipeZero }: Amounts): number {
  return toNumber(toBig(trueTotalAmount).abs().plus(toBig(otherCost)).minus(toBig(wipeZero)))
}

/** Missing where the document does not tell what its lines come to. */
export const knownTotal = (amounts: Amounts) =>
  amounts.trueTotalAmount == null ? undefined : getTotalAmount(amounts)

/** For a list, whose rows may not tell it. */
export const totalText = (amounts: Amounts, write = lbAmount) => write(knownTotal(amounts)) || '—'

/** What a detail shows of a saved line. A kind that has no prices leaves them out. */
export interface SavedLine {
  id: number
  goodsSn: string
  goodName: string
  specs?: string
  imgUrl?: string
  /** The goods' stock. */
  number?: number
  storageLocationName?: string
  unit: string
  unitQuantity: number
  price?: number
  discount?: number
  truePrice?: number
  trueAmount?: number
  isGift?: 0 | 1
  remark?: string
  batchSn?: string
  produceDate?: number
  expireDate?: number
}

/** The lines of one goods item, with what its first line says of it. */
export interface GoodsGroup<Line> extends Pick<
  SavedLine,
  'goodsSn' | 'specs' | 'imgUrl' | 'number' | 'storageLocationName'
> {
  name: string
  unitList: Line[]
}

export function goodsGroupsOf<Line extends SavedLine>(lines: readonly Line[]): GoodsGroup<Line>[] {
  const groups = new Map<string, GoodsGroup<Line>>()
  for (const line of lines) {
    const { goodsSn, goodName: name, specs, imgUrl, number, storageLocationName } = line
    const facts = { goodsSn, name, specs, imgUrl, number, storageLocationName }
    const group: GoodsGroup<Line> = groups.get(goodsSn) ?? { ...facts, unitList: [] }
    group.unitList.push(line)
    groups.set(goodsSn, group)
  }
  return [...groups.values()]
}
