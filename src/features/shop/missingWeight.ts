import { confirmFreeOfFreight } from '@/domain/goods/weightNotice'
import type { FormFields } from '@/foundation/core/http'
import { whileHere } from '@/foundation/platform'
import { getShopGoods } from './goodsApi'

/** Asks whether to go on when some of the goods have no weight. Answers true when all have one. */
export async function confirmMissingWeight(
  conditions: FormFields,
  goOn = '继续',
): Promise<boolean> {
  const { rows, records } = await whileHere(getShopGoods({ weightIsNull: 1, ...conditions }))
  if (rows.length === 0 || !records) return true
  return confirmFreeOfFreight({
    text: `${records}个商品未录入重量数据，继续应用重量运费模板该部分商品的订单`,
    names: rows.map(({ goodsName }) => goodsName),
    goOn,
  })
}
