import { openCompanyEditor } from '@/domain/documents/delivery/companies'
import type { DeliveryCompany } from '@/domain/documents/delivery/types'
import { type SaveTicket, StatusCode } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  checkRight,
  markStale,
  showAlert,
  showChoice,
  showConfirm,
  ticketOf,
  toastShow,
  useSave,
  withSpinner,
} from '@/foundation/platform'
import {
  type BatchResult,
  subscribeExpressOrder,
  subscribeExpressOrderBatch,
  unsubscribeExpressOrder,
} from './waybillApi'

/** What subscribing needs to know of an express order. */
interface Subscribable {
  orderSn?: string
  deliverySn?: string | null
  businessStatus?: number | null
  deliveryCompanyId?: number | null
  deliveryCompanies?: Partial<DeliveryCompany>
}

/** Where an express order is handled. */
export interface Place {
  /** An open editor must not be left for the company's settings. */
  isInEditor?: boolean
  /** The micro-shop's orders always lead there, and know the refusal from the common configuration. */
  isInShopOrder?: boolean
}

const REVOKED = 9

/** The back end tells of a missing authorisation by these very words. */
export const NOT_AUTHORISED = {
  subscribing: '请到物流设置界面绑定菜鸟用户',
  cancelling: '请到物流设置界面完善物流信息并绑定菜鸟用户',
}

export async function offerAuthorisation(
  { deliveryCompanyId, deliveryCompanies }: Subscribable,
  { isInEditor, isInShopOrder }: Place = {},
) {
  if (isInEditor && !isInShopOrder) return showAlert('请到物流设置授权电子面单', { title: '' })
  const buttons = ['取消', '前往授权'] as const
  if (!(await showConfirm('还未授权菜鸟,是否前往授权？', { buttons }))) return
  void openCompanyEditor({ id: deliveryCompanyId ?? undefined, ...deliveryCompanies })
}

async function subscribe(order: Subscribable, place: Place | undefined, ticket: SaveTicket) {
  if (!checkRight('expressOrderEdit')) return undefined
  if (!order.orderSn) return void toastShow('单号异常,不能订阅')
  if (order.businessStatus === REVOKED) {
    const question = '该物流信息关联业务单据已撤销，是否继续订阅？'
    if (!(await showConfirm(question, { buttons: ['取消', '确认'] }))) return undefined
  }
  const request = subscribeExpressOrder(order.orderSn, ticket)
  const { statusCode, object, content } = await withSpinner(request)
  if (statusCode === StatusCode.success && object?.deliverySn) {
    toastShow('订阅成功', { duration: 'short' })
    markStale('documents')
    return object.deliverySn
  }
  if (content === NOT_AUTHORISED.subscribing) await offerAuthorisation(order, place)
  else toastShow(content || '电子面单订阅失败')
  return undefined
}

/** Gives the waybill's number; nothing when it was not subscribed, of which the user is told. */
export const subscription = (order: Subscribable, place?: Place) =>
  useSave().run((ticket) => subscribe(order, place, ticket), ticketOf(`waybill ${order.orderSn}`))

/** Tells whether the number was given up. */
export async function cancelSubscription(order: Subscribable, place: Place = {}): Promise<boolean> {
  if (!checkRight('expressOrderEdit')) return false
  if (!order.orderSn) {
    toastShow('单号异常,不能取消订阅')
    return false
  }
  const { statusCode, content } = await withSpinner(unsubscribeExpressOrder(order.orderSn))
  if (statusCode === StatusCode.success) {
    toastShow('取消订阅成功', { duration: 'short' })
    markStale('documents')
    return true
  }
  const company = order.deliveryCompanies
  const isUnauthorised = place.isInShopOrder
    ? content === ServerConfig.commonConfig.eOrderAuthErrorMessage
    : content === NOT_AUTHORISED.cancelling &&
      (place.isInEditor || (company?.id && company.cainiaoCode))
  if (content && isUnauthorised) await offerAuthorisation(order, place)
  else toastShow(content || '取消订阅失败')
  return false
}

function showBatchResult({ total, success, fail }: BatchResult) {
  const lines = [`未订阅数 :${total ?? 0}`, `订阅成功 :${success ?? 0}`, `订阅失败 :${fail ?? 0}`]
  void showAlert(lines.join('\n'), { title: '订阅详情', button: '确认' })
}

/** Those that have no number yet. With revoked documents among them, the user decides. */
async function chooseBatch(selected: readonly Subscribable[]) {
  const open = selected.filter(({ deliverySn }) => !deliverySn)
  const standing = open.filter(({ businessStatus }) => businessStatus !== REVOKED)
  if (standing.length === open.length) return open
  const question = `有${open.length - standing.length}个物流信息的关联业务单据已撤销，是否一并订阅？`
  const answer = await showChoice(question, ['取消', '全部订阅', '跳过已撤销'])
  return [undefined, undefined, open, standing][answer]
}

/** Tells whether the batch was dealt with, after which its selection is of no more use. */
export async function batchSubscribed(
  selected: readonly Subscribable[],
  ticket: SaveTicket,
): Promise<boolean> {
  const taken = checkRight('expressOrderEdit') && (await chooseBatch(selected))
  if (!taken) return false
  if (taken.length === 0) {
    showBatchResult({})
    return false
  }
  const orderSns = taken.map(({ orderSn }) => orderSn ?? '')
  const { statusCode, object } = await withSpinner(subscribeExpressOrderBatch(orderSns, ticket))
  if (statusCode !== StatusCode.success || !object) {
    toastShow('订阅出现错误,请重试')
    return false
  }
  showBatchResult(object)
  markStale('documents')
  return true
}
