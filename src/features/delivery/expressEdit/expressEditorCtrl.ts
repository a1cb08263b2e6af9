/*
 * Holds the state of the express order editor and runs its saving, subscribing and cancelling. The
 * user works on a reactive copy, while the order as opened is kept as the base for a merge with
 * what others have stored since. Choosing a company, a sender or the client's address changes only
 * the copy until it is saved, whereas subscribing and cancelling act at once and write the number
 * back. Saving checks for missing fields, settles the subscription, merges, sends and then closes.
 */
import { computed, onMounted, reactive, ref } from 'vue'
import { useAddressee } from '@/domain/documents/delivery/addressee'
import { pickDeliveryCompany } from '@/domain/documents/delivery/companies'
import type { DeliverySender } from '@/domain/documents/delivery/types'
import { findClient } from '@/features/clients/api'
import { isRequestFailure } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { getAreaByCode } from '@/foundation/core/places/areas'
import {
  keepBoth,
  reportFailure,
  showConfirm,
  toastShow,
  useSave,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { copyText, scanCode } from '@/foundation/services'
import { useUnsavedGuard } from '@/foundation/widgets'
import { NEW_WAYBILL, readOrderAgain, saveExpressOrder } from '../expressApi'
import type { LinkedOrder } from '../expressTypes'
import { pickSender } from '../pickers/senders'
import { addresseeOf, areaIdsOf, isWaybill, missingOf } from '../rules/expressOrders'
import { getSender } from '../senderApi'
import {
  cancelSubscription,
  NOT_AUTHORISED,
  offerAuthorisation,
  type Place,
  subscription,
} from '../subscription'

/**
 * The choice offered for new waybills, kept on the device as the words true and false. It starts
 * as true.
 */
const lastSubscribed = remembered('addEorderIsSubscribed', {
  for: 'device',
  as: ['true', 'false'],
  usual: true,
})

/**
 * The fields within each of these three groups belong together, so `toStore` hands them over as
 * units. Merged one by one, a province from one version could end up with a city from another.
 */
const PLACE = [
  'recipientProvincesId',
  'recipientCityId',
  'recipientCountyId',
  'recipientDetailsAddr',
] as const
const COMPANY = [
  'deliveryCompanies',
  'deliveryCompanyId',
  'deliveryCompanyName',
  'logisticsCompanyId',
  'logisticsCompanyName',
  'logisticsName',
] as const
const SENDER = ['deliverySender', 'deliverySenderId', 'senderMobile'] as const

/** Edits an express order of either kind. Without one it adds a waybill. */
export function useExpressEditor(
  saved: LinkedOrder | undefined,
  { isInShopOrder }: Place,
  close: () => void,
) {
  const place = { isInEditor: true, isInShopOrder }
  // The copy leaves `saved` as it was opened, which `toStore` needs for seeing what the user
  // changed.
  const order = reactive<LinkedOrder>({ ...(saved ?? NEW_WAYBILL) })
  const forWaybill = isWaybill(order)
  // An ordinary express order does not count as subscribed, even with a delivery number.
  const isSubscribed = computed(() => forWaybill && !!order.deliverySn)
  const subscribesAtOnce = ref(lastSubscribed.value)

  // Subscribing and cancelling are done at once, and so leave nothing unsaved.
  const { isDirty } = useUnsavedGuard(
    () => ({ ...order, deliverySn: forWaybill || order.deliverySn }),
    '物流信息还未保存，确认要退出?',
    ['取消', '继续退出'],
  )

  const addressee = useAddressee(() => order, {
    name: 'recipientName',
    phone: 'recipientCellphone',
    provinceId: 'recipientProvincesId',
    cityId: 'recipientCityId',
    countyId: 'recipientCountyId',
    street: 'recipientDetailsAddr',
  })

  // Without a choice the former sender stays. The sender, its id and its phone are set together so
  // that they keep matching.
  function takeSender(sender?: DeliverySender) {
    if (!sender) return
    const { id: deliverySenderId, senderMobile } = sender
    Object.assign(order, { deliverySender: sender, deliverySenderId, senderMobile })
  }

  async function chooseCompany() {
    const company = await pickDeliveryCompany({ selected: order.deliveryCompanyId, forWaybill })
    if (!company) return
    const carrierName = company.logisticsName ?? company.logisticsCompanyName
    // `logisticsCompany` is emptied because it belongs to the former choice: tracing prefers it to
    // the id and would go on with the old carrier. The carrier's name goes into a different field
    // for each kind.
    Object.assign(order, {
      deliveryCompanies: company,
      deliveryCompanyId: company.id,
      deliveryCompanyName: company.name,
      logisticsCompanyId: company.logisticsCompanyId,
      logisticsCompany: undefined,
      [forWaybill ? 'logisticsCompanyName' : 'logisticsName']: carrierName,
    })
    // Only a new waybill takes over the sender tied to the company; a stored order keeps its own.
    if (!saved && company.deliverySenderId) {
      takeSender(await withSpinner(getSender(company.deliverySenderId)))
    }
  }

  async function loadClientAddress() {
    // Without a client id no request is made, and the same toast answers as for a client that is
    // not found.
    const client = order.clientId && (await withSpinner(findClient(order.clientId)))
    if (!client) return toastShow('没有获取到客户信息')
    addressee.value = addresseeOf(client)
    toastShow('信息更新成功', { duration: 'short' })
  }

  async function copyReceiver() {
    const area = await getAreaByCode(areaIdsOf(order))
    const parts = [order.recipientName, order.recipientCellphone, ...area]
    // Each part that is not empty is followed by a space, and `join` makes nothing of a missing
    // one: A, undefined and B give "A B " with a space at the end.
    const text = [...parts, order.recipientDetailsAddr].map((part) => part && `${part} `).join('')
    await copyText(text, '复制到粘贴板成功！', '复制到粘贴板失败！')
  }

  /** A colleague may have subscribed or cancelled the waybill, or a request whose answer was lost. */
  async function readNumber() {
    if (saved && forWaybill) {
      // Only the number is taken over, so what the user has typed elsewhere stays.
      order.deliverySn = (await whileHere(readOrderAgain(saved))).deliverySn
    }
  }

  async function unsubscribe() {
    const isDone = await cancelSubscription(order, place).catch(reportFailure)
    if (isDone) order.deliverySn = ''
    else await readNumber()
  }

  async function subscribe() {
    const deliverySn = await subscription(order, place)
    if (deliverySn) order.deliverySn = deliverySn
    else await readNumber()
  }

  onMounted(async () => {
    // Only a subscribed waybill outside a shop order raises this question. The second button
    // confirms and cancels the subscription.
    if (isInShopOrder || !isSubscribed.value) return
    const question = { title: '', buttons: ['知道了', '取消订阅'] } as const
    if (await showConfirm('编辑物流需取消订阅', question)) await unsubscribe()
  })

  async function wantsSubscription(): Promise<boolean> {
    if (!saved) {
      // Remembered before the request is sent, so the choice lasts even if saving fails.
      lastSubscribed.value = subscribesAtOnce.value
      return subscribesAtOnce.value
    }
    // The number is read first, so a waybill that a colleague has just subscribed is not offered
    // for subscription again.
    await readNumber()
    // An ordinary order gives false here and a subscribed waybill true, both without a question.
    if (!forWaybill || isSubscribed.value) return isSubscribed.value
    const question = { title: '', buttons: ['直接保存', '订阅保存'] } as const
    return showConfirm('物流信息未订阅，是否订阅后保存？', question)
  }

  async function toStore(): Promise<LinkedOrder> {
    if (!saved?.id) return order
    // Passes the order as stored now, as opened and as edited, in that order, with the groups that
    // must stay whole.
    return keepBoth(await whileHere(readOrderAgain(saved)), saved, order, [PLACE, COMPANY, SENDER])
  }

  const { saving, run } = useSave()
  const save = () =>
    run(async (ticket) => {
      const missing = missingOf(order)
      if (missing) return toastShow(missing)
      const isSubscribe = await wantsSubscription()
      // A waybill leaves this undefined so that the back end's words reach the comparison below; a
      // fixed text would hide the missing authorisation.
      const failure = forWaybill ? undefined : '更新失败,请重试'
      try {
        await saveExpressOrder(await toStore(), { isSubscribe, failure }, ticket)
      } catch (error) {
        // Only the missing authorisation is handled here. Every other error goes on to `run`.
        if (!isRequestFailure(error) || error.message !== NOT_AUTHORISED.subscribing) throw error
        return offerAuthorisation(order, place)
      }
      toastShow(saved ? '更新成功' : '新增成功', { duration: 'short' })
      close()
    })

  return {
    order,
    forWaybill,
    isSubscribed,
    subscribesAtOnce,
    isDirty,
    addressee,
    saving,
    chooseCompany,
    chooseSender: async () => takeSender(await pickSender({ selected: order.deliverySenderId })),
    // A scan that gives nothing keeps the number already entered.
    scanNumber: async () => (order.deliverySn = (await scanCode()) ?? order.deliverySn),
    loadClientAddress,
    copyReceiver,
    subscribe,
    unsubscribe,
    save,
  }
}
