import { getStorehousesOfShops } from '@/domain/company/api'
import { RequestError, type SaveTicket } from '@/foundation/core/http'
import { markStale } from '@/foundation/platform'
import { copyCount, getCount, startCount } from '../api'
import { findScans } from '../offline/scanBuffer'
import type { CountEditParams } from '../additions'

/** Gives the function that opens the count. Asked again after a failure, it makes no second copy. */
export function countOpener({ orderNo, goods }: CountEditParams, ticket: SaveTicket) {
  return async () => {
    const storehouses = await getStorehousesOfShops()
    if (!orderNo && goods?.order?.orderFrom) {
      orderNo = await copyCount(goods.order, ticket)
      markStale('documents')
    }
    const offered = storehouses.filter(({ status }) => status === 1)
    const first = offered.find(({ id }) => id === goods?.storehouseId) ?? offered[0]
    const opened = orderNo ? getCount(orderNo) : first && startCount(first.id)
    if (!opened) throw new RequestError('refused', { message: '无有效仓库' })
    const [count, keptScans] = await Promise.all([opened, findScans(orderNo)])
    return { ...count, storehouses, keptScans, isNew: !orderNo, firstGoodsSn: goods?.goodsSn }
  }
}

export type Opening = Awaited<ReturnType<ReturnType<typeof countOpener>>>
