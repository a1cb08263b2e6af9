/*
 * Holds the state of the window that gives coupons and, if the user wishes, tells the clients by
 * text message or through the official account. Balance, template, authorisation and web link load
 * independently, and the two change handlers consult what they need before a switch goes on.
 * Sending turns the switches into one job for sendCoupons and emits only when that has succeeded.
 */
import { computed, onScopeDispose, reactive, ref } from 'vue'
import { isRefused, RequestError, unlessFailed } from '@/foundation/core/http'
import { toastShow, useLoad, useSave, useScreen, whileHere } from '@/foundation/platform'
import {
  getWechatPlatformAuthorizedInfo,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import { unitedGetShortUrl } from '@/foundation/services/sharing/miniPrograms'
import { getRemainingSms, getSmsTemplate } from './announcementApi'
import type { Coupon, SendTarget } from '../types'
import { offerSmsPackages } from '../../smsPackages'
import { couponsPage } from '../share/couponLinks'
import { sendCoupons } from './sendCoupons'
import { couponsTitle, fillTemplate, getNumberOfSm, periodOf } from './texts'

const TEMPLATE = 'Brindle指定客户优惠券发送'
const REFUSED = '发送失败，请稍后重试！'

export interface AnnouncementProps {
  coupons: readonly Coupon[]
  targets: readonly SendTarget[]
  /** The link into the mini program. */
  smShortUrlWechat: string
  /** The text message also carries the coupon's period. */
  tellsPeriod?: boolean
}

export const LINK_KINDS = [
  { value: 'wechat', text: '小程序链接' },
  { value: 'web', text: '网页链接' },
] as const

export function useAnnouncement(props: AnnouncementProps, emit: (isSent: true) => void) {
  const title = couponsTitle(props.coupons)
  const editSendCouponObj = reactive({ shortMessage: false, commonNotice: false })
  const noticeMessageType = ref<(typeof LINK_KINDS)[number]['value']>('wechat')
  const commonNoticeObj = reactive<{ isShowFilterClient: boolean; filterDate?: number }>({
    isShowFilterClient: false,
  })

  const account = useLoad(getRemainingSms)
  const template = useLoad(() => getSmsTemplate(TEMPLATE))
  const isAuthorized = useLoad(getWechatPlatformAuthorizedInfo)
  // The user may have bought messages, or authorised the account.
  useScreen().onReturn(() => Promise.all([account.reload(), isAuthorized.reload()]))
  // A failed request gives an empty link and a toast instead of an error. The mini program link
  // stays usable, while smsOf refuses to send with the empty one.
  const webLink = useLoad(async () => {
    const link = await unlessFailed(unitedGetShortUrl(couponsPage(props.coupons)))
    if (!link) toastShow('获取短链接出错')
    return link ?? ''
  })

  const shopUrl = computed(() =>
    noticeMessageType.value === 'wechat' ? props.smShortUrlWechat : (webLink.data.value ?? ''),
  )
  // The title takes the template's first placeholder and the link the second, as they are filled
  // by order and not by name. Without a template the preview is empty and counts as 0 messages.
  const preview = computed(() =>
    fillTemplate(template.data.value?.templateContent ?? '', title, shopUrl.value),
  )

  /** What the message needs is still on its way. */
  const isPreparing = computed(
    () =>
      editSendCouponObj.shortMessage &&
      (template.loading.value || (noticeMessageType.value === 'web' && webLink.loading.value)),
  )

  // Only a known balance of 0 keeps the switch off; an unknown one lets it go on. Switching off
  // skips the checks.
  async function editShortMessageChange(isOn: boolean) {
    if (isOn && !props.targets.some(({ targetCellphone }) => targetCellphone)) {
      return toastShow('未填写手机号，或没有查看的权限')
    }
    // A balance of 0 is asked for again just like an unknown one, so that messages bought since
    // the last load are noticed.
    if (isOn && !account.data.value) await whileHere(account.reload())
    const isUsedUp = account.data.value === 0
    editSendCouponObj.shortMessage = isOn && !isUsedUp
    if (isOn && isUsedUp) await offerSmsPackages()
  }

  // Keeps the authorisation prompt from opening when the answer arrives after the window has gone.
  let isClosed = false
  onScopeDispose(() => (isClosed = true))

  async function editCommonNoticeChange(isOn: boolean) {
    // It may have been authorised on another phone.
    if (isOn && !isAuthorized.data.value) await whileHere(isAuthorized.renew())
    editSendCouponObj.commonNotice = isOn && !!isAuthorized.data.value
    if (isOn && !isAuthorized.data.value && !isClosed) await openAuthorizationPrompt()
  }

  // Runs while the job is being built, so a missing link stops everything before any coupon is
  // given.
  function smsOf() {
    const { templateId } = template.data.value ?? {}
    const [coupon] = props.coupons
    if (!editSendCouponObj.shortMessage || !templateId) return undefined
    if (!shopUrl.value) throw new RequestError('refused', { message: '获取短链接出错' })
    // Despite its name, endDay carries the whole period of the first coupon, from begin to end.
    const endDay = props.tellsPeriod && coupon ? { endDay: periodOf(coupon) } : {}
    return { templateId, variablesMap: { discountRule: title, ...endDay, shopUrl: shopUrl.value } }
  }

  const { saving, run } = useSave()
  const send = () =>
    run(async (ticket) => {
      const { isShowFilterClient, filterDate } = commonNoticeObj
      // A date counts only while its filter is shown; otherwise null is sent.
      const notice = { filterDate: (isShowFilterClient && filterDate) || null }
      const job = {
        coupons: props.coupons,
        targets: props.targets,
        sms: smsOf(),
        notice: editSendCouponObj.commonNotice ? notice : undefined,
      }
      // Only a refusal is reworded; other errors pass unchanged, so an unknown outcome is not
      // mistaken for a refusal. What smsOf throws keeps its own message, as it is thrown before
      // this call.
      await sendCoupons(job, ticket).catch((error: unknown) => {
        throw isRefused(error) ? new RequestError('refused', { message: REFUSED }) : error
      })
      emit(true)
    })

  return {
    editSendCouponObj,
    noticeMessageType,
    commonNoticeObj,
    preview,
    isPreparing,
    saving,
    send,
    editShortMessageChange,
    editCommonNoticeChange,
    remaining: account.data,
    template,
    smsCount: computed(() => getNumberOfSm(preview.value.length)),
  }
}
