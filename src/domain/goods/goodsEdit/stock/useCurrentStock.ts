import { computed, reactive } from 'vue'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { cut, toNumber } from '@/foundation/core/numbers/exact'
import { getStorehouses } from '@/domain/company/api'
import { defineWindow, toastShow, useLoad } from '@/foundation/platform'
import { correctStock, mayCorrectStock, startCorrection } from '../../pickers/stock'
import { type GoodsDraft, skusOf } from '../../rules/draft/goodsDraft'
import { toGoodsSpuInfo } from '../../rules/draft/goodsRecord'
import { totalOf } from '../../rules/stock/openingStock'
import { idsOf } from '../../rules/draft/skuMatrix'
import { getSpuStock } from '../../api/stock'
import type { GoodsEditor } from '../editor'

const correctSkus = defineWindow(() => import('./SkuCorrectionWindow.vue'))

/** Which SKUs it has. One that took over the number of a removed one is not the same. */
const skuSetOf = (draft: GoodsDraft) =>
  JSON.stringify(
    skusOf(draft)
      .map((sku) => `${sku.goodsSn} ${idsOf(sku)}`)
      .sort(),
  )

/** A count is booked at once, and what it brings is worth the purchase price that is stored. */
const purchasePricesOf = (draft: GoodsDraft) =>
  toGoodsSpuInfo(draft, [])
    .goodsSkuInsertDTOList.map(({ goodModel, unitList }) => {
      return `${goodModel.goodsSn} ${toNumber(unitList[0]?.factoryPrice)}`
    })
    .sort()
    .join()

/** Of all SKUs, in the warehouses that a correction lists. */
async function readTotal(spuId: number): Promise<number> {
  const [storehouses, skus] = await Promise.all([getStorehouses(), getSpuStock(spuId)])
  const listed = new Set(storehouses.map(({ id }) => id))
  const stock = skus.flatMap((sku) => sku.goodsStoredVOList)
  return totalOf(stock.filter(({ storehouseId }) => listed.has(storehouseId)))
}

/** The stock of a stored goods item, and its correction. */
export function useCurrentStock(editor: GoodsEditor) {
  const { data, failure, reload } = useLoad(
    async () => (editor.stored?.spuId ? readTotal(editor.stored.spuId) : 0),
    // A colleague's changes that are taken in may bring further SKUs.
    { query: () => editor.stored },
  )
  /** Figures for many SKUs are too much work to lose by one "不保存". */
  const typed = reactive(new Map<string, number | null>())

  const unitName = () => editor.stored?.unitList[0]?.unitName ?? ''

  const stockText = computed(() => {
    if (data.value === undefined) return failure.value ? '加载失败' : '…'
    return `${cut(data.value, ServerConfig.quantityPrecision)} ${unitName()}`
  })

  async function clickAdjustStore(): Promise<void> {
    const { draft, stored } = editor
    if (!stored || !mayCorrectStock()) return
    if (skuSetOf(draft) !== skuSetOf(stored)) {
      return toastShow('选择规格信息发生了变化，请先保存商品，再调整库存')
    }
    if (purchasePricesOf(draft) !== purchasePricesOf(stored)) {
      return toastShow('采购价发生了变化，请先保存商品，再调整库存')
    }
    const { spuId = 0 } = stored
    if (draft.multSpecIsOpen) {
      const goodsSns = skusOf(stored).map((sku) => sku.goodsSn)
      const correction = { ...(await startCorrection(spuId, goodsSns)), typed }
      await correctSkus({ draft, correction, unitName: unitName() })
    } else await correctStock({ spuId, goodsSn: stored.single.goodsSn, unitName: unitName() })
    await reload()
  }

  return { stockText, clickAdjustStore }
}
