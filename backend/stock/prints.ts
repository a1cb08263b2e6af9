/*
 * Builds the part of the backend that prints stock documents, from reader functions that the
 * caller hands in. The same readers feed two ways out: endpoints that give a document as plain
 * data for mobile printing, and prints that lay it out on paper. A reader that is not given is
 * replaced by `missing`, so its document is refused while the entry itself stays in place. The
 * field tables at the top pair the names of print fields with their labels and are spread into
 * each print's list.
 */
import { OrderType } from '@/foundation/core/constants/orderType'
import { sampleStoreOrder } from '@/features/stock/print/samples'
import {
  type PrintableStoreOrder,
  STORE_PAPERS,
  storeOrderPrintData,
} from '@/features/stock/print/storeOrder'
import {
  type PrintableTransfer,
  transferOrderPrintData,
} from '@/features/stock/print/transferOrder'
import { type Area, type Call, endpoint } from '../frame/area'
import { refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'
import type { Print } from '../printing/prints'

/** Checks the user's right. With `lineIds` it gives those lines only. */
type Reader<Document> = (call: Call, sn: string, lineIds?: number[]) => Document

/** How each kind of document is read for its paper. */
interface Readers {
  transfer?: Reader<PrintableTransfer>
  storeIn?: Reader<PrintableStoreOrder>
  storeOut?: Reader<PrintableStoreOrder>
  pendingOut?: Reader<PrintableStoreOrder>
  /** Its number is those of several documents, joined by commas. */
  pickList?: Reader<PrintableStoreOrder>
}

const missing = () => refuse('单据不存在或已被删除')

const GOODS_FIELDS = { goodsSn: '货号', goodsName: '商品名称', goodsSpec: '规格' }
const END_FIELDS = { remark: '单据备注', printTime: '打印时间' }
const PICK_FIELDS = {
  sourceSn: '关联单号',
  oppositeName: '往来单位',
  storehouseName: '仓库',
  ...GOODS_FIELDS,
  barCode: '条码',
  storageLocation: '库位',
  quantity: '数量',
  unit: '单位',
  goodsRemark: '商品备注',
  totalQuantity: '合计数量',
}
const STORE_FIELDS = {
  ordersSn: '单号',
  businessTime: '日期',
  handlerName: '经手人',
  ...PICK_FIELDS,
}

/**
 * Months count from 0 in `Date.UTC`, so this is 1 January 2024, 02:00 UTC, which is 10:00 at
 * UTC+8.
 */
const STORE_OUT_SAMPLE = sampleStoreOrder({
  outSn: 'CK202401010001',
  orderSn: 'XS202401010001',
  clientName: '示例客户',
  businessTime: Date.UTC(2024, 0, 1, 2),
})

export function stockPrints(readers: Readers): Area {
  // `pendingOut` and `pickList` get no default here because no endpoint uses them; `storePrint`
  // looks them up by kind and has its own fallback.
  const { transfer = missing, storeIn = missing, storeOut = missing } = readers

  const storePrint = (kind: keyof typeof STORE_PAPERS, orderType: number, fields: object) =>
    ({
      orderType,
      name: STORE_PAPERS[kind].kindName,
      isServerBuilt: kind === 'pendingOut' || kind === 'pickList',
      fields: { ...fields, ...END_FIELDS },
      layOut(context, call, { orderSn, orderDetailIds }) {
        const order = (readers[kind] ?? missing)(call, orderSn, orderDetailIds)
        // Only a store-out can show prices, and for the other kinds the setting is not even read.
        // `Number` lets the text '1' count like the number 1.
        const showsPrices =
          kind === 'storeOut' && Number(readSetting(call.db, 'showStoreOutPrice')) === 1
        return storeOrderPrintData(context, STORE_PAPERS[kind], order, showsPrices)
      },
    }) satisfies Print

  // Gives the whole document, as no `lineIds` are passed on. The document is spread last, so a
  // `statusCode` of its own would replace the 1.
  const readEndpoint = (action: string, parameter: string, read: Reader<object>) =>
    endpoint(`/admin/inner/storehouse/${action}GetForMobilePrint.ac`, (call) => ({
      statusCode: 1,
      ...read(call, call.input.text(parameter)),
    }))

  return {
    endpoints: [
      readEndpoint('storeTransferOrder/storeTransferOrder', 'orderNo', transfer),
      readEndpoint('win/storeInOrders', 'ordersSn', storeIn),
      readEndpoint('wout/storeOutOrders', 'ordersSn', storeOut),
    ],
    prints: [
      {
        orderType: OrderType.transferOrder,
        name: '库存调拨单',
        isServerBuilt: false,
        fields: {
          ...GOODS_FIELDS,
          outStoredCount: '调出仓库存',
          inStoredCount: '调入仓库存',
          transferNumber: '调拨数量',
          transferPrice: '单价',
          ...END_FIELDS,
        },
        // Line ids are not used here: a transfer is printed whole.
        layOut: (context, call, { orderSn }) =>
          transferOrderPrintData(context, transfer(call, orderSn)),
      },
      storePrint('storeIn', OrderType.storeInOrder, STORE_FIELDS),
      {
        ...storePrint('storeOut', OrderType.storeOutOrder, {
          ...STORE_FIELDS,
          truePrice: '单价',
          trueAmount: '金额',
        }),
        sample: { name: 'storeOutOrder', reply: { statusCode: 1, ...STORE_OUT_SAMPLE } },
      },
      storePrint('pendingOut', OrderType.storeWoutOrder, STORE_FIELDS),
      storePrint('pickList', OrderType.pickGoodsOrder, PICK_FIELDS),
    ],
  }
}
