/*
 * Lays out store-in, store-out and pending documents and pick lists as one receipt. A `StorePaper`
 * says which number and which quantity to read, and the context's `prints` says which fields the
 * template has chosen. Lines are first put in order, then one decision on prices governs the
 * columns and the total alike, and the finished parts go to `layOutReceipt`. A field that is not
 * chosen is passed on as a false value instead of being branched around.
 */
import {
  layOutFacts,
  layOutFigures,
  layOutReceipt,
  printAmount,
  type PrintContext,
  printMoney,
  printTime,
} from '@/domain/printing/layout/receipt'
import { type Column, layOutTable } from '@/domain/printing/layout/table'
import { getSeparatorLine } from '@/domain/printing/layout/text'
import { ORDER_STATE } from '@/domain/documents/types'
import type { Sent } from '@/foundation/core/http/sent'
import { sumBy, toBig } from '@/foundation/core/numbers/exact'
import { DATE_MINUTE } from '@/foundation/core/time/dates'
import type { PrintElement } from '@/foundation/plugins/printData'

type StoreLine = Sent<{
  id: number
  goodsSn: string
  goodName: string
  specs: string
  barCode: string
  unit: string
  /** Stored in, stored out and still to store out, each in the line's unit. */
  inNumber: number
  outNumber: number
  woutNumber: number
  truePrice: number
  trueAmount: number
  /** The names, joined. */
  storageLocations: string
  dtRemark: string
}>

/** A store-in, store-out or pending document, or a pick list, as the back end gives it for printing. */
export type PrintableStoreOrder = Sent<{
  order: {
    inSn: string
    outSn: string
    woutSn: string
    /** The document that it serves; of a pick list, all of them. */
    orderSn: string
    status: number
    businessTime: number
    storehouseName: string
    clientName: string
    supplierName: string
    handlerName: string
    remark: string
  }
  orderGoods: StoreLine[]
}>

/** How one kind of paper differs from the next. */
export interface StorePaper {
  kindName: string
  /**
   * Names the header field that holds the paper's own number. The pick list has none, so its 单号
   * fact gets no value.
   */
  number?: 'inSn' | 'outSn' | 'woutSn'
  /**
   * Names the line field that is both printed in the column and summed for the total, so the two
   * cannot differ.
   */
  quantity: 'inNumber' | 'outNumber' | 'woutNumber'
  quantityName: string
}

export const STORE_PAPERS = {
  storeIn: { kindName: '入库单', number: 'inSn', quantity: 'inNumber', quantityName: '入库数' },
  storeOut: { kindName: '出库单', number: 'outSn', quantity: 'outNumber', quantityName: '出库数' },
  pendingOut: {
    kindName: '待出库单',
    number: 'woutSn',
    quantity: 'woutNumber',
    quantityName: '待出库',
  },
  pickList: { kindName: '拣货单', quantity: 'woutNumber', quantityName: '拣货数' },
} satisfies Record<string, StorePaper>

/**
 * The order of the entries is the order of the columns on paper. Prices need both the caller's
 * permission and the template's choice.
 */
function columnsOf({ prints }: PrintContext, paper: StorePaper, showsPrices: boolean) {
  const quantity = (line: StoreLine) =>
    toBig(line[paper.quantity]).toFixed() + ((prints('unit') && line.unit) || '')
  const columns: [isChosen: boolean, name: string, cell: Column<StoreLine>['cell']][] = [
    [prints('quantity'), paper.quantityName, quantity],
    [showsPrices && prints('truePrice'), '单价', (line) => printAmount(line.truePrice)],
    [showsPrices && prints('trueAmount'), '金额', (line) => printAmount(line.trueAmount)],
  ]
  return columns.filter(([isChosen]) => isChosen).map(([, name, cell]) => ({ name, cell }))
}

/**
 * Joins number, name and specs with slashes and leaves out empty parts, so no stray slash is
 * printed.
 */
function titleOf({ prints }: PrintContext, { goodsSn, goodName, specs }: StoreLine): string {
  const name = prints('goodsName') && goodName
  // Specs that the name already contains are not repeated: 矿泉水550ml with specs 550ml prints as the
  // name alone. This looks at the name as printed, so with the name switched off the specs still
  // appear.
  const isSpecInName = !!name && !!specs && name.includes(specs)
  return [prints('goodsSn') && goodsSn, name, prints('goodsSpec') && !isSpecInName && specs]
    .filter(Boolean)
    .join('/')
}

function notesOf({ prints }: PrintContext, line: StoreLine): string[] {
  // An empty array vanishes in `flatMap`, so a note that is empty or not chosen leaves no label
  // behind.
  return [
    ['条码', prints('barCode') && line.barCode],
    ['库位', prints('storageLocation') && line.storageLocations],
    ['备注', prints('goodsRemark') && line.dtRemark],
  ].flatMap(([label, value]) => (value ? `${label}：${value}` : []))
}

/** The lines of one goods item stand together, in the order in which the items first appear. */
function groupByGoods(lines: StoreLine[]): StoreLine[] {
  // A Set keeps the order of first insertion, so lines of goods A, B, A come out as A, A, B.
  // Within one item the lines keep their order.
  const goodsSns = [...new Set(lines.map(({ goodsSn }) => goodsSn))]
  return goodsSns.flatMap((goodsSn) => lines.filter((line) => line.goodsSn === goodsSn))
}

/**
 * Callers must ask for prices explicitly: with the default, neither price columns nor a total
 * amount are printed, whatever the lines hold.
 */
export function storeOrderPrintData(
  context: PrintContext,
  paper: StorePaper,
  { order: header, orderGoods }: PrintableStoreOrder,
  mayShowPrices = false,
): PrintElement[] {
  const order = header ?? {}
  // A context without a print type groups the lines by goods; any other type keeps the order in
  // which they came.
  const { width, prints, printType = 'goodsGroupPrint' } = context
  const lines =
    printType === 'goodsGroupPrint' ? groupByGoods(orderGoods ?? []) : (orderGoods ?? [])
  // A transfer's lines have no price, and a cost does not come for everyone.
  const showsPrices = mayShowPrices && lines.some((line) => (line.truePrice ?? null) !== null)
  const { businessTime } = order
  // Both sums run over every line and ignore the template's choices. Quantities are added as they
  // stand, whatever the unit: 10箱 and 25袋 make 35.
  const totalQuantity = sumBy(lines, (line) => line[paper.quantity])
  const totalAmount = sumBy(lines, (line) => line.trueAmount)
  const table = {
    name: '商品',
    title: (line: StoreLine) => titleOf(context, line),
    columns: columnsOf(context, paper, showsPrices),
    notes: (line: StoreLine) => notesOf(context, line),
    isRuled: context.hasBorder,
  }
  return layOutReceipt(context, {
    kindName: paper.kindName,
    content: [
      ...layOutFacts(width, [
        ['单号', prints('ordersSn') && paper.number && order[paper.number]],
        ['状态', order.status === ORDER_STATE.revoked && '已撤销'],
        ['关联单号', prints('sourceSn') && order.orderSn],
        [
          '日期',
          prints('businessTime') && !!businessTime && printTime(context, businessTime, DATE_MINUTE),
        ],
        ['客户', prints('oppositeName') && order.clientName],
        ['供应商', prints('oppositeName') && order.supplierName],
        ['仓库', prints('storehouseName') && order.storehouseName],
        ['经手人', prints('handlerName') && order.handlerName],
      ]),
      getSeparatorLine(width),
      ...layOutTable(width, table, lines),
    ],
    hasRule: true,
    total: layOutFigures(width, [
      ['合计数量', prints('totalQuantity') && totalQuantity.toFixed()],
      ['合计金额', showsPrices && prints('trueAmount') && printMoney(context, totalAmount)],
    ]),
    remark: order.remark,
  })
}
