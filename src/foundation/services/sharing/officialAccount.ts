import { ref, shallowRef } from 'vue'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { diraServices, ifAccepted, unlessFailed, type Envelope } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { setAliLog, setLog, umengOnEventWithLabel } from '@/foundation/core/log'
import { checkRight, currentState, go, offered, openDialog } from '@/foundation/platform'
import ClosableBox from '@/foundation/widgets/notices/ClosableBox.vue'

/** What the cloud knows of the company's official account. Only 0 means that it is authorised. */
export interface PlatformInfo {
  unauthorized?: number | null
  nickName?: string | null
  headImg?: string | null
  principalName?: string | null
}

/** `unknown` stands for a request that failed. The values are kept on the device. */
export const AccountState = { unknown: 0, unauthorized: 1, authorized: 2 } as const
type AccountState = (typeof AccountState)[keyof typeof AccountState]

/** What the account's own room shows over any screen. Each ends when it is closed. */
export interface OfficialAccountPopups {
  /** Asks to authorise the account, or says that it is authorised. `authorize` is its button. */
  openAuthorization(authorize?: () => Promise<void>): Promise<void>
  /**
   * The code with which somebody becomes a fan. `client`: it is meant for the one client on the
   * screen, and has one button.
   */
  openInvitation(audience?: 'client' | 'everybody'): Promise<void>
  openAfterAuthorization(): Promise<void>
}

const popups = async () => offered('officialAccountPopups')[0]?.()

export const openAuthorizationPrompt = async (authorize?: () => Promise<void>) =>
  (await popups())?.openAuthorization(authorize)

export const inviteToFollow = async (audience?: 'client' | 'everybody') =>
  (await popups())?.openInvitation(audience)

async function getAuthInfo(): Promise<PlatformInfo> {
  const reply = await diraServices.post<Envelope<PlatformInfo | null>>(
    '/admin/inner/wechat/componentAuthInfo/getAuthInfo.ac',
    undefined,
    { ignoreError: true },
  )
  return ifAccepted(reply) ?? {}
}

/**
 * Whether the company has authorised the maker to send through its official account. It fails when
 * that cannot be found out: a lost connection is no missing authorisation.
 */
export const getWechatPlatformAuthorizedInfo = async () => (await getAuthInfo()).unauthorized === 0

/** The account's state for a screen, which asks for it whenever it may have changed. */
export function useOfficialAccount() {
  const currentState = ref<AccountState>()
  const platformInfo = shallowRef<PlatformInfo>()

  const lastState = remembered('wechatPlatformBeforeStatus', { for: 'company' })

  /** The first time that it finds the account newly authorised, it says what that is good for. */
  async function getCurrentState(): Promise<AccountState> {
    const info = await unlessFailed(getAuthInfo())
    const known = info?.unauthorized === 0 ? AccountState.authorized : AccountState.unauthorized
    const state = info ? known : AccountState.unknown
    currentState.value = state
    platformInfo.value = info ?? platformInfo.value

    const before = Number(lastState.value ?? NaN)
    lastState.value = String(state)
    if (state === AccountState.authorized && before === AccountState.unauthorized) {
      void popups().then((opened) => opened?.openAfterAuthorization())
    }
    return state
  }

  /** Invites a client. An account that is not authorised has nothing to invite her to. */
  const inviteFocus = () =>
    currentState.value === undefined || currentState.value === AccountState.authorized
      ? inviteToFollow('client')
      : openAuthorizationPrompt()

  return { currentState, platformInfo, getCurrentState, inviteFocus }
}

/** The button "授权公众号", wherever it stands. */
export async function authorizeService(): Promise<void> {
  if (!checkRight('marketingManagementEdit')) return
  const state = currentState() ?? ''
  setAliLog(state, 'popup_authorize_service')
  umengOnEventWithLabel(`popup_authorize_service_${state}`, '点击【授权公众号】')
  await go('eventmenu.authorizationProcess')
}

/** A coupon in one of these states sends no more notices. */
const CLOSED_COUPON = [2, 5]

/** A tap on a coupon's notice button. Answers whether the editor may go on with it. */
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

/** Answers true when confirmed, false when cancelled, and nothing for the close mark. */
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
