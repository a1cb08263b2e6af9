import { ScanImportGoodsStatus } from '@/foundation/core/constants/scanImport'
import { product, roundHalfUp, sum, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import {
  type CompanyGoods,
  type GoodsToImport,
  IMPORT_GROUPS,
  type ImportGroup,
  type UpstreamGoods,
  type UpstreamSku,
} from '../importTypes'

export const { add, not, association, enable } = ScanImportGoodsStatus

export interface ImportSku extends UpstreamSku {
  upstreamGoodsSkuBarCode: string
  /** Missing while the user has not edited them. */
  updateSkuFactoryPrice?: number
  updateSkuSalePrice?: number
}

/** One goods of the supplier's order, with what the user has decided about it. */
export interface ImportRow {
  readonly upstream: UpstreamGoods
  readonly group: ImportGroup
  importType: number
  goodsSkus: ImportSku[]
  /** The number under which it enters the company; when matching by barcode, its barcodes. */
  relationGoodsSn: string
  related?: CompanyGoods
}

export const KINDS_OF_GROUP = {
  addGoods: [add, not, association],
  repeatedGoods: [add, not, association],
  relatedGoods: [not, association],
  disabledRelatedGoods: [add, not, association, enable],
  disabledUnRelatedGoods: [add, not, association, enable],
}

export const barCodesText = (skus: UpstreamSku[]) => skus.map((sku) => `${sku.barCode},`).join('')

const skusOf = ({ goodsSkus }: UpstreamGoods): ImportSku[] =>
  goodsSkus.map((sku) => ({ ...sku, upstreamGoodsSkuBarCode: sku.barCode }))

/** The row as a new goods item, as the supplier has it. Its number may still be taken. */
export function asNewGoods(upstream: UpstreamGoods, isMatchGoodsSn: boolean) {
  return {
    importType: add.val,
    goodsSkus: skusOf(upstream),
    relationGoodsSn: isMatchGoodsSn ? upstream.goodsSn : barCodesText(upstream.goodsSkus),
    related: undefined,
  }
}

/** The row as one of the company's goods. Edited prices were meant for another, and go. */
export function asCompanyGoods(row: ImportRow, goods: CompanyGoods, isMatchGoodsSn: boolean) {
  const takesPrices = row.group === 'addGoods' || row.group === 'relatedGoods'
  const resetsBarCodes = row.group === 'addGoods' && !isMatchGoodsSn
  const goodsSkus = row.goodsSkus.map((sku) => ({
    ...sku,
    updateSkuFactoryPrice: undefined,
    updateSkuSalePrice: undefined,
    ...(resetsBarCodes && { barCode: sku.upstreamGoodsSkuBarCode }),
    ...(takesPrices && {
      skuFactoryPrice: toNumber(product(goods.factoryPrice, sku.rate)),
      skuSalePrice: toNumber(product(goods.tradePrice, sku.rate)),
    }),
  }))
  const relationGoodsSn = isMatchGoodsSn ? goods.goodsSn : goods.barCode || '/'
  return { goodsSkus, relationGoodsSn, related: goods }
}

/** What is related comes in as that goods, and all else as new goods. */
export function sortImportGoods(goodsList: UpstreamGoods[], isMatchGoodsSn: boolean): ImportRow[] {
  const rows = goodsList.map((upstream): ImportRow => {
    const { group, companyGoods: own } = upstream
    const row = { upstream, group, ...asNewGoods(upstream, isMatchGoodsSn) }
    const isRelated = group === 'relatedGoods' || group === 'disabledRelatedGoods'
    if (!own || !isRelated) return row
    const importType = group === 'relatedGoods' ? association.val : enable.val
    return { ...row, ...asCompanyGoods(row, own, isMatchGoodsSn), importType }
  })
  return IMPORT_GROUPS.flatMap((group) => rows.filter((row) => row.group === group))
}

/** A back end that calls every number taken must not keep the screen waiting. */
const MOST_ROUNDS = 20

/**
 * Appends "_1" to each row's number for as long as the company has goods of that number. A related
 * row is spared, since its number names the goods that it is linked to.
 */
export async function renumber(
  rows: ImportRow[],
  numbers: string[],
  findTaken: (numbers: string[]) => Promise<string[]>,
): Promise<void> {
  let asked = numbers
  for (let round = 0; round < MOST_ROUNDS && asked.length > 0; round++) {
    const taken = new Set(await findTaken(asked))
    asked = rows
      .filter((row) => row.group !== 'relatedGoods' && taken.has(row.relationGoodsSn))
      .map((row) => (row.relationGoodsSn += '_1'))
  }
}

export const isEdited = (sku: ImportSku) =>
  (sku.updateSkuFactoryPrice ?? sku.skuFactoryPrice) !== sku.skuFactoryPrice ||
  (sku.updateSkuSalePrice ?? sku.skuSalePrice) !== sku.skuSalePrice

export const isCounted = (row: ImportRow) => row.importType !== not.val
export const isNew = (row: ImportRow) => row.importType === add.val

export function importTotals(
  rows: ImportRow[],
  order: { otherCost?: number; discountPrice?: number },
  places: number,
) {
  const counted = rows.filter(isCounted)
  const added = counted.filter((row) => row.group === 'addGoods').length
  const exceptional = counted.filter((row) => row.group !== 'relatedGoods').length - added
  const goodsAmount = roundHalfUp(
    sumBy(counted, (row) => row.upstream.totalSkuTrueAmount),
    places,
  )
  return {
    countText: [
      `尝试收藏${counted.length}个商品`,
      added > 0 && `${added}个商品新增`,
      exceptional > 0 && `${exceptional}个商品异常`,
    ]
      .filter(Boolean)
      .join(','),
    quantity: toNumber(sumBy(counted, (row) => row.upstream.totalSkuQuantity)),
    goodsAmount,
    orderAmount: toNumber(sum([goodsAmount, order.otherCost, -(order.discountPrice ?? 0)])),
  }
}

export function goodsToImport(rows: ImportRow[], isMatchGoodsSn: boolean): GoodsToImport[] {
  return rows.filter(isCounted).map((row) => {
    const { goodsSn, goodsName } = row.upstream
    return {
      goodsSn,
      goodsName,
      importType: row.importType,
      relationGoodsSn: row.related?.goodsSn ?? (isMatchGoodsSn ? row.relationGoodsSn : goodsSn),
      skus: row.goodsSkus.map((sku) => ({
        unitId: sku.unitId,
        barCode: sku.barCode,
        updateSkuFactoryPrice: changed(sku.updateSkuFactoryPrice, sku.skuFactoryPrice),
        updateSkuSalePrice: changed(sku.updateSkuSalePrice, sku.skuSalePrice),
      })),
    }
  })
}

const changed = (edited: number | undefined, own: number) => (edited === own ? undefined : edited)

const mainOf = (row: ImportRow) => row.goodsSkus.findLast((sku) => sku.main === 1)
const othersOf = (row: ImportRow) => row.goodsSkus.filter((sku) => sku.main !== 1)

/** The supplier's number of the goods, or its barcodes, a line each. */
export function goodsSnLines(row: ImportRow, isMatchGoodsSn: boolean): string[] {
  if (isMatchGoodsSn) return [row.upstream.goodsSn]
  return [mainOf(row), ...othersOf(row)].flatMap((sku) => sku?.barCode || [])
}

/** Empty while no barcode of the row is on one of the company's goods. */
export function barCodeRepeatedText({ goodsSkus }: ImportRow): string {
  const colliding = new Map<string, { goodsName: string; barCodes: string[] }>()
  for (const { barCode, skuBarCodeRepeatSku: other } of goodsSkus) {
    if (!barCode || !other?.barCode) continue
    const barCodes = [...(colliding.get(other.goodsSn)?.barCodes ?? []), barCode]
    colliding.set(other.goodsSn, { goodsName: other.goodsName, barCodes })
  }
  if (colliding.size === 0) return ''
  const own = goodsSkus.filter((sku) => sku.barCode && sku.skuBarCodeRepeatSku?.barCode)
  const others = [...colliding.values()].map(
    (one) => `${one.goodsName}:${one.barCodes.join('、')};`,
  )
  return `该商品条码(${own.map((sku) => sku.barCode).join(',')})和现有商品条码(${others.join('')})冲突，如果是同一商品请选择关联系统商品，否则确认导入后将清空原商品条码。`
}

export function goodsItemTotalQuantity(row: ImportRow): string {
  const unit = row.goodsSkus.at(-1)?.mainUnitName ?? ''
  const total = sumBy(row.goodsSkus, (sku) => product(sku.skuQuantity, sku.rate))
  const rates = othersOf(row).map((sku) => `1${sku.unitName}=${sku.rate}${unit}`)
  return `商品总数:${total}${unit}${rates.length > 0 ? ` (${rates.join(',')})` : ''}`
}

/** Purchase and sale price. The first is unknown to a user who may not see it, and is left out. */
export function updatePriceText(row: ImportRow, seesPurchasePrice: boolean): string {
  if (!row.goodsSkus.some(isEdited)) return ''
  const main = mainOf(row)
  if (!main || othersOf(row).length > 0) return '已设置多单位价格'
  const salePrice = main.updateSkuSalePrice ?? main.skuSalePrice
  if (!seesPurchasePrice) return String(salePrice)
  return `${main.updateSkuFactoryPrice ?? main.skuFactoryPrice}/${salePrice}`
}
