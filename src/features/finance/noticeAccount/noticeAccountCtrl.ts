/*
 * Runs the page on which a user connects WeChat to hear notices. It loads a temporary QR code,
 * saves the picture of it to the album and offers to open WeChat for scanning. Beside that it
 * notes, on entering, whether a receiver is still lacking.
 */
import { accepted, diraServices, type Envelope, StatusCode } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showConfirm, toastShow, useLoad, useScreen } from '@/foundation/platform'
import { pluginMessage, pluginProxy } from '@/foundation/plugins'
import { checkPermission } from '@/foundation/services'
import { openLink } from '@/foundation/services/links/links'
import { renderHtmlToCanvas } from '@/foundation/services/pictures/snapshot'

const quietly = { ignoreError: true }

async function getTemporaryCode(): Promise<string> {
  const address = `${ServerConfig.cloudServer}/push/wechat/zel/getTemporaryQRcodeTicket.ac`
  const reply = await diraServices.fullPathPostEncode<Envelope<{ url?: string } | null>>(
    address,
    {},
    quietly,
  )
  // A reply without an address gives an empty string, so the page must be ready for a code that
  // has none.
  return accepted(reply)?.url ?? ''
}

const lacksReceiver = remembered('isShowOpenWeChatNotification', { for: 'user', as: ['1', '0'] })

/** Notes on the device whether the user still lacks a WeChat account that hears her notices. */
async function noteWechatReceiver(): Promise<void> {
  const address = `${ServerConfig.cloudServer}/push/wx/user/zel/getWechatUser.ac`
  const reply = await diraServices.fullPathHttpPost<Envelope<unknown[] | null>>(
    address,
    {},
    quietly,
  )
  // True only for a successful reply with an empty list. A failed status or a null list gives
  // false, so an unclear answer does not claim that a receiver is lacking.
  lacksReceiver.value = reply.statusCode === StatusCode.success && reply.object?.length === 0
}

export function useNoticeAccount() {
  const screen = useScreen()
  const code = useLoad(getTemporaryCode)
  // The code is temporary, so coming back to the screen fetches a fresh one.
  screen.onReturn(code.reload)
  // The note is a side matter: a failed request is dropped and the remembered value stays as it
  // was.
  screen.onEnter(() => noteWechatReceiver().catch(() => undefined))

  async function saveToLocal(picture: HTMLElement | null) {
    const { album } = pluginProxy
    // Without a picture, an album plugin or the permission it ends here, with no message from this
    // function.
    if (!picture || !album || !(await checkPermission('BASE64_TO_GALLERY'))) return
    try {
      await album.saveImage((await renderHtmlToCanvas(picture)).toDataURL('image/png'))
    } catch (error) {
      // Returning here keeps the success toast and the offer below from following a failed save.
      return toastShow(pluginMessage(error) || '图片保存失败')
    }
    toastShow('图片已成功保存在相册中！', { duration: 'short' })
    const question = '打开微信扫一扫，点击右上角“相册”选图扫码！'
    // Saving takes time and the user may have left, so the question is put only while the screen
    // is still shown.
    const goesOn = screen.isShown.value && (await showConfirm(question, { title: '打开微信' }))
    if (goesOn) await openLink('weixin://')
  }

  return { code, saveToLocal }
}
