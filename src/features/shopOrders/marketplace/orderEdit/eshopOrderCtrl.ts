/*
 * Runs the editor of one marketplace order: it loads a draft, lets its fields be chosen or
 * scanned, and saves, converts, ships, prints or deletes the order. The draft keeps both the
 * edited order and a copy as it was opened. Before saving or shipping, the stored order is read
 * again and the three states are merged, so a colleague's change is not overwritten unseen. The
 * unsaved guard and savedHeader share one baseline, set on each load and after each save, and it
 * must be up to date before back is called.
 */
import { computed, reactive, watch } from 'vue'
import { getAccounts } from '@/domain/accounts/api'
import { pickAccount } from '@/domain/accounts/pickers'
import { getStorehouses } from '@/domain/company/api'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import { getDeliveryCompany } from '@/domain/documents/delivery/api'
import { pickDeliveryCompany } from '@/domain/documents/delivery/companies'
import { showDeliveryTraces } from '@/domain/documents/delivery/traces'
import { goBluetoothPrintList } from '@/domain/printing/BluetoothPrintService'
import { deepCopy } from '@/foundation/core/collections/records'
import { OrderType } from '@/foundation/core/constants/orderType'
import { StatusCode, unlessFailed } from '@/foundation/core/http'
import {
  defineWindow,
  keepBoth,
  keepBothInParts,
  showAlert,
  showConfirm,
  ticketOf,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import { showMenu, useUnsavedGuard } from '@/foundation/widgets'
import {
  deleteEshopOrder,
  getEshop,
  getEshopOrder,
  type SaleData,
  saveOrderSale,
  shipEshopOrder,
  transToWholesaleOrder,
} from '../api'
import { chosenIn } from '../rules/choices'
import { conversionRefusal, senderOfShop, shippingRefusal, wholeAddress } from '../rules/orders'
import { isPlain, NOT_PLAIN } from '../rules/plainText'
import { agreed } from '../tellingRefusal'
import { EshopDelivery, type EshopOrder, type EshopOrderDelivery } from '../types'
import { linkGoods } from './linkGoods'

const openConsigneeWindow = defineWindow(() => import('./ConsigneeWindow.vue'))

/**
 * names is only for display. The choose functions set an id and its name together, as nothing else
 * keeps the two in step.
 */
interface Draft {
  order: EshopOrder
  /** As it was read, before any change. */
  opened: EshopOrder
  /** The names of what is chosen. */
  names: { account?: string; storehouse?: string; company?: string }
}

/** The order opens without the lists, too: they only name what is chosen. */
async function loadDraft(id: number): Promise<Draft> {
  // A failed list becomes undefined and its name stays blank; only a failure of the order itself
  // makes the load fail.
  const [accounts, storehouses, order] = await Promise.all([
    unlessFailed(getAccounts()),
    unlessFailed(getStorehouses()),
    getEshopOrder(id),
  ])
  const { accountId, storehouseId } = order.eshopOrderVO
  const { deliveryId } = order.eshopOrderDeliveryVO
  // Has to wait for the order, since the company's id is known only from there.
  const company = deliveryId ? await unlessFailed(getDeliveryCompany(deliveryId)) : undefined
  const names = {
    account: chosenIn(accounts, accountId)?.name,
    storehouse: chosenIn(storehouses, storehouseId)?.name,
    company: chosenIn(company && [company], deliveryId)?.name,
  }
  // The copy is made before the form can touch the order. If opened were the same object, it would
  // change along with each edit, and the merges below could not tell what she changed.
  return reactive({ order, names, opened: deepCopy(order) })
}

/** The number is that of the chosen company's parcel. */
const PARCEL = ['deliveryType', 'deliveryId', 'deliverySn'] as const

const readAgain = ({ opened }: Draft) => whileHere(getEshopOrder(opened.eshopOrderVO.id))

/** A colleague may have changed the order since it was opened. */
async function saleDataToStore(draft: Draft): Promise<SaleData> {
  const { order, opened } = draft
  const { eshopOrderVO: header, eshopOrderDeliveryVO: delivery } = await readAgain(draft)
  const { lay, ask } = keepBothInParts()
  // Each lay gets the part as stored now, as opened and as edited; the middle one shows which side
  // made a change. PARCEL ties its three fields together, so a number is not paired with another
  // company.
  const whole = {
    eshopOrderVO: lay(header, opened.eshopOrderVO, order.eshopOrderVO),
    eshopOrderDeliveryVO: lay(delivery, opened.eshopOrderDeliveryVO, order.eshopOrderDeliveryVO, [
      PARCEL,
    ]),
  }
  // Both parts are laid before the one call of ask, and the data is handed on only once it has
  // finished.
  await ask()
  return whole
}

/** She may also have corrected how it is sent. */
async function deliveryToSend(draft: Draft): Promise<EshopOrderDelivery> {
  // Only the delivery is read and merged here. Shipping does not store edits to the header.
  const { eshopOrderDeliveryVO: stored } = await readAgain(draft)
  const { order, opened } = draft
  return keepBoth(stored, opened.eshopOrderDeliveryVO, order.eshopOrderDeliveryVO, [PARCEL])
}

export function useEshopOrder() {
  const { params, back } = useScreen<'eventmenu.eshopOrderEdit'>()
  const load = useLoad(() => loadDraft(params.id))
  // As a string the header is compared by its content, so typing a change and taking it back
  // leaves it equal to savedHeader.
  const header = () => JSON.stringify(load.data.value?.order.eshopOrderVO)
  const delivery = () => load.data.value?.order.eshopOrderDeliveryVO
  // The guard looks at the header and the delivery only. A new consignee or goods link does not
  // count as an unsaved change.
  const { isDirty, markSaved } = useUnsavedGuard(() => [header(), delivery()])
  // Kept apart from the guard because sendOrder must know whether the header alone has changed.
  let savedHeader = header()
  function keepAsSaved() {
    savedHeader = header()
    markSaved()
  }
  // Runs at the moment the data is replaced. A later flush could take an early edit into the
  // baseline, or show the fresh order as unsaved.
  watch(load.data, keepAsSaved, { flush: 'sync' })

  const { saving, run } = useSave()

  const save = (draft: Draft) => {
    if (!isPlain(draft.order.eshopOrderVO.remark)) return toastShow(NOT_PLAIN)
    return run(async () => {
      // Without agreement it stops before keepAsSaved, so her edits stay in the form and still
      // count as unsaved.
      if (!(await agreed(saveOrderSale(await saleDataToStore(draft))))) return
      keepAsSaved()
      await showAlert('保存成功', { button: '确认' })
      // It replaces the form.
      await withSpinner(load.reload())
    })
  }

  async function transOrder(draft: Draft) {
    const { eshopOrderVO, eshopOrderDtVOList } = draft.order
    const { id, orderSn = '', remark } = eshopOrderVO
    // Checked before anything is asked or stored: a single line without eshopGoodsMapVO stops the
    // conversion.
    if (!eshopOrderDtVOList.every((line) => line.eshopGoodsMapVO)) {
      const reason = '您还有商品尚未关联内部商品，不能转换为销售单'
      return showAlert(`${reason}\n请在【交易明细】中关联内部商品后重试!`)
    }
    if (!isPlain(remark)) return toastShow(NOT_PLAIN)
    if (!(await showConfirm('您要将选中的订单转为销售单吗？'))) return
    // The ticket is named after the order, 'eshopOrder sale 12' for id 12, so another try for the
    // same order asks for it under the same name.
    await run(
      async (ticket) => {
        // The sale takes what is stored, which should be what she sees.
        if (isDirty.value && !(await agreed(saveOrderSale(await saleDataToStore(draft))))) return
        // By now the edits are stored or there were none, so if the conversion is refused next,
        // the form does not count as unsaved.
        keepAsSaved()
        const { statusCode, content } = await withSpinner(transToWholesaleOrder(id, ticket))
        if (statusCode === StatusCode.failure)
          return showAlert(conversionRefusal(orderSn)(content ?? ''))
        if (statusCode !== StatusCode.success) return
        await showAlert('转销售单成功', { button: '确认' })
        await back()
      },
      ticketOf(`eshopOrder sale ${id}`),
    )
  }

  const sendOrder = (draft: Draft) => {
    const { id: orderId, orderSn = '' } = draft.order.eshopOrderVO
    const { deliveryType: kind, deliverySn: number } = draft.order.eshopOrderDeliveryVO
    // Only a delivery by company needs a number; the other kinds go through without one.
    if (kind === EshopDelivery.byCompany && !number?.trim()) return toastShow('物流单号不能为空！')
    return run(
      async (ticket) => {
        const request = shipEshopOrder(orderId, await deliveryToSend(draft), ticket)
        if (!(await agreed(request, shippingRefusal(orderSn)))) return
        toastShow('发货成功！')
        // Shipping stores the delivery but not the header. With an edited remark, for instance,
        // the strings differ, the guard stays up and leaving can still warn her.
        if (header() === savedHeader) markSaved()
        // Told before going back, so whoever opened this screen knows of the shipment by the time
        // it shows again.
        params.onSent?.()
        await back()
      },
      ticketOf(`eshopOrder shipment ${orderId}`),
    )
  }

  async function printSheet({ order }: Draft) {
    if (!(await showConfirm('您要打印快递单吗？'))) return
    const { orderSn: sn = '', remark = '', eshopId } = order.eshopOrderVO
    // The shop is read only for its sender address. If that fails, the sheet is printed without a
    // sender.
    const shop = eshopId ? await whileHere(unlessFailed(getEshop(eshopId))) : undefined
    const { consignee: name = '', cellphone: phone = '' } = order.eshopOrderConsigneeVO
    const address = wholeAddress(order.eshopOrderConsigneeVO)
    // No sale bears this number, so the receiver comes along.
    const sender = shop && senderOfShop(shop.eshopSendAddressVO)
    const receivers = [{ name, phone, address, remark, sender }]
    await goBluetoothPrintList({ orderType: OrderType.logisticsOrder, sn, receivers })
  }

  async function remove({ order }: Draft) {
    if (!(await showConfirm('您确定要删除该订单吗?', { danger: true }))) return
    await run(async () => {
      if (!(await agreed(deleteEshopOrder(order.eshopOrderVO.id)))) return
      // The order is gone, so edits to it no longer matter, and the guard must not hold up the way
      // back.
      markSaved()
      await showAlert('删除订单成功')
      await back()
    })
  }

  async function chooseAccount({ order, names }: Draft) {
    const account = await pickAccount({ selectedId: order.eshopOrderVO.accountId || undefined })
    // Leaving the picker without a choice keeps the account and its name as they were.
    if (!account) return
    order.eshopOrderVO.accountId = account.id
    names.account = account.name
  }

  async function chooseStorehouse({ order, names }: Draft) {
    const selectedId = order.eshopOrderVO.storehouseId || undefined
    const storehouse = await pickStorehouse({ selectedId })
    if (!storehouse) return
    order.eshopOrderVO.storehouseId = storehouse.id
    names.storehouse = storehouse.name
  }

  async function chooseCompany({ order, names }: Draft) {
    const selected = order.eshopOrderDeliveryVO.deliveryId || null
    const company = await pickDeliveryCompany({ selected })
    if (!company) return
    order.eshopOrderDeliveryVO.deliveryId = company.id
    names.company = company.name
  }

  async function scanNumber({ order }: Draft) {
    const code = await scanCode()
    if (code) order.eshopOrderDeliveryVO.deliverySn = code
  }

  async function editConsignee({ order }: Draft) {
    const consignee = await openConsigneeWindow({ consignee: order.eshopOrderConsigneeVO })
    if (consignee) order.eshopOrderConsigneeVO = consignee
  }

  function showMore(tap: Event, draft: Draft) {
    const { deliveryId, deliverySn = '' } = draft.order.eshopOrderDeliveryVO
    const query = () =>
      showDeliveryTraces({ deliveryId: deliveryId || null, deliverySn }, { withoutPhone: true })
    // Tracing needs both a company and a number. If either is missing, its entry is false instead
    // of an item.
    return showMenu(tap, [
      { text: '打印快递单', icon: 'description', run: () => printSheet(draft) },
      !!deliveryId && !!deliverySn && { text: '查物流', icon: 'logistics', run: query },
      { text: '删除', icon: 'delete-o', danger: true, run: () => remove(draft) },
    ])
  }

  // unlinked counts the lines that would stop transOrder, by the same test, and is undefined until
  // the order has loaded.
  return {
    load,
    saving,
    save,
    transOrder,
    sendOrder,
    showMore,
    linkGoods,
    editConsignee,
    chooseAccount,
    chooseStorehouse,
    chooseCompany,
    scanNumber,
    unlinked: computed(
      () =>
        load.data.value?.order.eshopOrderDtVOList.filter((line) => !line.eshopGoodsMapVO).length,
    ),
  }
}
