import { keepBothInParts } from '@/foundation/platform'
import { withUnitRates } from '../rules/editing/mainUnit'
import { linkedRows, withSkus } from '../rules/editing/rowLinks'
import { storedPartsOf } from '../rules/linking'
import { isSameSku, sharedPrices } from '../rules/skus'
import type { ImportItem, ImportSku, ImportUnitRelation, MatchedGoods, SkuPrices } from '../types'

type Figures = Partial<SkuPrices & Pick<ImportSku, 'barCode'>>

const figuresOf = ({
  factoryPrice,
  tradePrice,
  lowestTradePrice,
  barCode,
}: ImportSku): Figures => ({
  factoryPrice,
  tradePrice,
  lowestTradePrice,
  barCode,
})

const stepOf = ({ unitFrom, unitTo, rate }: ImportUnitRelation) => ({ unitFrom, unitTo, rate })

/**
 * What the import has brought, laid over the company's goods item as it is `now`: since it was linked,
 * a colleague may have corrected its prices, barcodes and rates.
 */
export async function keepBothGoods(item: ImportItem, now: MatchedGoods): Promise<ImportItem> {
  const { relationGoodsList: opened, relatedGoodsUnitRelatedList: openedSteps } = item
  const { skuList: stored, goodsUnitRelatedList: storedSteps } = storedPartsOf(now)
  const { lay, layRows, ask } = keepBothInParts()

  const steps = layRows(
    storedSteps.map(stepOf),
    openedSteps.map(stepOf),
    item.goodsUnitRelatedList.map(stepOf),
    ({ unitFrom }) => String(unitFrom),
    openedSteps,
  )
  const rateOf = (unitId?: number) => stored.find((sku) => sku.unitId === unitId)?.rate
  const unitInfoList = withUnitRates(
    item.unitInfoList.map((unit) => ({ ...unit, rate: rateOf(unit.unitId) || unit.rate })),
    steps,
  )

  const find = (skus: readonly ImportSku[], sku: ImportSku) =>
    skus.find((one) => isSameSku(one, sku))
  /** A new SKU costs what the others do in its unit, where they share their prices. */
  function figuresIn(skus: readonly ImportSku[], sku: ImportSku): Figures {
    const known = find(skus, sku)
    if (known) return figuresOf(known)
    return item.skuPriceEnable ? {} : sharedPrices(skus, sku.unitId)
  }
  /** What a colleague has removed comes back only with a row that stands for it. */
  const isKept = (sku: ImportSku) =>
    !find(opened, sku) || find(stored, sku) || find(linkedRows(item), sku)
  const skuList = item.skuList.filter(isKept).map((sku): ImportSku => {
    const theirs = figuresIn([...stored, ...opened], sku)
    const rate = unitInfoList.find(({ unitId }) => unitId === sku.unitId)?.rate ?? sku.rate
    const form = find(opened, sku)
    return { ...sku, ...lay(theirs, figuresIn(opened, sku), figuresOf(sku), [], form), rate }
  })
  await ask()
  return withSkus({ ...item, unitInfoList, goodsUnitRelatedList: steps }, skuList)
}
