/*
 * Defines which fields an order's workbook can show and how they are laid out, and cuts both down
 * to what is wanted. Fields, templates and the user's choice are tied together only by the id in
 * `val`, so an id must be spelled alike in all of them. getShowSaleTableColumns narrows the
 * columns on offer; getExportExcelData then takes the chosen ids and trims a template to them.
 * Sales and returns share one layout and differ in their table totals.
 */
import type { TableSection } from '@/foundation/core/export/types'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'

/** A field of an order that its workbook can show. */
export interface ExportField {
  val: string
  text: string
  /** Whether it is shown until the user chooses otherwise. */
  show: boolean
  /** It tells of the order, and has no column. */
  isInfo?: boolean
}

/**
 * The order of the keys becomes the order of the fields. `more` is spread last, so it can override
 * `show`.
 */
const fieldsOf = (texts: Record<string, string>, more: Partial<ExportField> = {}): ExportField[] =>
  Object.entries(texts).map(([val, text]) => ({ val, text, show: true, ...more }))

export const SALE_TABLE_COLUMNS: readonly ExportField[] = [
  ...fieldsOf({ imgUrl: '图片', goodsSn: '货号', goodName: '商品名称', specs: '规格' }),
  ...fieldsOf({ barCode: '条码' }, { show: false }),
  ...fieldsOf({ unit: '单位', unitQuantity: '数量' }),
  ...fieldsOf({ price: '单价', discount: '折扣%', amount: '折前金额' }, { show: false }),
  ...fieldsOf({ truePrice: '折后价', trueAmount: '金额', batchSn: '批次号' }),
  ...fieldsOf({ produceDate: '生产日期', expireDate: '到期日期' }),
  ...fieldsOf({ batchSnNumber: '批次库存' }, { show: false }),
  ...fieldsOf({ serialNoOperate: '序列号', remark: '商品备注' }),
]

/**
 * tableAmount stands in no template row: choosing it switches the table's totals on.
 */
export const ORDER_INFO: readonly ExportField[] = fieldsOf(
  {
    ordersSn: '单号',
    businessTime: '开单时间',
    clientName: '客户',
    depotName: '仓库',
    salerName: '销售员',
    handlerName: '制单人',
    tableAmount: '商品合计',
    couponPromotionAmount: '优惠券',
    promotionAmount: '积分抵扣',
    otherCost: '其他费用',
    wipeZero: '抹零',
    amountDue: '应收金额',
    alreadyPaid: '实收金额',
    orderRemark: '单据备注',
  },
  { isInfo: true },
)

const BATCH_COLUMNS = ['batchSn', 'produceDate', 'batchSnNumber', 'expireDate']

/** Leaves out the columns that this company or this order has no use for. */
export function getShowSaleTableColumns(has: {
  batches: boolean
  storeDocuments: boolean
  serialNos: boolean
  isDraft: boolean
}): ExportField[] {
  const showsBatches = has.batches && !has.storeDocuments
  // The stock of a batch must be tested first, since BATCH_COLUMNS holds it too and would let it
  // through for orders that are no drafts.
  return SALE_TABLE_COLUMNS.filter(({ val }) => {
    if (val === 'batchSnNumber') return showsBatches && has.isDraft
    if (BATCH_COLUMNS.includes(val)) return showsBatches
    return val !== 'serialNoOperate' || has.serialNos
  })
}

interface InfoBlock {
  type: 'row'
  rows: string[][]
}

type TableTotals = Pick<TableSection, 'totalKeys' | 'customTotalRows'>
type Block = InfoBlock | ({ type: 'table' } & TableTotals)

const AMOUNT_KEYS = ['unitQuantity', 'amount', 'trueAmount']

const templateAround = (table: TableTotals): Block[] => [
  {
    type: 'row',
    rows: [
      ['ordersSn', 'businessTime'],
      ['clientName', 'depotName'],
      ['salerName', 'handlerName'],
    ],
  },
  { type: 'table', ...table },
  {
    type: 'row',
    rows: [
      ['couponPromotionAmount', 'promotionAmount'],
      ['otherCost', 'wipeZero'],
      ['amountDue', 'alreadyPaid'],
      ['orderRemark'],
    ],
  },
]

export const SaleExportTemplateCfg = templateAround({ totalKeys: AMOUNT_KEYS })

const totalOfType = (title: string, totalTypeValue: number) => ({
  title,
  totalKeys: AMOUNT_KEYS,
  totalTypeKey: 'type',
  totalTypeValue,
})

/** What came back and what went in exchange are added up apart. */
export const RejectExportTemplateCfg = templateAround({
  customTotalRows: [
    totalOfType('退货合计', GOODS_TRADE_TYPE.REJECT),
    totalOfType('换货合计', GOODS_TRADE_TYPE.WHOLESALE),
  ],
})

/** The template without the cells, lines and totals that are not shown. */
export function getExportExcelData(
  template: readonly Block[],
  columns: readonly string[],
  info: readonly string[],
): Block[] {
  // Totals need a column to stand under, so tableAmount alone does not bring them.
  const hasTotals =
    info.includes('tableAmount') && AMOUNT_KEYS.some((amount) => columns.includes(amount))
  return template.flatMap((block): Block[] => {
    // The table itself stays even without totals, whereas an info block with no cells left is
    // dropped.
    if (block.type === 'table') return [hasTotals ? block : { type: 'table' }]
    // Remaining cells move up: without clientName, depotName becomes the first cell of its row.
    const rows = block.rows
      .map((cells) => cells.filter((id) => info.includes(id)))
      .filter((cells) => cells.length > 0)
    return rows.length > 0 ? [{ type: 'row', rows }] : []
  })
}
