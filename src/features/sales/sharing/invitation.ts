import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { checkRight, go, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { drawUnseen, renderHtmlToCanvas } from '@/foundation/services/pictures/snapshot'
import { getMiniProgramCover } from '@/foundation/services/sharing/miniPrograms'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { invitateClientAttention } from './api'
import { sendCard, shareTavrelOrderDetail } from './orderCards'
import type { SharedOrder } from './types'

const TITLE = { title: '温馨提示' }

async function writeTavrelShareCanvas(clientName: string): Promise<string> {
  const { default: InvitationCover } = await import('./InvitationCover.vue')
  const comName = AppContext.mainCompany?.comName ?? ''
  return drawUnseen(InvitationCover, { comName, clientName }, async (element) =>
    (await renderHtmlToCanvas(element)).toDataURL('image/png', 1),
  )
}

/** Invites the order's client to follow the shop. */
export async function memberClient(order: SharedOrder): Promise<void> {
  const { clientId, clientName, cellPhone } = order.detail.order
  if (!clientName || !clientId) {
    const message = '温馨提示匿名客户无法邀请关注，请选择分享单据！'
    const sharesOrder = await showConfirm(message, { ...TITLE, buttons: ['关闭', '分享单据'] })
    return sharesOrder ? shareTavrelOrderDetail(order) : undefined
  }
  if (!cellPhone) {
    const message = '当前客户未填写手机号，无法邀请客户关注。请先补充有效手机号。'
    if (!(await showConfirm(message, { ...TITLE, buttons: ['关闭', '去补充'] }))) return
    if (checkRight('clientEdit')) await go(industryRouter.clientEdit, { id: clientId })
    return
  }

  const { shareDate, sign } = await withSpinner(invitateClientAttention(clientId))
  const thumb = await withSpinner(writeTavrelShareCanvas(clientName).then(getMiniProgramCover))
  if (!thumb) return toastShow('获取封面图片失败，请重试')
  const title = `${AppContext.mainCompany?.comName ?? ''}邀请您关注，请接受`
  const cid = AppContext.mainUserConfig?.cid ?? 0
  await sendCard({
    title,
    description: title,
    thumb,
    userName: ServerConfig.TavrelserviceAssistant,
    path: `pages/ticket/index?cid=${cid}&clientId=${clientId}&type=appShare&shareDate=${shareDate}&sign=${sign}`,
  })
}
