/*
 * Turns a saved order into the sections of a workbook. The order is fetched first, the user then
 * picks columns and document information, and only after that are the info block and the rows
 * built and handed to the exporter. Both are built in full; the chosen fields go along to the
 * sheet builder. The last accepted choice is remembered on the device and preselected next time.
 */
import { setting } from '@/domain/company/settings'
import { getTotalAmount, statusOfState } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import { AppContext } from '@/foundation/core/appContext'
import type { InfoItem } from '@/foundation/core/export/types'
import { remembered } from '@/foundation/core/remembered'
import { product, roundHalfUp, toFixed } from '@/foundation/core/numbers/exact'
import { hasCents, moneyPlaces, placesOfAmount } from '@/foundation/core/numbers/money'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { toastHint, withSpinner } from '@/foundation/platform'
import { exportExcelTableByImgeScale } from '@/foundation/services/export/exportFiles'
import { chooseMany } from '@/foundation/widgets'
import { getOrder } from '../api'
import { lineMark } from '../lineMark'
import { moneyTexts, type OrderKind } from '../orderKinds'
import { moneyWaysOf } from '../rules/exchange'
import { moneyIn } from '../rules/savedOrders'
import { getShowSaleTableColumns, ORDER_INFO } from '../rules/sharing/exportTemplate'
import { getSaleExportExcelData } from '../rules/sharing/orderSheet'
import type { OrderDetail } from '../types'

/**
 * Checks each item, because what the device has stored could be of any shape. An empty list
 * passes.
 */
const isTextList = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((item) => typeof item === 'string')

/**
 * Holds the `val` keys of the chosen fields, the same keys by which the chooser tells its items
 * apart.
 */
const lastFields = remembered('saleExportFields', { for: 'device', as: isTextList })

/** The fields that the user wants to show. */
async function chooseFields(isDraft: boolean) {
  const columns = getShowSaleTableColumns({
    batches: setting('goodsBatchEnable'),
    storeDocuments: setting('woutOrWinStore'),
    serialNos: setting('snlistEnable'),
    isDraft,
  })
  const items = [...columns, ...ORDER_INFO]
  // Preselected until the device has a remembered choice.
  const usual = items.filter(({ show }) => show).map(({ val }) => val)
  const chosen = await chooseMany({
    title: '导出内容',
    items,
    searchable: false,
    key: ({ val }) => val,
    text: ({ text }) => text,
    note: ({ isInfo }) => (isInfo ? '单据信息' : undefined),
    selected: lastFields.value ?? usual,
  })
  if (!chosen) return undefined
  // `every` is also true for an empty list, so choosing nothing ends here just like choosing
  // document information alone. Returning before the choice is stored keeps the last usable one.
  if (chosen.every(({ isInfo }) => isInfo)) {
    toastHint('请至少选择一列')
    return undefined
  }
  lastFields.value = chosen.map(({ val }) => val)
  return chosen
}

/**
 * Builds every entry first and drops the empty ones at the end, so an entry is left out by giving
 * it the value ''.
 */
function infoOf({ order, orderGood, saleCombinedPays }: OrderDetail): Record<string, InfoItem> {
  const texts = moneyTexts(moneyWaysOf(order, orderGood))
  const { alreadyPaid } = moneyIn(order, saleCombinedPays)
  const amount = (value: number) => toFixed(value, placesOfAmount(value))
  // For amounts that matter only when there are any: other costs of 0 become '' and lose their
  // entry, while a total due of 0 goes through `amount` and stays.
  const amountBesides = (value: number) => (value === 0 ? '' : amount(value))
  const all: Record<string, InfoItem> = {
    ordersSn: { title: '单号', value: order.ordersSn },
    businessTime: { title: '开单时间', value: dateFormat(order.businessTime, DATE_MINUTE) },
    clientName: { title: '客户', value: order.clientName || AppContext.noClientName },
    depotName: { title: '仓库', value: order.depotName },
    salerName: { title: '销售员', value: order.salerName },
    handlerName: { title: '制单人', value: order.handlerName },
    couponPromotionAmount: {
      title: '优惠券',
      value: amountBesides(order.couponPromotionAmount),
    },
    promotionAmount: { title: '积分抵扣', value: amountBesides(order.promotionAmount) },
    otherCost: {
      title: order.otherAccountItemName || '其他费用',
      value: amountBesides(order.otherCost),
    },
    wipeZero: { title: '抹零', value: amountBesides(order.wipeZero) },
    amountDue: { title: texts.due, value: amount(getTotalAmount(order)) },
    alreadyPaid: {
      title: texts.paid,
      value: alreadyPaid === undefined ? '' : amount(alreadyPaid),
    },
    orderRemark: { title: '备注', value: order.remark },
  }
  // Only '' is dropped. An unknown paid amount was turned into '' above, but a paid amount of 0 is
  // a text by now and stays.
  return Object.fromEntries(Object.entries(all).filter(([, { value }]) => value !== ''))
}

const inBrackets = (text?: string) => (text ? `（${text}）` : '')

const dateText = (time?: number) => (time ? dateFormat(time, 'yyyy-MM-dd') : '')

function rowsOf({ orderGood, serialNos }: OrderDetail, kind: OrderKind) {
  // One line whose true amount has cents sets the places for the whole column, so the rows don't
  // differ in rounding.
  const isInCents = orderGood.some((line) => hasCents(line.trueAmount))
  const places = isInCents ? moneyPlaces() : ServerConfig.pricePrecision
  // `amount` is price times quantity before any discount: 12.5 times 3 gives 37.5. `trueAmount`
  // loses its sign, so a line of -30 shows as 30. The stored batch quantity is given only for a
  // line with a batch number. Serial numbers come as one list for the whole order and are matched
  // to their line by its id; a line without any gets ''.
  return orderGood.map((line) => ({
    type: line.type,
    imgUrl: line.imgUrl,
    goodsSn: line.goodsSn,
    goodName: line.goodName + inBrackets(lineMark(kind.isReturn, line)),
    specs: line.specs,
    barCode: line.barCode,
    unit: line.unit,
    unitQuantity: line.unitQuantity,
    price: line.price,
    discount: line.discount,
    amount: roundHalfUp(product(line.price, line.unitQuantity), places),
    truePrice: line.truePrice,
    trueAmount: Math.abs(line.trueAmount),
    batchSn: line.batchSn,
    produceDate: dateText(line.produceDate),
    expireDate: dateText(line.expireDate),
    batchSnNumber: line.batchSn && line.batchStored,
    serialNoOperate: serialNos
      .filter(({ ordersDtId }) => ordersDtId === line.id)
      .map(({ serialNo }) => serialNo)
      .join(','),
    remark: line.remark,
  }))
}

/**
 * Makes a workbook of a saved order and shares it. Answers whether the user has sent it: not when
 * she has changed her mind, or sharing has failed.
 */
export async function shareOrderExcel(ordersSn: string, kind: OrderKind): Promise<boolean> {
  // Fetched before the fields are chosen, because the columns on offer depend on whether the order
  // is a draft.
  const detail = await withSpinner(getOrder(ordersSn, kind.itemType))
  const shown = await chooseFields(detail.order.state === ORDER_STATE.draft)
  if (!shown) return false
  // Without a company the title begins with the document's name; a state without a status text
  // adds no brackets.
  const name = AppContext.mainCompany?.comName ?? ''
  const status = statusOfState(detail.order.state)
  return exportExcelTableByImgeScale({
    fileName: `${kind.texts.name}${ordersSn}`,
    sections: getSaleExportExcelData(
      {
        title: `${name}${kind.texts.name}${inBrackets(status?.text)}`,
        isReturn: kind.isReturn,
        info: infoOf(detail),
        lines: rowsOf(detail, kind),
      },
      shown,
    ),
    generation: 'first',
    isShare: true,
    usualScale: setting('scaleImage'),
  })
}
