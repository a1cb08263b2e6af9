/*
 * Merges three states of a goods item, as stored now, as opened and as edited, into the one to
 * save. Settings, SKUs, units and sale prices are laid part by part with one shared helper, which
 * is asked once at the end.
 */
import { keepBothInParts } from '@/foundation/platform'
import type { CommoditySave } from '../types'

/**
 * Fields that are changed as a pair. Taking one from the user and its partner from a colleague
 * could give a combination that neither of them chose.
 */
const TOGETHER = [
  ['minimum', 'restrictionQuantity'],
  ['visibleLevel', 'clientItemIdList'],
  ['deliveryFeeTempletId', 'isDeliveryFee'],
] as const

/**
 * The client ids lie outside `commodityVO`; they are put beside `visibleLevel` here so that both
 * can form a pair.
 */
const settingsOf = ({ commodityVO, clientItemIdList }: CommoditySave) => ({
  ...commodityVO,
  clientItemIdList,
})

/** Each change gives a SKU another version, which says nothing of what was changed. */
const skusOf = ({ commoditySkuList }: CommoditySave) =>
  commoditySkuList.map(({ optimisticLockVersion, ...sku }) => sku)

/** A colleague may have changed the goods item in the shop since it was opened. */
export async function keepBothCommodities(
  stored: CommoditySave,
  opened: CommoditySave,
  edited: CommoditySave,
): Promise<CommoditySave> {
  const { lay, layRows, ask } = keepBothInParts()
  const { clientItemIdList, ...commodityVO } = lay(
    settingsOf(stored),
    settingsOf(opened),
    settingsOf(edited),
    TOGETHER,
    opened,
  )
  const skus = layRows(
    skusOf(stored),
    skusOf(opened),
    skusOf(edited),
    ({ id }) => String(id),
    opened.commoditySkuList,
  )
  // SKUs start from the stored rows, so their versions are the current ones, and a SKU that is no
  // longer stored does not come back.
  const whole = {
    commodityVO,
    clientItemIdList,
    unitList: layRows(stored.unitList, opened.unitList, edited.unitList, ({ unitId }) =>
      String(unitId),
    ),
    commoditySkuList: stored.commoditySkuList.map((sku) => ({
      ...sku,
      ...skus.find(({ id }) => id === sku.id),
    })),
    commodityOnSalePriceList: layRows(
      stored.commodityOnSalePriceList,
      opened.commodityOnSalePriceList,
      edited.commodityOnSalePriceList,
      ({ goodsId, unitId }) => `${goodsId}/${unitId ?? ''}`,
    ),
  }
  await ask()
  return whole
}
