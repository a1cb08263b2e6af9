/*
 * Prepares the ways in which one coupon can be shared: as a card in a chat, as a poster, as copied
 * text, as a gift to clients or by text message. On setup, useCouponShare logs an event, starts
 * loading the posters and tries to put the invitation on the clipboard; after that nothing happens
 * until one of the returned ways is run. The link getter and the copied flag are shared between
 * these actions. The two maps belong to the caller and hold unfinished choices by coupon id, so a
 * choice survives a closed window and is dropped once the coupon or message has been sent.
 */
import { pickSmsClients } from '@/features/clients/pickers/smsClients'
import type { SmsClient } from '@/features/clients/types'
import { device } from '@/foundation/core/device'
import { unlessFailed } from '@/foundation/core/http'
import { untilItSucceeds } from '@/foundation/core/http/untilItSucceeds'
import { umengOnEventWithLabel } from '@/foundation/core/log'
import { shownNumber, usableNumber } from '@/foundation/core/text/phoneNumbers'
import {
  checkRight,
  defineWindow,
  go,
  toastShow,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { pluginMessage } from '@/foundation/plugins'
import { copyText, socialsharing, SOCIALSHARINGTYPE } from '@/foundation/services'
import { headedAsPng, savePoster } from '@/foundation/services/pictures/savePainted'
import { unitedGetShortUrl } from '@/foundation/services/sharing/miniPrograms'
import { getWechatShortUrl } from '@/foundation/services/sharing/shopLinks'
import { createTicks, type RowKey } from '@/foundation/widgets'
import type { CouponAudience } from '../additions'
import { getApplyCouponMemberItemId, getReceivedCouponClientIds } from '../api'
import { getSmsTemplate, sendSmBatchWithVariable } from '../sending/announcementApi'
import { limitOf, takersAmong } from '../sending/couponClientsCtrl'
import { openSendCouponSuccessModal } from '../sending/giveCoupons'
import { periodOf } from '../sending/texts'
import type { Coupon, CouponClient } from '../types'
import { couponPage } from './couponLinks'
import { shareCouponToChat } from './shareCoupons'
import { useCouponPosters } from './useCouponPosters'

/**
 * The message template is looked up by this exact name, and sendBySms stops with a toast when none
 * is found under it.
 */
const SMS_TEMPLATE = 'Brindle优惠券发送'

const openClientListModal = defineWindow(() => import('../sending/CouponClientsWindow.vue'))

export interface CouponShareProps {
  coupon: Coupon
  audience: CouponAudience
  /** Who is ticked to be given a coupon, by its id. It outlasts the windows. */
  ticked: Map<number, Map<RowKey, CouponClient>>
  /** Likewise, who is ticked to be told of it by a message. */
  tickedForSms: Map<number, SmsClient[]>
}

export function useCouponShare(
  { coupon, audience, ticked, tickedForSms }: CouponShareProps,
  close: () => void,
) {
  umengOnEventWithLabel('couponShare', '分享优惠券')
  const posters = useCouponPosters(async () => coupon)
  // The promotion text gets a line of its own. When it is empty, no line break is added and the
  // invitation starts directly with the link sentence.
  const contentMsg = coupon.promotionMessage && `${coupon.promotionMessage}\n`
  const invitation = (link: string) => `${contentMsg}点击链接${link}参与活动！`
  const { loaded: getLink } = untilItSucceeds(() => getWechatShortUrl([coupon.id]))

  const { isShown } = useScreen()
  // A phone does as it is asked, unless it tells otherwise.
  let isCopied = device.isPhone
  async function shareCodeMessage() {
    // This runs unasked, so a missing link ends it without a message. The screen is checked after
    // the wait, because she may have moved on by then and her clipboard should be left alone.
    const link = await unlessFailed(getLink())
    if (!link || !isShown.value) return
    // The result replaces the guess made from the device. Until it arrives, a timeline share on a
    // phone already tells her that the text was copied.
    isCopied = await copyText(
      invitation(link),
      '已自动复制活动文案到粘贴板，可以直接粘贴到分享中',
      // She did not ask for it, and a browser may refuse what no tap asks for.
      device.isPhone ? '活动文案复制到粘贴板失败' : '',
    )
  }
  void shareCodeMessage()

  async function copyLink() {
    const { minConsume, benifitAmount, shareTitle } = coupon
    // Compared with undefined and not by truthiness, so that a minimum of 0 still counts as known:
    // 0 and 10 give "满0减10". If either amount is missing, the coupon's own rule text is used.
    const isKnown = minConsume !== undefined && benifitAmount !== undefined
    const rule = isKnown ? `满${minConsume}减${benifitAmount}` : shareTitle
    await copyText(`限时优惠，${rule}，先到先得，点击链接${await whileHere(getLink())}参与活动！`)
  }

  async function wechatShareTimeLine() {
    // There is no poster until the kind in view has been painted, so an early tap ends with the
    // toast. It is taken before waiting for the link, so switching the kind meanwhile does not
    // change what is shared.
    const poster = posters.poster()
    if (!poster) return toastShow('获取图片失败，请重试')
    const message = invitation(await whileHere(getLink()))
    toastShow(`正在生成海报${isCopied ? '，已自动复制文案，可以直接粘贴到朋友圈介绍' : ''}`)
    try {
      const target = SOCIALSHARINGTYPE.WeChatToTimeLine
      await socialsharing({ files: [headedAsPng(poster)], message, target })
    } catch (error) {
      toastShow(pluginMessage(error) || '分享失败！')
    }
  }

  async function save() {
    const poster = posters.poster()
    if (!poster) return toastShow('获取图片失败，请重试')
    await savePoster(poster, '二维码图片已成功保存到相册中！')
  }

  /** Gives the coupon to clients. Those of a crowd who may have it are chosen already. */
  async function sendToClients() {
    if (!checkRight('clientView', { toast: '没有查看客户权限,请联系管理员处理' })) return
    const { onClientList: crowd = [], isFromClientMasketingCenter: member } = audience
    // A single client handed over by the marketing centre takes precedence over a crowd. With
    // neither, the list is empty and nobody is ticked beforehand.
    const wanted = member ? [member] : crowd
    // Both requests are made only when their answer matters: the permitted categories unless every
    // category may receive the coupon, and the present holders only when there is someone to tick
    // beforehand.
    const [listed, holders] = await whileHere(
      Promise.all([
        coupon.allMemberItem === 1 ? undefined : getApplyCouponMemberItemId(coupon.id),
        wanted.length > 0 ? getReceivedCouponClientIds(coupon.id) : [],
      ]),
    )
    const allowed = limitOf(coupon, listed)
    const chosen = ticked.get(coupon.id) ?? createTicks<CouponClient>()
    // Clients are ticked beforehand only on the first opening for this coupon. Later openings find
    // the stored map, even one she has emptied, and must not tick again what she has removed.
    // Storing it before the window opens is what keeps her ticks if she dismisses it.
    if (!ticked.has(coupon.id)) {
      ticked.set(coupon.id, chosen)
      for (const client of takersAmong(wanted, coupon, { allowed, holders }))
        chosen.set(client.clientId, client)
    }
    // A dismissed window leaves the ticks in place for next time. After a successful gift they are
    // dropped, so the next round starts afresh.
    if (!(await openClientListModal({ coupon, canReceiveClaList: allowed, ticked: chosen }))) return
    ticked.delete(coupon.id)
    close()
    void openSendCouponSuccessModal([coupon])
  }

  const { run } = useSave()
  const { isFromClientMasketingCenter: member } = audience
  /** Each link that is made is a new one, and the same message with another would pass for changed. */
  let shopUrl: string | undefined

  /** Tells clients of the coupon, which each has to take by herself. */
  async function sendBySms() {
    // Kept after the first success and reused by later taps. A failed attempt leaves it unset, so
    // the next tap asks again.
    shopUrl ??= await whileHere(unlessFailed(unitedGetShortUrl(couponPage(coupon))))
    if (!shopUrl) return toastShow('获取短链接出错')
    const template = await whileHere(getSmsTemplate(SMS_TEMPLATE))
    if (!template) return toastShow('没有找到优惠券短信模板')
    if (member && !shownNumber(member.cellphone))
      return toastShow('该用户没有填写手机号,无法发送短信;')

    // The picker starts from the earlier choice for this coupon, else from the single client
    // handed over, else with nobody ticked. The client's id is copied to the field by which the
    // picker's clients are identified. Ticks reported on leaving are stored as well, so that
    // reopening continues from them.
    const clients = await pickSmsClients({
      title: '短信推广优惠券',
      action: '发送短信',
      ticked: tickedForSms.get(coupon.id) ?? (member && [{ ...member, id: member.clientId }]),
      onLeft: (clients) => tickedForSms.set(coupon.id, clients),
    })
    if (!clients) return
    // They stay so when the sending fails.
    tickedForSms.set(coupon.id, clients)
    const variablesMap = { discountRule: coupon.shareTitle, endDay: periodOf(coupon), shopUrl }
    // A client without a usable number stays in the list with an empty number, so this list is as
    // long as the choice.
    const clientArr = clients.map(({ id, cellphone, clientName }) => ({
      clientId: id,
      targetCellphone: usableNumber(cellphone) ?? '',
      targetName: clientName,
    }))
    const { templateId } = template
    // The ticks are cleared and the window is closed only after the request has succeeded. If it
    // throws, neither line is reached and she can try again with the same clients.
    await run(async (ticket) => {
      const job = { templateId, clientArr, variablesMap }
      const content = await withSpinner(sendSmBatchWithVariable(job, ticket))
      if (content) toastShow(content)
      tickedForSms.delete(coupon.id)
      close()
    })
  }

  return {
    posters,
    ways: [
      { text: '微信好友', icon: 'wechat', run: () => shareCouponToChat(coupon) },
      { text: '朋友圈', icon: 'wechat-moments', run: wechatShareTimeLine },
      { text: '保存海报', icon: 'photo-o', run: save },
      {
        text: '更多海报',
        icon: 'photograph',
        run: () => go('eventmenu.couponPoster', { id: coupon.id, coupon }),
      },
      { text: '复制文案', icon: 'link-o', run: copyLink },
      { text: '发给客户', icon: 'coupon-o', run: sendToClients },
      { text: '短信推广', icon: 'comment-o', run: sendBySms },
    ],
  }
}
