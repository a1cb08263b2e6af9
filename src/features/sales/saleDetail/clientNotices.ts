/*
 * Offers the ways to tell an order's client about it: a text message about the shipment, and two
 * entries for the official account. The message takes several steps. The menu entry checks the
 * right and the delivery data, finds the carrier's name, fetches a preview and opens a window with
 * the finished shipment. `sendLogisticSm` does the actual sending and is exported for use outside
 * this flow.
 */
import { getAllDeliveryCompanies } from '@/domain/documents/delivery/api'
import { type Delivery, DeliveryServiceType } from '@/domain/documents/delivery/types'
import {
  diraServices,
  type Envelope,
  isRequestFailure,
  type SaveTicket,
} from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  checkRight,
  currentState,
  defineWindow,
  toastShow,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import type { MenuItem } from '@/foundation/widgets'
import { getClient } from '@/features/clients/api'
import { createSmsPreview } from '@/features/delivery/smsReminder'
import { setLog } from '@/foundation/core/log'
import {
  inviteToFollow,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import type { OrderDetail, SaleOrder } from '../types'

const openSmsWindow = defineWindow(() => import('./LogisticsSmsWindow.vue'))

/**
 * The preview and the sent message both use this type, so the two stay in step.
 */
const TYPE = 'logisticsWarn'

export interface Shipment {
  order: Pick<SaleOrder, 'ordersSn' | 'clientId' | 'clientName' | 'cellPhone'>
  /** Who carries the goods, and under which number. */
  deliveryName: string
  deliverySn: string
}

/** Tells the client who carries her goods. The caller reads why it was refused. */
export async function sendLogisticSm(shipment: Shipment, cellphone: string, ticket: SaveTicket) {
  const { order, deliveryName, deliverySn } = shipment
  // The client is fetched anew for each message. An order without a client id asks for client 0.
  const { clientItem } = await getClient(order.clientId ?? 0)
  // These fields go out twice, once directly in the body and once as JSON in `param`. A field
  // added here lands in both, while `clientItem` is only in the body.
  const message = {
    type: TYPE,
    expName: deliveryName,
    expNo: deliverySn,
    cellphone,
    targetName: order.clientName,
    clientId: order.clientId,
    ordersSn: order.ordersSn,
  }
  return diraServices.fullPathHttpPost<Envelope>(
    `${ServerConfig.cloudServer}/push/mss/sms/zel/singleSendSms.ac`,
    { ...message, clientItem, param: JSON.stringify(message) },
    { ticket },
  )
}

/**
 * The first objection wins: the kind of delivery, then the number, then the company. An order
 * without delivery data has no `deliveryType` and so gets the first one.
 */
function objectionTo({ deliveryType, deliverySn, deliveryId }: Partial<Delivery>) {
  if (deliveryType !== DeliveryServiceType.normal) {
    return '发货方式为物流时才可以发送物流提醒短信哦！'
  }
  if (!deliverySn) return '物流单号不能为空！'
  return deliveryId ? undefined : '物流公司名称不能为空！'
}

/**
 * The checks that need no request come first, so a refused tap loads neither companies nor
 * preview. Each refusal ends with a toast, and the window does not open.
 */
async function sendLogisticsSm(
  { order, orderDelivery = {} }: SmsSource,
  getPreview: () => Promise<string | undefined>,
): Promise<void> {
  const refusal = { toast: '权限不足，请联系贵公司负责人开通短信配置权限' }
  if (!checkRight('smConfigView', refusal)) return
  const objection = objectionTo(orderDelivery)
  if (objection) return toastShow(objection)

  // Only a failed request turns into undefined and the toast below. Any other error is passed on,
  // so that a programming mistake does not pass for a network problem.
  const companies = await withSpinner(getAllDeliveryCompanies()).catch((error: unknown) =>
    isRequestFailure(error) ? undefined : Promise.reject(error),
  )
  if (!companies) return toastShow('请求物流信息出错')
  // The delivery holds only the company's id, but the message needs its name. An id that is not in
  // the list and a company without a name get the same refusal.
  const carrier = companies.find(({ id }) => id === orderDelivery.deliveryId)
  if (!carrier?.name) return toastShow('物流公司名称不能为空！')
  const preview = await whileHere(getPreview())
  // `objectionTo` has already refused an empty number, so the fallback only satisfies the type.
  const deliverySn = orderDelivery.deliverySn ?? ''
  await openSmsWindow({ shipment: { order, deliveryName: carrier.name, deliverySn }, preview })
}

type SmsSource = Pick<OrderDetail, 'order'> & { orderDelivery?: Partial<Delivery> }

/**
 * One preview getter is created per call and shared by all entries made from it. The returned
 * function gives no entry while the detail is still undefined.
 */
export function useLogisticsSms() {
  const getPreview = createSmsPreview(TYPE)
  return (detail: SmsSource | undefined): MenuItem | undefined =>
    detail && {
      text: '发送物流短信',
      icon: 'comment-o',
      run: () => sendLogisticsSm(detail, getPreview),
    }
}

/**
 * The tap is logged before the invitation opens, so the log counts taps and not completed
 * invitations.
 */
function openinviteAttention() {
  setLog(currentState(), 'sale_open_inviteAttention', '点击【邀请关注】')
  return inviteToFollow('client')
}

function openWeChatService() {
  setLog(currentState(), 'sale_open_notification', '点击【开启通知】')
  return openAuthorizationPrompt()
}

/** How the order's client comes to hear of it through the company's official account. */
export const officialAccountItems = (): MenuItem[] => [
  { text: '邀请关注公众号', icon: 'wechat', run: openinviteAttention },
  { text: '公众号通知', icon: 'bell', run: openWeChatService },
]
