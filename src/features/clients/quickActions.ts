/*
 * Offers the quick actions on a client: call, text, add on WeChat, write a caring message, edit
 * her or start a sale. The three ways of contact share one table and pass through `reach`, which
 * checks the number before anything else happens. The others open a screen with what it needs to
 * know of her.
 */
import { sleep } from '@/foundation/core/time/clock'
import { copyText } from '@/foundation/services'
import { verifyAiAssistant } from '@/foundation/services/aiAssistantGate'
import { openWechat } from '@/foundation/services/sharing/wechat'
import { device } from '@/foundation/core/device'
import { isHidden, type PhoneNumber } from '@/foundation/core/text/phoneNumbers'
import { go, showAlert, toastShow } from '@/foundation/platform'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { aForAccResource } from '@/foundation/session/functionTaps'
import { composeSms, dial } from '@/foundation/services/links/phoneLinks'
import { toClientChoice } from './api'
import type { Client } from './types'

const READING_TIME_MS = 500

async function wechatCall(number: string) {
  const isCopied = await copyText(
    number,
    '已复制客户手机号，可至微信添加好友；',
    '复制到粘贴板失败！',
  )
  // On anything but a phone the copied number is the whole result.
  if (!isCopied || !device.isPhone) return
  // Leaves the copy message on view for a moment before WeChat comes to the front.
  await sleep(READING_TIME_MS)
  if (await openWechat()) toastShow('打开微信成功')
}

/**
 * An entry whose `record` is undefined leaves no trace, and contactActions drops it when a record
 * is wanted. Every entry needs its own refusal text.
 */
const WAYS = {
  phoneCall: {
    text: '打电话',
    refusal: '由于您无查看此客户手机号的权限，无法使用电话功能，请联系公司管理员开通。',
    icon: 'phone-o',
    record: '拨打电话',
    reach: dial,
  },
  smsSend: {
    text: '发短信',
    refusal: '由于您无查看此客户手机号的权限，无法使用短信功能，请联系公司管理员开通。',
    icon: 'comment-o',
    record: '发送短信',
    reach: composeSms,
  },
  wechatCall: {
    text: '加微信',
    refusal: '由于您无查看此客户手机号的权限，无法使用加微信功能，请联系公司管理员开通。',
    icon: 'chat-o',
    record: undefined,
    reach: wechatCall,
  },
}

type Way = (typeof WAYS)[keyof typeof WAYS]

/**
 * The order counts. A hidden number is refused with the reason, a missing one is reported, and
 * only then is the contact recorded, so a refused attempt leaves no record. `onReach` is not
 * awaited: its work may still be running when the dialer opens.
 */
function reach(way: Way, number?: PhoneNumber, onReach?: (record: string) => unknown) {
  if (isHidden(number)) return showAlert(way.refusal)
  if (!number) return showAlert('该客户没有记录电话号码')
  if (way.record) onReach?.(way.record)
  return way.reach(number)
}

/**
 * Passes no `onReach`, so a call made this way is not recorded here.
 */
export const callUp = (number?: PhoneNumber) => reach(WAYS.phoneCall, number)

/**
 * The ways to reach her, as the entries of a menu. Where `onReach` keeps a record, only those that
 * leave one, and it hears of each before the app is left.
 */
export const contactActions = (
  { cellphone, phone }: Pick<Client, 'cellphone' | 'phone'>,
  onReach?: (record: string) => unknown,
) =>
  Object.values(WAYS)
    .filter(({ record }) => !onReach || record)
    .map((way) => ({
      text: way.text,
      icon: way.icon,
      // An empty cellphone falls through to the landline, which `??` would not do.
      run: () => reach(way, cellphone || phone, onReach),
    }))

/** Has the AI assistant write to her, where the company has it. */
export const careActions = ({ id: clientId, clientName }: Pick<Client, 'id' | 'clientName'>) =>
  verifyAiAssistant()
    ? []
    : [
        {
          text: '写关怀',
          icon: 'edit',
          // The client travels as JSON text, so the receiving screen has to parse it.
          run: () =>
            go('eventmenu.aiAssistant', {
              tabId: 4,
              client: JSON.stringify({ clientId, clientName }),
            }),
        },
      ]

export const editClient = ({ id }: Pick<Client, 'id'>) => go(industryRouter.clientEdit, { id })

export const clientSaleEdit = (client: Pick<Client, 'id' | 'clientName' | 'cellphone'>) =>
  aForAccResource(undefined, industryRouter.saleEdit, { saleClient: toClientChoice(client) })
