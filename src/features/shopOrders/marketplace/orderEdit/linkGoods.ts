/*
 * Lets the user pick an item of the company's own goods, shows it beside the shop's goods for
 * confirmation, and stores the pair. Cancelling the picker, declining the question or a refused
 * save ends the run before the order in memory is touched, so its lines change only once the link
 * is accepted.
 */
import { pickOneGoods } from '@/domain/goods/pickers/goods'
import { identified } from '@/foundation/core/http/identified'
import { showConfirm, toastShow } from '@/foundation/platform'
import { saveGoodsMap } from '../api'
import { agreed } from '../tellingRefusal'
import type { EshopOrder, EshopOrderLine } from '../types'

/**
 * Links a line's goods to a goods item of the company, for this shop and from now on. The order's
 * other lines of the same goods follow.
 */
export async function linkGoods(order: EshopOrder, line: EshopOrderLine): Promise<void> {
  const goods = await pickOneGoods({ selected: line.eshopGoodsMapVO?.innerGoodsKey })
  if (!goods) return
  const pair = [
    `商品名称：${goods.name}\n商品货号：${goods.goodsSn}`,
    `网店商品信息\n商品名称：${line.goodsName}\nsku：${line.skuProperties}`,
  ].join('\n\n')
  const options = { title: '关联内部商品信息', buttons: ['取消', '保存'] } as const
  if (!(await showConfirm(pair, options))) return

  const { thirdGoodsId, thirdGoodsSkuid } = line
  const eshopId = String(identified(order.eshopOrderVO, 'eshopId').eshopId)
  const map = { eshopId, innerGoodsKey: goods.goodsSn, thirdGoodsId, thirdGoodsSkuid }
  const refusal = (reason: string) => `${reason}\n请重新选择要关联的内部商品!`
  if (!(await agreed(saveGoodsMap(map), refusal))) return
  for (const other of order.eshopOrderDtVOList) {
    // Without a thirdGoodsId nothing counts as the same goods: two lines that both lack one would
    // otherwise match each other.
    const isSame =
      thirdGoodsId &&
      other.thirdGoodsId === thirdGoodsId &&
      other.thirdGoodsSkuid === thirdGoodsSkuid
    // The line itself is linked even without such an id. Matching lines share one `map` object,
    // not copies.
    if (other === line || isSame) other.eshopGoodsMapVO = map
  }
  toastShow('保存成功')
}
