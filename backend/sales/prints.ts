/*
 * Provides what is printed of sale orders and returns. An order is first read for a user with the
 * right to it, then turned into the reply the app knows, with names, client balance and goods
 * looked up. That reply either goes to the app, which lays it out itself, or passes through
 * layOut() here, which sorts the goods and uses the app's own code to make the print data. The
 * list of prints names the fields a template can contain.
 */
import type { PrintedLineReply } from '@/domain/documents/print/printableLines'
import { OrderType } from '@/foundation/core/constants/orderType'
import { type PrintedOrderReply, toPrintableOrder } from '@/features/sales/print/printableOrder'
import type { SALE_FIELDS } from '@/features/sales/print/saleFields'
import { saleOrderPrintData } from '@/features/sales/print/saleOrder'
import { findGoods, readUnits } from '../books/catalogue/read'
import { findClient } from '../books/clients'
import { readAsked } from '../books/documents'
import { DIRECTION, type StoredDocument } from '../books/types'
import { numbersAsSeenBy } from '../clients/records/read'
import { type Call, endpoint, requireRight } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { payOrChargeOf, readCombinedPays, readSaleOrder } from './readOrder'
import type { Print } from '../printing/prints'
import { companyOf } from '../session/company'

/**
 * Keyed by the kind of document and then by what the user wants to do, so that callers of
 * readFor() don't need to know the kind beforehand.
 */
const RIGHTS = {
  sale: { print: 'wholesaleOrderPrint', view: 'wholesaleOrderView' },
  saleReturn: { print: 'wholesaleRejectOrderPrint', view: 'wholesaleRejectOrderView' },
} as const

/** A sale order or a return, for a user who has one of these rights to it. */
function readFor({ db, user }: Call, ordersSn: string, ...rights: ('print' | 'view')[]) {
  const stored = readAsked({ db, user }, ordersSn, 'sale', 'saleReturn')
  // Only these two kinds can come back from the read above, so whatever is not a sale is a return.
  const rightsToIt = RIGHTS[stored.kind === 'sale' ? 'sale' : 'saleReturn']
  requireRight(user, ...rights.map((right) => rightsToIt[right]))
  return stored
}

/** What the client's earlier documents come to. */
function balanceBefore(db: Database, { clientId, businessTime, id }: StoredDocument) {
  // Compares time and id as a pair, so documents of the same moment are told apart by id and the
  // order never counts itself. For one at time 1000 with id 7, (1000, 6) is included and (1000, 8)
  // is not. In SQLite total() gives 0 where sum() would give NULL, and rounding removes the
  // residue of adding fractions, as in 0.1 + 0.2.
  const sql = `
    SELECT round(total(debtChange), 6) FROM documentAmounts
    WHERE clientId = ? AND state = 2 AND (businessTime, id) < (?, ?)`
  return db.value<number>(sql, clientId, businessTime, id)
}

function readLines(db: Database, { kind, lines }: StoredDocument): PrintedLineReply[] {
  const goodsIds = lines.map((line) => line.goodsId)
  // Loads the units of all the goods at once; the loop then only picks them out.
  const unitsOf = readUnits(db, goodsIds)
  return lines.map((line) => {
    const { rate, unitQuantity, quantity, price, discount, truePrice, trueAmount } = line
    // One missing article refuses the whole print, since a line without its goods would make the
    // document incomplete.
    const goods = findGoods(db, line.goodsId) ?? refuse('单据中有商品已被删除')
    const units = unitsOf(line.goodsId)
    // Finds nothing if the goods no longer have the unit of this line. Bar code and unit name then
    // fall back to those of the goods themselves.
    const unit = units.find(({ unitId }) => unitId === line.unitId)
    const attributes = db.value<string>('SELECT attributes FROM spus WHERE id = ?', goods.spuId)
    // The free attributes are spread first, so that an attribute that happens to be called price
    // or remark can't replace the line's own value.
    return {
      ...JSON.parse(attributes ?? '{}'),
      rate,
      unitQuantity,
      quantity,
      price,
      discount,
      truePrice,
      trueAmount,
      goodsSn: goods.goodsSn,
      goodName: goods.name,
      imgUrl: goods.imgUrl,
      specs: goods.specs,
      serialnoEnable: goods.serialnoEnable,
      barCode: unit?.barCode ?? goods.barCode,
      unit: unit?.unitName ?? goods.unit,
      mainUnitName: goods.unit,
      batchSn: db.value<string>('SELECT batchSn FROM batches WHERE id = ?', line.batchId),
      // In a return only, where other goods may have gone to the client in exchange.
      ...(kind === 'saleReturn' && { type: line.direction === DIRECTION.out ? 1 : 2 }),
      isGift: line.isGift,
      remark: line.remark,
      goodsUnitList: units.map(({ unitName, rate, main, salePrice }) => ({
        unitName,
        rate,
        main,
        salePrice,
      })),
    }
  })
}

function readPrintedOrder({ db, user, origin }: Call, stored: StoredDocument): PrintedOrderReply {
  const { ordersSn, state, businessTime, remark, trueTotalAmount, otherCost, wipeZero } = stored
  // A document may have no client. Its name, number, earlier balance and the extra data are then
  // left undefined.
  const client = findClient(db, stored.clientId ?? undefined)
  // The table name becomes part of the SQL text, so it has to be a literal from this code and must
  // not come from a request. The id is bound as usual, and null matches no row.
  const nameIn = (table: string, id: number | null) =>
    db.value<string>(`SELECT name FROM ${table} WHERE id = ?`, id)
  // The paid amount is given without its sign, and the direction of the money separately in
  // payOrCharge. Listing the order's keys in the satisfies clause makes the compiler complain when
  // the app's type gains a field that is not filled here.
  return {
    order: {
      ordersSn,
      state,
      businessTime,
      remark,
      trueTotalAmount,
      otherCost,
      wipeZero,
      promotionAmount: stored.promotionAmount,
      couponPromotionAmount: stored.couponPromotionAmount,
      alreadyPaid: Math.abs(stored.realAmount),
      payOrCharge: payOrChargeOf(stored),
      preOrdersType: readSaleOrder(db, stored.id).preOrdersType,
      clientName: client?.clientName,
      contactNumber: client && numbersAsSeenBy(user, client).cellphone,
      depotName: nameIn('storehouses', stored.storehouseId),
      salerName: nameIn('staff', stored.salerId),
      handlerName: nameIn('staff', stored.handlerId),
      otherAccountItemName: nameIn('accountItems', stored.accountItemId),
      beforeBalance: client && balanceBefore(db, stored),
      orderURL: `${origin}/brd/static/view#/offlineOrderDetail?sn=${ordersSn}&cid=${companyOf(db).id}`,
    } satisfies Record<keyof PrintedOrderReply['order'], unknown>,
    orderGood: readLines(db, stored),
    saleCombinedPays: readCombinedPays(db, stored),
    extraData: client && { banlance: client.balance, clientScore: client.score },
  }
}

/** A remote request names the order of the goods: "asc" is what the screens show as descending. */
function sortLines(lines: PrintedLineReply[], printSortConfig?: string): void {
  // The setting has the form "goodsSn&asc". Without one, or with "detail", the goods stay in the
  // order in which they were entered.
  const [field, direction] = (printSortConfig ?? '').split('&')
  if (!field || field === 'detail') return
  // Any field other than goodsSn sorts by name, and goods without the text come first or last as
  // an empty one.
  const textOf = (line: PrintedLineReply) =>
    (field === 'goodsSn' ? line.goodsSn : line.goodName) ?? ''
  // So "goodsSn&asc" puts B2 before A1, and any other direction A1 before B2.
  const sign = direction === 'asc' ? -1 : 1
  // Sorts the given array in place, on which layOut() relies: it ignores the result and goes on
  // with the same reply.
  lines.sort((one, other) => sign * textOf(one).localeCompare(textOf(other), 'zh'))
}

/**
 * Makes the finished print data of one order, for both kinds of document. Here only the right to
 * print will do.
 */
const layOut: Print['layOut'] = (context, call, { orderSn, printSortConfig }) => {
  const stored = readFor(call, orderSn, 'print')
  const reply = readPrintedOrder(call, stored)
  // Has to run before the goods are sorted. The stored lines and the goods of the reply still
  // match by index at this point; after sorting, a serial number would be listed under another
  // article.
  const serialNos = stored.lines.flatMap((line, index) =>
    line.serialNos.map((serialNo) => ({
      serialNo,
      goodsSn: reply.orderGood?.[index]?.goodsSn ?? '',
    })),
  )
  sortLines(reply.orderGood ?? [], printSortConfig)
  const orderType = stored.kind === 'sale' ? OrderType.saleOrder : OrderType.saleReturnOrder
  return saleOrderPrintData(context, toPrintableOrder(reply, orderType, serialNos))
}

/**
 * Requires a label for each field the app can print and allows further ones, so a field added to
 * SALE_FIELDS without a label here does not compile.
 */
type Fields = Record<(typeof SALE_FIELDS)[number], string> & Record<string, string>

/**
 * Sales and returns share their labels except for three: the amount due, the amount paid, and what
 * remains open. Those are passed in.
 */
const fieldsOf = (due: string, paid: string, open: string): Fields => ({
  ordersSn: '单号',
  businessTime: '日期',
  clientName: '客户',
  contactNumber: '客户电话',
  salerName: '销售员',
  handlerName: '制单人',
  depotName: '仓库',
  goodsSn: '货号',
  goodsName: '商品名称',
  goodsSpec: '规格',
  barCode: '条码',
  quantity: '数量',
  unit: '单位',
  price: '原价',
  discount: '折扣',
  truePrice: '折后价',
  trueAmount: '金额',
  batchSn: '批次',
  serialNo: '序列号',
  goodsRemark: '商品备注',
  totalQuantity: '合计数量',
  totalAmount: '商品金额',
  promotion: '优惠',
  otherCost: '其他费用',
  wipeZero: '抹零',
  trueTotalAmount: due,
  totalAmountCN: '大写金额',
  alreadyPaid: paid,
  accountName: '结算账户',
  thisDebt: open,
  lastDebt: '上次欠款',
  accumulateDebt: '累计欠款',
  clientScore: '客户积分',
  remark: '单据备注',
  printTime: '打印时间',
  isNeedSpecInfoToNewLine: '规格信息换行显示',
  unitInSingleColumn: '单位单独一列',
  mainUnit: '主单位',
  mainUnitPrice: '主单位售价',
  unitConvert: '单位换算',
  unitConvertToMainUnit: '换算为主单位',
  unitConvertToMainUnitShowTotal: '单位换算合计',
  totalQuantityUnitConvert: '数量合计按单位换算',
})

/** So that an item takes one or two lines. */
const LEFT_OFF = [
  ...['contactNumber', 'salerName', 'depotName', 'goodsSn', 'barCode', 'price', 'discount'],
  ...['batchSn', 'goodsRemark', 'totalAmountCN', 'accountName', 'clientScore'],
  ...['isNeedSpecInfoToNewLine', 'unitInSingleColumn', 'mainUnit', 'mainUnitPrice'],
  ...['unitConvert', 'unitConvertToMainUnit', 'unitConvertToMainUnitShowTotal'],
  'totalQuantityUnitConvert',
]

/** Sales are laid out by the app and returns by the server, so that both ways can be tried. */
export const salePrints: Print[] = [
  {
    orderType: OrderType.saleOrder,
    name: '销售单',
    isServerBuilt: false,
    fields: fieldsOf('应收金额', '实收金额', '本单欠款'),
    leftOff: LEFT_OFF,
    layOut,
  },
  {
    orderType: OrderType.saleReturnOrder,
    name: '销售退货单',
    isServerBuilt: true,
    fields: fieldsOf('应退金额', '实退金额', '本单未退'),
    leftOff: LEFT_OFF,
    layOut,
  },
]

export const printEndpoints = [
  // The picture of an order is drawn from it too, and sent by whoever may see the order.
  endpoint('/admin/inner/sale/wholesaleOrdersGetForMobilePrint.ac', (call) => ({
    ...ok(),
    ...readPrintedOrder(call, readFor(call, call.input.text('ordersSn'), 'print', 'view')),
  })),

  // A print changes nothing in the order, so an open editor keeps its lock version.
  endpoint('/admin/inner/sale/addPrintCounts.ac', (call) => {
    // Counting takes the right to print, whereas the request above is also open to users who may
    // only view the order.
    const { id, printCounts } = readFor(call, call.input.text('orderSn'), 'print')
    call.db.update('documents', id, { printCounts: printCounts + 1 })
    return ok()
  }),
]
