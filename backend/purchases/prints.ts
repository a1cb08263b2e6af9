/*
 * Describes how purchase orders and returns are printed, and counts their prints. Both the layout
 * and the count go through the same check, which finds the document and asks for the print right
 * of its kind. The layout itself is borrowed from the app.
 */
import { PURCHASE, PURCHASE_RETURN, type PurchaseKind } from '@/features/purchases/kinds'
import { purchaseOrderPrintData } from '@/features/purchases/print/purchaseOrder'
import { readAsked } from '../books/documents'
import { readSupplier } from '../books/suppliers'
import { type Call, endpoint, requireRight } from '../frame/area'
import { ok } from '../frame/replies'
import type { Print } from '../printing/prints'
import { RIGHTS } from './kinds'
import { purchaseHeader, purchaseLines } from './readPurchase'

/** A purchase order or a return, for a user who may print it. */
function printablePurchase({ db, user }: Call, purchaseSn: string) {
  // The right depends on the kind, so the document has to be read first.
  const stored = readAsked({ db, user }, purchaseSn, 'purchase', 'purchaseReturn')
  requireRight(user, RIGHTS[stored.kind === 'purchase' ? 'purchase' : 'purchaseReturn'].print)
  return stored
}

/**
 * These keys are the names that a template stores as chosen. Only the labels of the amount due and
 * the amount paid differ between the two kinds.
 */
const fieldsOf = ({ texts }: PurchaseKind) => ({
  ordersSn: '单号',
  businessTime: '日期',
  supplierName: '供应商',
  handlerName: '制单人',
  depotName: '仓库',
  goodsSn: '货号',
  goodsName: '商品名称',
  goodsSpec: '规格',
  quantity: '数量',
  unit: '单位',
  price: '原价',
  discount: '折扣',
  truePrice: '折后价',
  barCode: '条码',
  trueAmount: '金额',
  batchSn: '批次',
  serialNo: '序列号',
  goodsRemark: '商品备注',
  totalQuantity: '合计数量',
  totalAmount: '商品金额',
  otherCost: '其他费用',
  wipeZero: '抹零',
  trueTotalAmount: texts.due,
  totalAmountCN: '大写金额',
  alreadyPaid: texts.paid,
  remark: '单据备注',
  printTime: '打印时间',
})

/**
 * Each name must be a key of fieldsOf, or it leaves nothing off.
 */
const LEFT_OFF = ['goodsSn', 'barCode', 'price', 'discount', 'totalAmountCN']

/** Purchases are laid out by the app and returns by the server, so that both ways can be tried. */
export const purchasePrints = [PURCHASE, PURCHASE_RETURN].map((kind): Print => ({
  orderType: kind.orderType,
  name: kind.texts.name,
  isServerBuilt: kind.isReturn,
  fields: fieldsOf(kind),
  leftOff: LEFT_OFF,
  layOut(context, call, { orderSn }) {
    const { db, user } = call
    // The right is checked before anything else of the document is read.
    const stored = printablePurchase(call, orderSn)
    // The serial numbers below find their goods by position, so these lines must keep the order of
    // the stored ones. Two serial numbers on the first line and one on the second make three
    // entries, the third with the goods number of orderGood[1].
    const orderGood = purchaseLines(db, stored, user)
    return purchaseOrderPrintData(
      context,
      stored.kind === 'purchase' ? PURCHASE : PURCHASE_RETURN,
      {
        order: purchaseHeader(db, stored, user),
        orderGood,
        serialNos: stored.lines.flatMap(({ serialNos }, index) =>
          serialNos.map((serialNo) => ({ serialNo, goodsSn: orderGood[index]?.goodsSn })),
        ),
        otherCostName: db.value<string>(
          'SELECT name FROM accountItems WHERE id = ?',
          stored.accountItemId,
        ),
        balance: stored.supplierId ? readSupplier(db, stored.supplierId).balance : 0,
      },
    )
  },
}))

// A print changes nothing in the order, so an open editor keeps its lock version.
export const printCountEndpoint = endpoint(
  '/admin/inner/orders/purchase/addPrintCounts.ac',
  (call) => {
    // Counting asks for the same right as printing. An order with 2 prints is written back with 3.
    const { id, printCounts } = printablePurchase(call, call.input.text('orderSn'))
    call.db.update('documents', id, { printCounts: printCounts + 1 })
    return ok()
  },
)
