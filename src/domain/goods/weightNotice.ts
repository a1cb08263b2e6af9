import { openDialog } from '@/foundation/platform'
import WeightNoticeBox, { type WeightNotice } from './parts/WeightNotice.vue'

/**
 * A freight template by weight delivers goods without a weight for nothing. Answers whether the user
 * goes on all the same.
 */
export const confirmFreeOfFreight = async (notice: WeightNotice) =>
  (await openDialog(WeightNoticeBox, notice)) ?? false

/** The same for one goods item, of which perhaps only some SKUs have no weight. */
export const confirmOneFreeOfFreight = (concernsSkus: boolean) =>
  confirmFreeOfFreight({
    text: concernsSkus
      ? '存在单品未录入重量数据，继续应用重量运费模板该单品的订单'
      : '该商品未录入重量数据，继续应用重量运费模板该商品的订单',
  })
