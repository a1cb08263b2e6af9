import { parseSkuProperty } from '@/domain/goods/rules/skuName'
import { combineArrays, groupBy } from '@/foundation/core/collections/collections'
import type { Sent } from '@/foundation/core/http/sent'
import { quotient, roundHalfUp } from '@/foundation/core/numbers/exact'
import type {
  FlashGoodsRow,
  FlashSale,
  FlashSaleGoods,
  FlashSku,
  FlashSpec,
  FlashSpuDetail,
} from '../flashSales/types'

export const FlashState = { offline: 1, waiting: 2, running: 3, over: 4, stopped: 5 } as const

export const FLASH_STATES = [
  { value: 0, text: '全部' },
  { value: FlashState.offline, text: '待上线' },
  { value: FlashState.waiting, text: '待开始' },
  { value: FlashState.running, text: '进行中' },
  { value: FlashState.over, text: '已结束' },
  { value: FlashState.stopped, text: '已停止' },
] as const

type Timed = Pick<FlashSale, 'state' | 'beginTime' | 'endTime'>

/** What the cloud still calls waiting may have begun or ended. `filter` is the list's tab. */
export function shownState({ state, beginTime, endTime }: Timed, now: number, filter = 0) {
  if (filter === FlashState.running || filter === FlashState.over) return filter
  if (state !== FlashState.waiting || !beginTime || !endTime || beginTime > now) return state
  return endTime > now ? FlashState.running : FlashState.over
}

/** A row of the editor: one unit, or one SKU in one unit. */
export interface FlashLine extends FlashSaleGoods {
  unitName: string
  /** How many can be sold, counted in this unit. */
  available?: number
  main?: number
}

export interface FlashDraft extends Omit<
  FlashSale,
  'flashSaleGoodsList' | 'flashSaleGoodsVO' | 'goodsSnList' | 'searchMode'
> {
  commodityName: string
  /** Its lines are SKUs. */
  isMultiSpec: boolean
  lines: FlashLine[]
}

/** The units of goods without specs. */
export const unitLines = (goods: FlashGoodsRow): FlashLine[] =>
  goods.unitInfoList.map((unit) => {
    const price = unit.price || unit.tradePrice
    const { salesVolume } = goods
    return {
      goodsSn: unit.goodsSn,
      name: goods.commodityName,
      flashSaleId: null,
      unitId: unit.unitId,
      unitName: unit.unitName,
      price,
      flashPrice: unit.flashPrice || price,
      quantity: 1,
      available:
        salesVolume === undefined || !unit.rate
          ? undefined
          : Math.floor(Number(quotient(salesVolume, unit.rate))),
    }
  })

export const skuLines = (skus: readonly FlashSku[]): FlashLine[] =>
  skus.map(({ isOnSale, ...sku }) => ({
    ...sku,
    flashSaleId: null,
    flashPrice: sku.flashPrice || sku.price,
    quantity: sku.quantity || 1,
  }))

/** Specs and their values may come as ids alone. The SKUs name them. */
export function namedSpecs(
  specs: readonly Sent<FlashSpec>[],
  skus: readonly Pick<FlashSku, 'skuProperty'>[],
): FlashSpec[] {
  const known = skus.flatMap(({ skuProperty }) => parseSkuProperty(skuProperty))
  return specs.map(({ id, name, propertyValueList }) => {
    const ofSpec = known.filter(({ pid }) => pid === id)
    return {
      id: id ?? 0,
      name: name || ofSpec[0]?.pname || '',
      propertyValueList: (propertyValueList ?? []).map((value) => ({
        id: value.id ?? 0,
        name: value.name || ofSpec.find(({ vid }) => vid === value.id)?.vname || '—',
      })),
    }
  })
}

/** The SKUs on sale that have one of the chosen values of each spec, in the order of the choice. */
export function chosenSkus(
  { spuPropertyList, flashSaleGoods }: FlashSpuDetail,
  valuesOf: (specId: number) => readonly number[],
  unitIds: readonly FlashSku['unitId'][],
): FlashSku[] {
  const specs = spuPropertyList.map(({ id: pid }) => valuesOf(pid).map((vid) => ({ pid, vid })))
  return combineArrays(...specs).flatMap((combination) =>
    unitIds.flatMap((unitId) =>
      flashSaleGoods.filter(
        (sku) =>
          sku.isOnSale !== 0 &&
          sku.unitId === unitId &&
          parseSkuProperty(sku.skuProperty).every(({ pid, vid }) =>
            combination.some((value) => value.pid === pid && value.vid === vid),
          ),
      ),
    ),
  )
}

/** The main unit first, then the others by their ids, and goods without a unit last. */
export function linesByUnit(lines: readonly FlashLine[]): FlashLine[][] {
  const place = ([line]: FlashLine[]) => (line?.main ? -1 : (line?.unitId ?? Infinity))
  return [...groupBy(lines, ({ unitId }) => unitId).values()].sort((a, b) => place(a) - place(b))
}

/** What is typed for goods without specs is rounded; for a SKU it stays as it is. */
export function takenFigure(key: 'flashPrice' | 'quantity', typed: number, isMultiSpec: boolean) {
  if (isMultiSpec) return typed
  return roundHalfUp(typed, key === 'quantity' ? 0 : 4)
}

/** Why a flash sale can be neither saved nor put online. */
export function validateFlashSaleInfo(sale: FlashDraft, now: number): string | undefined {
  const { name, beginTime, endTime, restrictionQuantity, lines } = sale
  if (!name.trim()) return '请填写活动名称'
  if (!beginTime || !endTime) return '请完善活动时间'
  if (endTime <= beginTime) return '开始时间不能大于等于结束时间'
  if (restrictionQuantity === undefined || restrictionQuantity < 0) {
    return '限购数量应大于或者等于0'
  }
  if (lines.length === 0) return '请选择参与秒杀的商品'
  return endTime <= now ? '结束时间不能小于等于当前时间' : undefined
}

/** A price or quantity of 0 is meant for a unit, while for a SKU it stands for the usual one. */
export function toRecord(draft: FlashDraft): FlashSale {
  const { isMultiSpec, lines, commodityName, ...sale } = draft
  const flashSaleGoodsList = lines.map(({ unitName, available, main, ...row }): FlashSaleGoods => {
    if (!isMultiSpec) return row
    const { goodsSn, name, flashSaleId, price, unitId, spuId, skuProperty } = row
    const offer = { flashPrice: row.flashPrice || price, quantity: row.quantity || 1 }
    return { goodsSn, name, flashSaleId, price, ...offer, unitId, spuId, skuProperty }
  })
  const common = { ...sale, name: sale.name.trim(), flashSaleGoodsList }
  if (!isMultiSpec) return { ...common, goodsSn: lines[0]?.goodsSn ?? '' }
  return { ...common, goodsSnList: [...new Set(lines.map((row) => row.goodsSn))], searchMode: 1 }
}

export function toDraft(
  record: FlashSale,
  unitName: (id: FlashSaleGoods['unitId']) => string,
): FlashDraft {
  const { flashSaleGoodsList, flashSaleGoodsVO, searchMode, goodsSnList, ...sale } = record
  return {
    ...sale,
    commodityName: flashSaleGoodsList[0]?.name ?? '',
    isMultiSpec: searchMode === 1,
    lines: flashSaleGoodsList.map((row) => ({ ...row, unitName: unitName(row.unitId) })),
  }
}

const DAY = 86_400_000

/** A copy of a sale that is over begins tomorrow, and one of a running sale at once. */
export function copiedTimes({ beginTime = 0, endTime = 0 }: Timed, now: number) {
  if (beginTime < now && endTime < now) return { beginTime: now + DAY, endTime: now + 2 * DAY }
  return { beginTime: Math.max(beginTime, now), endTime }
}

/** What a copy does not take over: it is new, and nobody has saved it yet. */
const OWN_PAST = new Set([
  ...['id', 'state', 'commodityVO', 'optimisticLockVersion', 'createTime', 'updateTime'],
  ...['creator', 'creatorName', 'lastEditor', 'lastEditorName', 'totalRemainQuantity'],
])

export function copyOf(draft: FlashDraft, now: number): FlashDraft {
  const kept = Object.entries(draft).filter(([name]) => !OWN_PAST.has(name))
  return {
    ...(Object.fromEntries(kept) as unknown as FlashDraft),
    ...copiedTimes(draft, now),
    lines: draft.lines.map((line) => ({ ...line, flashSaleId: null })),
  }
}

/**
 * The goods' units with their prices of today, offered as they were before. Units that come without
 * their ids stand in the order that they had. A further one is left out: nobody could tell what is sold.
 */
export const renewedLines = (goods: FlashGoodsRow, before: readonly FlashLine[]): FlashLine[] =>
  unitLines(goods).flatMap((line, place) => {
    const former = line.unitId ? before.find(({ unitId }) => unitId === line.unitId) : before[place]
    if (!former) return line.unitId ? line : []
    const { unitId, unitName, flashPrice = line.flashPrice, quantity = line.quantity } = former
    return { ...line, unitId, unitName, flashPrice, quantity }
  })
