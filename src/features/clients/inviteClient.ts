/*
 * Builds a mini-program card that invites one client to follow the shop and hands it to
 * `sendCard`. A client without a usable number is turned towards the edit page instead. Otherwise
 * the signed parameters are fetched first, then the cover is drawn, and the card goes out only
 * when both are there.
 */
import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { shownNumber } from '@/foundation/core/text/phoneNumbers'
import { checkRight, go, showConfirm, toastShow, whileHere } from '@/foundation/platform'
import { drawUnseen, getBase64InHtml2canvas } from '@/foundation/services/pictures/snapshot'
import { getMiniProgramCover } from '@/foundation/services/sharing/miniPrograms'
import { sendCard } from '@/foundation/services/sharing/shopCards'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { invitateClientAttention } from './followApi'
import type { Client } from './types'

async function writeTavrelShareCanvas(clientName: string): Promise<string> {
  // Imported on demand, so the cover component is loaded only once an invitation is really made.
  const { default: InvitationCover } = await import('./parts/InvitationCover.vue')
  const comName = AppContext.mainCompany?.comName ?? ''
  return drawUnseen(InvitationCover, { comName, clientName }, (element) =>
    getBase64InHtml2canvas(element, 2, 0.9),
  )
}

/** Sends her the card with which she follows the shop. It needs her number. */
export async function inviteClient(
  client: Pick<Client, 'id' | 'clientName' | 'cellphone'>,
): Promise<void> {
  const { id, clientName, cellphone } = client
  if (!shownNumber(cellphone)) {
    const message = '当前客户未填写手机号，无法邀请客户关注。请先补充有效手机号。'
    const buttons = ['关闭', '去补充'] as const
    if (!(await showConfirm(message, { title: '温馨提示', buttons }))) return
    const refusal = { toast: '权限不足，请联系贵公司负责人授权' }
    if (checkRight('clientEdit', refusal)) await go(industryRouter.clientEdit, { id })
    // The invitation ends here even after a visit to the edit page; it has to be started again
    // with the new number.
    return
  }

  const { shareDate, sign } = await whileHere(invitateClientAttention(id))
  const thumb = await whileHere(writeTavrelShareCanvas(clientName).then(getMiniProgramCover))
  // The signature is already fetched by now, but without a cover the card is not sent.
  if (!thumb) return toastShow('获取封面图片失败，请重试')
  const title = `${AppContext.mainCompany?.comName ?? ''}邀请您关注，请接受`
  const cid = AppContext.mainUserConfig?.cid ?? 0
  await sendCard({
    title,
    description: title,
    thumb,
    userName: ServerConfig.TavrelserviceAssistant,
    path: `pages/ticket/index?cid=${cid}&clientId=${id}&type=appShare&shareDate=${shareDate}&sign=${sign}`,
  })
}
