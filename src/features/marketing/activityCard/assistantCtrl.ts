/*
 * Decides whether an order offers the activity assistant card and drives that card. `useOffer`
 * asks the company's setting on entry and on every return; `useAssistant` loads what is known of
 * the client and builds the list of actions. Both touch the official account's state early, so
 * that it is likely to be known by the time someone is invited to follow. The actions read the
 * loaded info when tapped, and have to do without it if it could not be read.
 */
import { lruPersistCache } from '@/foundation/core/lruPersistCache'
import { AppContext, RETAIL } from '@/foundation/core/appContext'
import { getCompanyConfigByKey } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import { currentState, go, checkRight, useLoad, useScreen, useWindow } from '@/foundation/platform'
import { openDeposit } from '@/features/clients/pickers/money'
import { shareMemberCard } from '@/features/clients/memberCardSharing'
import {
  AccountState,
  authorizeService,
  inviteToFollow,
  openAuthorizationPrompt,
  useOfficialAccount,
} from '@/foundation/services/sharing/officialAccount'
import { couponSending } from '../coupons/sending/giveCoupons'
import { getActivityAssistantInfo } from './api'
import { openShopSharing } from './shareShop'

const CONFIG_KEY = 'activityAssistant'
const SOURCE = '--来源：开单后、历史单据列表打开、其他--'

/**
 * Puts the common source text before the label, and the action into the event's name: "open" gives
 * `activity_assistant_card_open`.
 */
const log = (action: string, label: string) =>
  setLog(currentState(), `activity_assistant_card_${action}`, SOURCE + label)

/** Until the company decides, only retailers have it. Nothing when it cannot be asked. */
async function isOffered(): Promise<boolean | undefined> {
  // A failed request and a reply for another key both end as undefined, which the caller takes as
  // "not known" rather than as a no.
  const entry = await unlessFailed(getCompanyConfigByKey(CONFIG_KEY))
  if (entry?.configKey !== CONFIG_KEY) return undefined
  const value = entry.configValue
  // A value that is set decides alone: "1" or the number 1 offers the card, the text "0" does not.
  // An empty or missing value leaves it to the industry.
  return value ? String(value) === '1' : AppContext.industryAttributeType === RETAIL
}

/** Whether the shown order offers the card. It is asked on every entry, as the setting may change. */
export function useOffer() {
  const screen = useScreen()
  const account = useOfficialAccount()
  // The last known answer, kept across reloads.
  let latest = false
  const offer = useLoad(async () => {
    // `??` replaces undefined but not false: after a yes, a failed request keeps the card, while a
    // real no removes it. Before any answer it is not offered.
    latest = (await isOffered()) ?? latest
    // Not awaited, so the offer does not wait for the account's state.
    if (latest) void account.getCurrentState()
    log('status', `活动助手出现：${latest ? '是' : '否'}`)
    return latest
  })
  // Repeats the question whenever the user comes back to the screen.
  screen.onReturn(offer.reload)
  return offer.data
}

export function useAssistant(clientId: number) {
  const screen = useScreen()
  const { dismiss } = useWindow()
  const account = useOfficialAccount()
  void account.getCurrentState()
  // She may have authorised it meanwhile.
  screen.onReturn(account.getCurrentState)
  // The card brings the user's QR code as it is now.
  lruPersistCache.remove('myQrCodeUrl')
  const load = useLoad(() => getActivityAssistantInfo(clientId))
  const { data: info } = load
  // A deposit or an edit of the client makes these stale, and the card then loads its info anew.
  screen.onStale(['clients', 'balances', 'ownAccount'], load.reload)

  // `without` is the text for a client without a member card, and also for info that has not
  // arrived or could not be read.
  const cardText = (without = '未领取') =>
    `${clientId}--电子会员卡：${info.value?.isReceiveMemberCard ? '已领取' : without}`
  // Logged during set-up without waiting for the load, so it does not reliably tell whether the
  // client has a member card.
  log('open', cardText('否'))

  function depositOrReceipt() {
    log('recharge', cardText())
    // Works before the info is there: the name is then empty and the balance undefined.
    const { clientName = '', balance } = info.value ?? {}
    return openDeposit({ id: clientId, clientName, balance })
  }

  function goClientDetail() {
    // The right is checked before logging, so a refused tap leaves no entry in the log.
    if (!checkRight('clientView', { toast: '无客户查看权限' })) return
    log('customer_detail', cardText())
    const lastBusinessTime = info.value?.lastBusinessTime
    return go(AppContext.clientDetailState, { id: clientId, lastBusinessTime })
  }

  function showMyQrcode() {
    log('show-qrcode', String(clientId))
    return go('eventmenu.showqrCode', { contactImg: info.value?.contactImg })
  }

  // A state that is not known yet counts as authorized, so the user gets the invitation rather
  // than a prompt to authorize.
  const inviteFocus = () =>
    (account.currentState.value ?? AccountState.authorized) === AccountState.authorized
      ? inviteToFollow('client')
      : openAuthorizationPrompt(authorizeService)

  /** The coupons that she has, from where she can be given more. */
  async function showCoupons() {
    const client = { id: clientId, clientName: info.value?.clientName }
    // The info is loaded again only if the coupon view reports back with a true value.
    if (await couponSending.showReceivedCoupons(client, { announces: true })) await load.reload()
  }

  // The first three actions need a client and are left out when `clientId` is 0, which leaves
  // four; with a client there are seven.
  const ways = [
    ...(clientId
      ? [
          { text: '充值', icon: 'gold-coin-o', run: depositOrReceipt },
          { text: '优惠券', icon: 'coupon-o', run: showCoupons },
          { text: '客户详情', icon: 'contact-o', run: goClientDetail },
        ]
      : []),
    { text: '发会员卡', icon: 'vip-card-o', run: shareMemberCard },
    { text: '邀请关注', icon: 'chat-o', run: inviteFocus },
    { text: '我的二维码', icon: 'qr', run: showMyQrcode },
    { text: '分享店铺', icon: 'shop-o', run: openShopSharing },
  ]

  function closeByIcon() {
    setLog(currentState(), '', 'activity_assistant_card_close_icon')
    return dismiss()
  }

  return { info, ways, closeByIcon }
}
