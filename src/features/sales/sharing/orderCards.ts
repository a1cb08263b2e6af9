import { AppContext } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow, whileHere } from '@/foundation/platform'
import { drawUnseen, renderHtmlToCanvas } from '@/foundation/services/pictures/snapshot'
import { shareWechatExclusive } from '@/foundation/services/sharing/miniPrograms'
import { sendCard } from '@/foundation/services/sharing/shopCards'
import { handleOpenMiniProgram } from '@/foundation/services/sharing/wechat'
import { orderPagePath, serviceCardPath } from '../rules/sharing/orderLinks'
import { getAppBySys, getOrderLink } from './api'
import type { SharedOrder } from './types'

const companyId = () => AppContext.mainUserConfig?.cid ?? 0

const asPicture = async (element: HTMLElement) =>
  (await renderHtmlToCanvas(element)).toDataURL('image/png', 1)

async function writeOrderShareCanvas(order: SharedOrder): Promise<string> {
  const { default: OrderCover } = await import('./OrderCover.vue')
  return drawUnseen(OrderCover, { order }, asPicture)
}

async function shareOrderCard(
  order: SharedOrder,
  userName: string,
  pathOf: typeof serviceCardPath,
): Promise<void> {
  const [thumb, link] = await whileHere(
    Promise.all([writeOrderShareCanvas(order), getOrderLink(order)]),
  )
  await sendCard({
    title: link.shareTitle ?? '',
    description: link.description ?? '',
    thumb,
    userName,
    path: pathOf(link.shareLink, companyId()),
  })
}

/** The order as a card of the maker's service mini program. */
export const shareTavrelOrderDetail = (order: SharedOrder) =>
  shareOrderCard(order, ServerConfig.TavrelserviceAssistant, serviceCardPath)

/** Opens the order in the company's own mini program, which offers to send it on. */
async function openInOwnMiniProgram(order: SharedOrder): Promise<void> {
  const { shareLink } = await whileHere(getOrderLink(order))
  await shareWechatExclusive(orderPagePath(shareLink, companyId(), { dialog: 'share' }))
}

/** With `isOwn` through the company's mini program, else as a card of the public one. */
export const shareGoodsMiniProgram = (order: SharedOrder, isOwn = false): Promise<void> =>
  isOwn
    ? openInOwnMiniProgram(order)
    : shareOrderCard(order, ServerConfig.publicMiniProgramKey, (link, cid) =>
        orderPagePath(link, cid),
      )

const sharesToWeCom = remembered('isDefaultShareWwx', { for: 'device', as: ['true', 'false'] })

/** WeCom takes no card from outside, so the mini program opens and sends it from there. */
export async function shareWwxSaleDetail(order: SharedOrder): Promise<void> {
  sharesToWeCom.value = true
  const userName = await whileHere(unlessFailed(getAppBySys()))
  if (!userName) return toastShow('分享失败！')
  const { shareLink } = await whileHere(getOrderLink(order))
  const path = orderPagePath(shareLink, companyId(), { dialog: 'share', shareType: 'wwx' })
  await handleOpenMiniProgram({ userName, path })
}
