/*
 * Builds print layouts for a purchase or a purchase return, one from a stored document and one
 * from fixed sample values. Both pass their data to purchaseOrderPrintData, so a sample goes
 * through the same builder as a real document. For a stored one all fetching is over before the
 * layout is handed back; the layout then only needs a context.
 */
import { getAccountFinder } from '@/domain/accounts/api'
import type { LayOut } from '@/domain/printing/layout/receipt'
import { getSupplierBalance } from '@/features/suppliers/api'
import { unlessFailed } from '@/foundation/core/http'
import { roundHalfUp } from '@/foundation/core/numbers/exact'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import { getPurchase, getPurchaseSerialNos } from '../api'
import type { PurchaseKind } from '../kinds'
import { asTold } from '../rules/savedPurchases'
import { toPurchaseOrder } from '../wire'
import { purchaseOrderPrintData } from './purchaseOrder'

export async function loadDocument(kind: PurchaseKind, purchaseSn: string): Promise<LayOut> {
  const { order, orderGood } = await getPurchase(kind, purchaseSn)
  // These need the order but not one another, hence the parallel wait. Only the balance may fail
  // without failing the whole load.
  const [owed, serialNos, { accountItemOf }] = await Promise.all([
    unlessFailed(getSupplierBalance(order.supplierId)),
    getPurchaseSerialNos(kind, purchaseSn, orderGood),
    getAccountFinder(),
  ])
  const otherCostName = accountItemOf(order.otherAccountItemId)?.name
  // A balance of 0 is still passed on; only a missing one becomes undefined.
  const balance = owed == null ? undefined : roundHalfUp(owed, moneyPlaces())
  const lines = { orderGood: orderGood.map(asTold), serialNos }
  return (context) =>
    purchaseOrderPrintData(context, kind, { order, ...lines, otherCostName, balance })
}

const SAMPLE_LINES = [
  {
    goodsSn: 'A001',
    goodName: '天然矿泉水',
    specs: '550ml',
    unit: '箱',
    mainUnitName: '瓶',
    rate: 24,
    unitQuantity: 10,
    price: 30,
    discount: 90,
    truePrice: 27,
    trueAmount: 270,
  },
  {
    goodsSn: 'B012',
    goodName: '薯片',
    specs: '番茄味',
    unit: '袋',
    batchSn: 'P0601',
    remark: '轻拿轻放',
    unitQuantity: 25,
    price: 4.5,
    truePrice: 4.5,
    trueAmount: 112.5,
  },
]

export const loadSample =
  (kind: PurchaseKind): LayOut =>
  (context) => {
    // The sums agree with the sample lines: 270 + 112.5 = 382.5, plus 10, less 0.5 makes 392, and
    // 300 paid leaves the balance of 92.
    const order = toPurchaseOrder({
      purchaseSn: `${kind.prefix}202401010001`,
      businessTime: context.now,
      remark: '货到付清',
      supplierName: '示例供应商',
      handlerName: '张三',
      depotName: '总仓',
      trueTotalAmount: 382.5,
      otherCost: 10,
      wipeZero: 0.5,
      alreadyPaid: 300,
    })
    return purchaseOrderPrintData(context, kind, {
      order,
      orderGood: SAMPLE_LINES,
      serialNos: [],
      balance: 92,
    })
  }
