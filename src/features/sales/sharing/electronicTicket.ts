import { unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, toastShow, whileHere } from '@/foundation/platform'
import { drawUnseen, getBase64InHtml2canvas } from '@/foundation/services/pictures/snapshot'
import { unitedGetShortUrl } from '@/foundation/services/sharing/miniPrograms'
import { OrderType } from '@/foundation/core/constants/orderType'
import { shareIdOf } from '../rules/sharing/orderLinks'
import { getOrderLink, getWxQrcodeImgBase64 } from './api'
import type { SharedOrder } from './types'

/** What opens the order: its short link, drawn as a QR code, or the picture of a mini-program code. */
export type TicketCode = { link: string } | { picture: string }

const openTicket = defineWindow(() => import('./TicketWindow.vue'))

/** The ticket asks for every order's link as for a sale's. */
const linkOf = ({ ordersSn }: SharedOrder) => getOrderLink({ ordersSn, type: OrderType.saleOrder })

async function getShortUrl(order: SharedOrder): Promise<TicketCode | undefined> {
  const { shareLink } = await whileHere(linkOf(order))
  const link = await unlessFailed(unitedGetShortUrl(shareLink))
  return link ? { link } : void toastShow('获取短链接出错')
}

async function getMiniProgramCode(order: SharedOrder): Promise<TicketCode | undefined> {
  const asked = linkOf(order).then(({ shareLink }) =>
    getWxQrcodeImgBase64({ ordersSn: order.ordersSn, uuid: shareIdOf(shareLink) }),
  )
  const picture = await whileHere(unlessFailed(asked))
  return picture ? { picture } : void toastShow('获取小程序码失败, 请重试')
}

/** A picture of the order with a code that opens it. */
export async function showTicketQrcode(order: SharedOrder): Promise<void> {
  const { shareElectronicTicket = 'web' } = ServerConfig.businessConfigValue
  const isWeb = !shareElectronicTicket || shareElectronicTicket === 'web'
  const code = await (isWeb ? getShortUrl(order) : getMiniProgramCode(order))
  if (!code) return
  const { default: OrderTicket } = await import('./OrderTicket.vue')
  const picture = await whileHere(
    drawUnseen(OrderTicket, { order, code }, (element) => getBase64InHtml2canvas(element)),
  )
  await openTicket({ picture })
}
