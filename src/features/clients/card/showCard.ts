/*
 * Decides how a card is previewed, shown as a picture or shared, depending on the released version
 * of the company's own mini program. With no released version the public mini program takes its
 * place. Each function asks for that version first, since it settles the page path, the kind of
 * code and the way of sharing.
 */
import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, nextPaint, toastShow, whileHere } from '@/foundation/platform'
import { getBase64InHtml2canvas } from '@/foundation/services/pictures/snapshot'
import {
  getReleasedVersion,
  shareWechatExclusive,
} from '@/foundation/services/sharing/miniPrograms'
import { shareMiniProgram } from '@/foundation/services/sharing/shareLinks'
import { getCidZsmUrl } from '@/foundation/services/sharing/shopLinks'
import { handleOpenMiniProgram } from '@/foundation/services/sharing/wechat'
import type { UserCard } from './types'
import { cardPagePath, hasCardCodes } from '../rules/businessCard'

const showCardDetail = defineWindow(() => import('./CardWindow.vue'))

export async function previewCard(card: UserCard) {
  const released = await whileHere(getReleasedVersion())
  const path = cardPagePath(card, 'preview')
  // Three outcomes: no version opens the public program, a version without card codes goes to
  // sharing in WeChat, and one with them shows the window with the code.
  if (released === undefined) {
    return handleOpenMiniProgram({ path, userName: ServerConfig.publicMiniProgramKey })
  }
  if (!hasCardCodes(released)) return shareWechatExclusive(path)
  // Anywhere else it would cover the code in the screenshot.
  toastShow('截图进入微信查看/分享名片页面', { position: 'top' })
  return showCardDetail({ card, kind: 'deposit' })
}

export async function showCardPicture(card: UserCard) {
  const released = await whileHere(getReleasedVersion())
  // Unlike the preview, a missing version is no special case here: whatever `hasCardCodes` turns
  // down gets the 'common' code.
  return showCardDetail({ card, kind: hasCardCodes(released) ? 'deposit' : 'common' })
}

/** `face` becomes the picture in the chat. In her own mini program the user shares from its page. */
export async function shareCard(card: UserCard, face: HTMLElement) {
  if ((await whileHere(getReleasedVersion())) !== undefined) {
    return shareWechatExclusive(cardPagePath(card, 'preview'))
  }
  // The face must be painted before the snapshot below is taken of it.
  await nextPaint()
  const title = `这是${card.userName}的名片，欢迎查看`
  const wasSent = await shareMiniProgram({
    title,
    description: title,
    thumb: await whileHere(getBase64InHtml2canvas(face, 2, 0.9)),
    webpageUrl: getCidZsmUrl(AppContext.mainUserConfig?.cid ?? 0),
    userName: ServerConfig.publicMiniProgramKey,
    path: cardPagePath(card, 'share'),
  })
  // Only true and false are reported; any other answer stays silent.
  if (wasSent) toastShow('分享成功', { duration: 'short' })
  else if (wasSent === false) toastShow('分享失败，请检查是否安装微信或者是否开启手机存储权限')
}
