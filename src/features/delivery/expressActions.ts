/*
 * Carries out what a user can do with express orders: edit, print, trace and delete a single one,
 * or print a ticked batch. Editing and `print` check the right first and then ask whether to go on
 * if the linked document is revoked, while a batch asks once for the whole selection. After that
 * the kind of the order picks the printing function, one set for waybills and another for ordinary
 * express sheets. An action that cannot go on tells the user by a toast or an alert and returns.
 */
import {
  eorderBluetooth,
  expressArrayBluetooth,
  orderFastPrint,
  orderOnlineFastPrint,
} from '@/domain/printing/parcels/parcelPrints'
import { showTraces } from '@/domain/documents/delivery/traces'
import {
  checkRight,
  defineWindow,
  showAlert,
  showConfirm,
  toastShow,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { type MenuItem, showActions, type WithGaps } from '@/foundation/widgets'
import { deleteExpressOrder, findCarrier, getReferences } from './expressApi'
import type { LinkedOrder } from './expressTypes'
import { isRevoked, isWaybill, linked } from './rules/expressOrders'
import { cancelSubscription, type Place } from './subscription'

// What can be done with an express order, in whichever list it stands.

const openEditor = defineWindow(() => import('./expressEdit/ExpressEditor.vue'))
const openRemark = defineWindow(() => import('./remarks/OrderRemarkWindow.vue'))

/**
 * Asks nothing and gives true for an order whose document still stands. `action` is set into the
 * question as it is, so it must read as a verb phrase.
 */
async function mayGoOn(order: LinkedOrder, action: string): Promise<boolean> {
  if (!isRevoked(order)) return true
  const question = `该物流信息关联业务单据已撤销，是否继续${action}？`
  return showConfirm(question, { title: '', buttons: ['取消', '确认'] })
}

export const addWaybill = () => openEditor({})

export async function editExpressOrder(order: LinkedOrder, place?: Place): Promise<void> {
  // The right comes before the question, so a user without it is not asked about the revoked
  // document.
  if (!checkRight('expressOrderEdit') || !(await mayGoOn(order, '编辑物流信息'))) return
  // The names may still be on their way to the list.
  const named = order.deliveryCompanies ? order : linked(order, await whileHere(getReferences()))
  await openEditor({ order: named, place })
}

async function remove({ id, deliverySn }: LinkedOrder) {
  if (!id) return toastShow('物流信息异常')
  if (deliverySn) return showAlert('无法删除已订阅的物流信息！', { title: '' })
  if (!(await showConfirm('您确定要删除该物流信息？', { title: '', danger: true }))) return
  if (!(await withSpinner(deleteExpressOrder(id)))) return toastShow('删除失败')
  toastShow('删除成功', { duration: 'short' })
}

/**
 * `send` decides on sheet and printer. It is reached only with the right, with consent where the
 * document is revoked, and with an `orderSn` that is not empty.
 */
async function print(order: LinkedOrder, send: (orderSn: string) => Promise<void>) {
  if (!checkRight('expressOrderPrint') || !(await mayGoOn(order, '打印'))) return
  if (order.orderSn) await send(order.orderSn)
  else toastShow('单据异常')
}

export const fastPrint = (order: LinkedOrder) =>
  print(order, (orderSn) =>
    isWaybill(order) ? orderOnlineFastPrint(orderSn) : orderFastPrint([orderSn]),
  )

function printOnChosenPrinter(order: LinkedOrder) {
  // An ordinary sheet needs no delivery number, so it leaves before the check for one.
  if (!isWaybill(order)) return print(order, (orderSn) => expressArrayBluetooth([orderSn]))
  if (!order.deliverySn) return showAlert('该单据未订阅,无法打印')
  return order.orderSn ? eorderBluetooth(order.orderSn) : toastShow('单据异常')
}

/**
 * `order` is what remains after the two names are taken out: it still has the carrier's id, which
 * finds the carrier when the object itself is not there.
 */
export async function openQueryTraces({ logisticsCompany, deliverySn, ...order }: LinkedOrder) {
  // Its carrier may still be on its way to the list.
  const carrier = logisticsCompany ?? (await whileHere(findCarrier(order.logisticsCompanyId)))
  const { kdnCode, name: companyName } = carrier ?? {}
  return showTraces({ kdnCode, companyName, deliverySn, phone: order.recipientCellphone })
}

/**
 * A condition that does not hold leaves a gap in the array instead of an item. So cancelling is
 * offered only for a waybill with a number, and deletion not within a shop order.
 */
export const expressOrderMenu = (order: LinkedOrder, place?: Place): WithGaps<MenuItem> => [
  { text: '编辑物流', run: () => editExpressOrder(order, place) },
  {
    text: isWaybill(order) ? '面单备注' : '快递备注',
    right: 'expressOrderEdit',
    run: () => openRemark({ order }),
  },
  {
    text: isWaybill(order) ? '电子面单打印' : '快递单打印',
    right: 'expressOrderPrint',
    run: () => printOnChosenPrinter(order),
  },
  isWaybill(order) &&
    order.deliverySn && { text: '取消订阅', run: () => cancelSubscription(order, place) },
  !place?.isInShopOrder && { text: '删除', danger: true, run: () => remove(order) },
]

/** With revoked documents among them, the user decides. */
async function chooseToPrint(selected: readonly LinkedOrder[]) {
  if (!selected.some(isRevoked)) return selected
  // With 5 orders ticked and 2 of them revoked, the first choice prints 5 and the second 3. If all
  // are revoked the second gives an empty list, which ends in an alert later on.
  const choices = [
    { text: '全部打印', orders: selected },
    { text: '跳过撤销单据打印', orders: selected.filter((order) => !isRevoked(order)) },
  ]
  const title = '已选物流信息中部分关联业务单据已撤销，是否全部打印？'
  return (await showActions(choices, { title }))?.orders
}

/**
 * An order with an empty or missing `orderSn` yields an empty array here, which `flatMap` drops.
 */
const numbersOf = (orders: readonly LinkedOrder[]) => orders.flatMap(({ orderSn }) => orderSn || [])

async function printWaybills(orders: readonly LinkedOrder[]) {
  const printable = numbersOf(orders.filter(({ deliverySn }) => deliverySn))
  if (printable.length === 0) return showAlert('无可打印的电子面单')
  // With 10 orders chosen and 7 printable, the lines read 10, 3 and 7.
  const detail = [
    `已选择物流数：${orders.length}`,
    `未订阅物流数：${orders.length - printable.length}`,
    `可打印物流数：${printable.length}`,
    '打印仅支持已订阅的电子面单',
  ].join('\n')
  const options = { title: '批量打印详情', buttons: ['取消打印', '确定打印'] } as const
  if (await showConfirm(detail, options)) await eorderBluetooth(printable)
}

export async function batchPrint(selected: readonly LinkedOrder[], areWaybills: boolean) {
  const orders = checkRight('expressOrderPrint') && (await chooseToPrint(selected))
  // Stops on a missing right or when no choice was made. An empty list is truthy and passes, so
  // that it gets its own alert below.
  if (!orders) return
  if (areWaybills) await printWaybills(orders)
  else if (orders.length === 0) await showAlert('未选中任何数据')
  else await expressArrayBluetooth(numbersOf(orders))
}
