import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { diraServices, StatusCode, type Envelope } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import { checkRight, currentState, openDialog } from '@/foundation/platform'
import ClosableBox from '@/foundation/widgets/notices/ClosableBox.vue'

/** Whether the company has authorised the maker to send through its official account. */
export async function getWechatPlatformAuthorizedInfo(): Promise<boolean> {
  const reply = await diraServices
    .post<Envelope<{ unauthorized?: number } | null>>(
      '/admin/inner/wechat/componentAuthInfo/getAuthInfo.ac',
      undefined,
      { ignoreError: true },
    )
    .catch(() => undefined)
  return reply?.statusCode === StatusCode.success && reply.object?.unauthorized === 0
}

/** A coupon in one of these states sends no more notices. */
const CLOSED_COUPON = [2, 5]

/** A tap on a coupon's notice button. Answers whether the editor may go on with it. @awaitsCaller */
export function officialPublicAccount(editor: {
  isAuthorized: boolean
  couponStatus?: number
  openAuthorization(): unknown
}): boolean {
  const { isAuthorized, couponStatus = 0 } = editor
  if (isAuthorized && CLOSED_COUPON.includes(couponStatus)) return false
  if (!checkRight('marketingManagementEdit', { toast: RIGHT_REFUSED })) return false
  if (!isAuthorized) editor.openAuthorization()
  const [step, label] = isAuthorized ? [3, '点击开关'] : [2, '点击【去授权】']
  setLog(currentState(), `brdCouponEditPage-clickNoticeServeButton-${step}`, label)
  return true
}

/** Answers true when confirmed, false when cancelled, and nothing for the close mark. @awaitsCaller */
export async function unitedConfirmPopup(popup: {
  title?: string
  hideTitle?: boolean
  desc: string
  confirmText: string
  cancelText?: string
}): Promise<boolean | undefined> {
  const button = await openDialog(ClosableBox, {
    title: popup.hideTitle ? '' : popup.title || '提示',
    message: popup.desc,
    buttons: [popup.cancelText || '取消', popup.confirmText],
  })
  return button ? button === 2 : undefined
}
