/*
 * Leads from the list or the editor of an activity to the notices of the official account, or to
 * its authorization where that is lacking. The kind of activity selects a row of `KINDS`, which
 * supplies the business type, log names and messages. In an editor, `getAuthInfo` reads the
 * authorization and the number of planned notices, and runs again on each return to the screen.
 * The button's handler then goes by the text that this left in `noticeServeButtonText`, while the
 * list asks at each click.
 */
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { diraServices, type Envelope, unlessFailed } from '@/foundation/core/http'
import { sessionStore } from '@/foundation/core/keyValueStore'
import { setLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  checkRight,
  currentState,
  go,
  showAlert,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import {
  getWechatPlatformAuthorizedInfo,
  officialPublicAccount,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import { ref } from 'vue'

/** Notices that are planned and not sent yet. */
const PLANNED = 2

/**
 * `chosen` is the name of the screen parameter that carries the activity; a kind without it goes
 * through `noteCoupon`. A kind without a `listPage` logs nothing from its list.
 */
const KINDS = {
  flashSale: {
    businessType: 3,
    listPage: undefined,
    page: 'flashSaleEditPage',
    buttonPage: 'flashSaleEditPage',
    label: '点击开关',
    chosen: 'sendSelectFlashLists',
    unsaved: '请保存秒杀活动后，设置公众号通知',
  },
  discount: {
    businessType: 12,
    listPage: 'discountEditPage',
    page: 'discountEditPage',
    buttonPage: 'promotionEditPage',
    label: '点击去通知',
    chosen: 'sendSelectDiscountList',
    unsaved: '请保存限时折扣活动后，设置公众号通知',
  },
  coupon: {
    businessType: 4,
    listPage: undefined,
    page: 'brdCouponEditPage',
    buttonPage: 'brdCouponEditPage',
    label: '点击开关',
    chosen: undefined,
    unsaved: '请保存优惠券后，设置公众号通知！',
  },
} as const

type ActivityKind = keyof typeof KINDS

const log = (event: string, label: string) => setLog(currentState(), event, label)

function openWeChatService(kind: ActivityKind) {
  const { listPage } = KINDS[kind]
  if (listPage) log(`${listPage}-openWeChatService-auth`, '曝光')
  return openAuthorizationPrompt()
}

/** The way from a list to the notices of its kind. */
export function useNoticeEntry(kind: ActivityKind) {
  const { listPage } = KINDS[kind]

  async function clickNoticeServeButton() {
    if (listPage) log(`${listPage}-clickNoticeServeButton`, '点击【通知】')
    if (await whileHere(getWechatPlatformAuthorizedInfo())) {
      return go('eventmenu.noticeSetting', { type: kind })
    }
    return openWeChatService(kind)
  }
  return { clickNoticeServeButton }
}

/** Nothing where it cannot be read. */
async function countPlanned(businessType: number, activityId?: number) {
  // An activity that is not saved yet has no notices, so no request is needed.
  if (!activityId) return 0
  const address = `${ServerConfig.cloudServer}/push/wechat/zel/componentPushEventRecord/getPushEventList.ac`
  const reply = await unlessFailed(
    diraServices.fullPathHttpPost<Envelope<{ rows: unknown[]; records: number }>>(
      address,
      { businessType, activityId, pushState: PLANNED },
      { ignoreError: true },
    ),
  )
  const { rows, records } = reply?.object ?? {}
  // The total goes before the length of the page: 10 rows with 37 records give 37, and 10 without
  // a total. No rows give 0 whatever the total says, and a failed request gives undefined.
  return rows?.length === 0 ? 0 : (records ?? rows?.length)
}

interface NoticedActivity {
  id?: number
  name: string
  /** A flash sale's, within which its notice must go out. */
  endTime?: number
  state?: number
  /** For a coupon, in place of its id and name. */
  couponParams?: { id: number; name: string; clientTypeStatus: number; endTime?: number }
  couponStatus?: number
}

/** The notices of the activity in an editor. */
export function useActivityNotices(kind: ActivityKind, activity: () => NoticedActivity) {
  const { businessType, page, buttonPage, label, chosen, unsaved } = KINDS[kind]
  const noticeServeButtonText = ref<'去通知' | '去授权'>()
  const noticeServeCount = ref(0)

  async function getAuthInfo() {
    log(`${page}-showNoticeServeButton`, '曝光')
    const isAuthorized = await unlessFailed(getWechatPlatformAuthorizedInfo())
    // Undefined means that the check failed, which is not the same as false: the button and the
    // count stay as they were.
    if (isAuthorized === undefined) return
    noticeServeButtonText.value = isAuthorized ? '去通知' : '去授权'
    const planned = isAuthorized ? await countPlanned(businessType, activity().id) : 0
    // A count that could not be read keeps the former one, whereas a missing authorization sets it
    // to 0.
    noticeServeCount.value = planned ?? noticeServeCount.value
  }
  // The user may have planned notices meanwhile, or authorised the account.
  useScreen().onReturn(getAuthInfo)

  const mayEdit = () => checkRight('marketingManagementEdit', { toast: RIGHT_REFUSED })

  async function noteCoupon({ couponParams, couponStatus }: NoticedActivity) {
    // Until the first answer the text is undefined, which counts as authorised here.
    const isAuthorized = noticeServeButtonText.value !== '去授权'
    if (isAuthorized && !couponParams) return showAlert(unsaved)
    const openAuthorization = () => openAuthorizationPrompt()
    if (!officialPublicAccount({ isAuthorized, couponStatus, openAuthorization })) return
    if (isAuthorized) await go('eventmenu.noticeSetting', { type: kind, couponParams })
  }

  async function clickNoticeServeButton() {
    if (!chosen) return noteCoupon(activity())
    // Comes before the test for an id, so the account can be authorised from an activity that is
    // not saved yet.
    if (noticeServeButtonText.value === '去授权') {
      if (!mayEdit()) return
      log(`${buttonPage}-clickNoticeServeButton-2`, '点击【去授权】')
      return openWeChatService(kind)
    }
    const { id: activityId, name: activityName, endTime, state } = activity()
    if (!activityId) return showAlert(unsaved)
    if (!mayEdit()) return
    log(`${buttonPage}-clickNoticeServeButton-3`, label)
    const given = { id: activityId, name: activityName, endTime, state }
    // For a flash sale with id 7 this gives `sendSelectFlashLists: [{ activityId: 7, ... }]`, and
    // `flashSaleParams` adds its end time and state; a discount passes the list alone.
    return go('eventmenu.noticeSetting', {
      type: kind,
      [chosen]: [{ activityId, activityName }],
      ...(kind === 'flashSale' && { flashSaleParams: given }),
    })
  }

  /** The record screen takes its filter from the session. */
  function clickNoticeServeCountButton() {
    if (!mayEdit()) return
    sessionStore.set('businessType', String(businessType))
    sessionStore.set('pushState', String(PLANNED))
    return go('eventmenu.noticeRecord', { toNoticePlan: true, activityId: activity().id })
  }

  return {
    noticeServeButtonText,
    noticeServeCount,
    getAuthInfo,
    clickNoticeServeButton,
    clickNoticeServeCountButton,
  }
}
