/*
 * Carries out what the user asks for on chosen orders and on goods items: navigation to the
 * clients, and viewing pictures. Each action ends in a toast when it has nothing to work with.
 */
import { getGoodsImgs, getSpuImgs } from '@/domain/goods/pictureApi'
import { pointOf } from '@/foundation/core/places/points'
import { toastShow, withSpinner } from '@/foundation/platform'
import { viewPictures } from '@/foundation/services'
import { navigateAlong } from '@/foundation/services/map/navigation'
import { SOURCE_TYPE } from '../../storeDocuments/types'
import type { OrderGoods, PickOrder } from '../types'

const MOST_STOPS = 14

export async function navigateToClients(orders: readonly PickOrder[]) {
  const ofClients = orders.filter(({ orderType }) => orderType !== SOURCE_TYPE.transfer)
  if (ofClients.length === 0) return toastShow('未选择单据, 请先选择可导航的单据!')
  // An order without a usable point or without an address is left out, and the limit below counts
  // what remains: 16 orders of which 3 lack a place give 13 stops and pass, while 15 complete ones
  // are refused.
  const stops = ofClients.flatMap(({ longitude, latitude, clientAddress: name }) => {
    const point = pointOf(longitude, latitude)
    return point && name ? { ...point, name } : []
  })
  if (stops.length === 0) return toastShow('所选单据对应客户无位置信息，请在客户信息中维护!')
  if (stops.length > MOST_STOPS) return toastShow(`最多支持${MOST_STOPS}个地址导航`)
  await navigateAlong(stops)
}

export async function showGoodImage({ skuProperty, spuId, goodId }: OrderGoods) {
  // The id and the request must be picked as a pair, since each request takes its own kind of id.
  const [id, getPictures] = skuProperty ? [spuId, getSpuImgs] : [goodId, getGoodsImgs]
  if (id === undefined) return
  const urls = await withSpinner(getPictures(id))
  await (urls.length > 0 ? viewPictures({ urls }) : toastShow('此商品暂无图片'))
}
