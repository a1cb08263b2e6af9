import { getStorehousesOfShops } from '@/domain/company/api'
import { RequestError, type SaveTicket, unlessFailed } from '@/foundation/core/http'
import { markStale } from '@/foundation/platform'
import { copyCount, getCount, startCount } from '../api'
import { dropScans, findScans } from '../offline/scanBuffer'
import type { CountEditParams } from '../additions'
import { COUNT_STATUS } from '../types'

/** What a count left that she never saved. It may be booked: its answer can be lost with the app. */
async function findLeftScans() {
  const scans = await findScans()
  const [first] = scans
  const left = first && (await unlessFailed(getCount(first.orderNo)))
  if (!first || left?.header.status !== COUNT_STATUS.committed) return scans
  dropScans(first.orderNo).catch(() => undefined)
  return []
}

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
    const [count, keptScans] = await Promise.all([
      opened,
      orderNo ? findScans(orderNo) : findLeftScans(),
    ])
    return { ...count, storehouses, keptScans, isNew: !orderNo, firstGoodsSn: goods?.goodsSn }
  }
}

export type Opening = Awaited<ReturnType<ReturnType<typeof countOpener>>>
