import { offeredName, salePriceOf } from '@/domain/goods/rules/offeredGoods'
import { getGoodCategoryIds } from '@/foundation/core/collections/categories'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { skuNameOf, spuNameOf } from './rules/specTree'
import type { Flag, GoodsUnitRow } from './rules/types'
import type { FoundGoods, SpuSummary } from './search/types'

/** The cloud sends some numbers as text, and "无" where it knows no stock. */
type Figure = number | string

/** A row of the cloud's goods requests: a unit of a SKU, a SKU, or a goods item. */
export interface WireGoods {
  id?: number
  goodId?: number
  goodsId?: number
  spuId?: number
  goodsSn?: string
  name?: string
  goodName?: string
  specs?: string
  remark?: string
  skuProperty?: string
  imagine?: string
  categoryIds?: number[]
  categoryId?: number
  batchEnable?: Figure
  serialnoEnable?: Figure
  number?: Figure
  availableNumber?: Figure
  mainUnitName?: string
  unitInfoList?: { unitId?: number; unitName?: string; rate?: number; main?: Figure }[]
  unitId?: Figure
  unit?: string
  unitName?: string
  main?: Figure
  rate?: Figure
  barCode?: string
  tradePrice?: Figure
  thisTradePrice?: Figure
  price?: Figure
  factoryPrice?: number
  /** Only in the rows of a search. */
  storageLocation?: { storehouseId: number; storageLocationNames?: string[] | string }[]
  /** Only in the row of a goods item. */
  spuImgUrl?: string
  spuNumber?: Figure
  spuAvailableNumber?: Figure
  skuMinTradePrice?: Figure
  skuMaxTradePrice?: Figure
  skuMinFactoryPrice?: Figure
  skuMaxFactoryPrice?: Figure
  /** Only in the look-up of a serial number: the warehouse that holds it. */
  snStorehouseId?: number
}

export interface WireGoodsPage {
  optionList?: WireGoods[]
  currentPage?: number
  totalPage?: number
}

const numberOf = (sent: Figure | undefined) => Number(sent) || 0
const stockOf = (sent: Figure | undefined) =>
  sent === undefined || sent === '' || isNaN(Number(sent)) ? undefined : Number(sent)
const flagOf = (sent: Figure | undefined): Flag => (Number(sent) === 1 ? 1 : 0)

const keysOf = (row: WireGoods) => ({
  goodId: row.goodId ?? row.goodsId ?? row.id ?? 0,
  goodsSn: row.goodsSn ?? '',
  spuId: row.spuId ?? 0,
})

function mainUnitNameOf({ mainUnitName, unitInfoList, unitName, unit, rate }: WireGoods) {
  if (mainUnitName) return mainUnitName
  const own = (numberOf(rate) || 1) === 1 ? (unitName ?? unit) : ''
  return unitInfoList?.find(({ main }) => flagOf(main))?.unitName ?? own ?? ''
}

/** Members that only one kind of document reads, such as the lowest prices, are kept as sent. */
export function toUnitRow(sent: Sent<WireGoods>): GoodsUnitRow {
  const whole = filled<WireGoods>({}, sent)
  const { id, unitInfoList, storageLocation, ...row } = whole
  const rate = numberOf(row.rate) || 1
  const skuProperty = row.skuProperty || undefined
  return {
    ...row,
    ...keysOf(whole),
    name: skuNameOf({ name: offeredName(row), skuProperty }),
    specs: row.specs ?? '',
    remark: row.remark ?? '',
    skuProperty,
    imagine: row.imagine ?? '',
    categoryIds: getGoodCategoryIds(row),
    batchEnable: flagOf(row.batchEnable),
    serialnoEnable: flagOf(row.serialnoEnable),
    number: stockOf(row.number),
    availableNumber: stockOf(row.availableNumber ?? row.number),
    storageLocationName: '',
    mainUnitName: mainUnitNameOf(whole),
    unitId: numberOf(row.unitId),
    unitName: row.unitName ?? row.unit ?? '',
    main: flagOf(row.main ?? Number(rate === 1)),
    rate,
    barCode: row.barCode ?? '',
    tradePrice: salePriceOf(row) ?? 0,
  }
}

/** A saved document's line calls the name and the picture of its goods otherwise, and `price` is its own. */
export function toSavedRow(line: Sent<WireGoods> & { goodName: string; imgUrl: string }) {
  const row = toUnitRow({ ...line, name: line.goodName, imagine: line.imgUrl, price: undefined })
  return { ...row, goodName: row.name }
}

/**
 * All units of some SKUs. Only the main unit's row is sure to count the stock in main units, and a
 * row that does not name that unit learns it there too.
 */
export function toUnitRows(sent: Sent<WireGoods>[]): GoodsUnitRow[] {
  const rows = sent.map(toUnitRow)
  const mainRows = new Map(rows.filter(({ main }) => main).map((row) => [row.goodId, row]))
  return rows.map((row) => {
    const main = mainRows.get(row.goodId)
    if (!main) return row
    const { unitName, number, availableNumber } = main
    return { ...row, mainUnitName: row.mainUnitName || unitName, number, availableNumber }
  })
}

/** The SKU that a row of a search stands for. Its storage location is that in this warehouse. */
export function toFoundGoods(sent: Sent<WireGoods>, storehouseId?: number): FoundGoods {
  const row = filled<WireGoods>({}, sent)
  const here = row.storageLocation?.filter((place) => place.storehouseId === storehouseId)
  const storageLocationName = here && String(here.at(-1)?.storageLocationNames ?? '')
  return { ...keysOf(row), storageLocationName }
}

const rangeOf = (min?: Figure, max?: Figure) =>
  min === undefined ? undefined : { min: numberOf(min), max: numberOf(max) }

/** The units that its stock can be broken into: the main one, and those whose rate is known. */
function stockUnitsOf(row: WireGoods) {
  const main = { unitName: mainUnitNameOf(row), rate: 1 }
  const others = (row.unitInfoList ?? []).filter((unit) => !flagOf(unit.main) && unit.rate)
  return [main, ...others.map(({ unitName = '', rate = 1 }) => ({ unitName, rate }))]
}

/** In the list of goods items, one with specs stands for all its SKUs. */
export function toFoundItem(sent: Sent<WireGoods>, storehouseId?: number) {
  const row = filled<WireGoods>({}, sent)
  const skuProperty = row.skuProperty || undefined
  const spu: SpuSummary = {
    hasSpecs: skuProperty !== undefined,
    name: spuNameOf({ name: offeredName(row), skuProperty }),
    specs: row.specs ?? '',
    imagine: row.spuImgUrl || row.imagine || '',
    mainUnitName: mainUnitNameOf(row),
    unitList: stockUnitsOf(row),
    spuNumber: stockOf(row.spuNumber),
    spuAvailableNumber: stockOf(row.spuAvailableNumber ?? row.spuNumber),
    prices: {
      sale: rangeOf(row.skuMinTradePrice, row.skuMaxTradePrice),
      purchase: rangeOf(row.skuMinFactoryPrice, row.skuMaxFactoryPrice),
    },
  }
  return { ...toFoundGoods(row, storehouseId), spu }
}
