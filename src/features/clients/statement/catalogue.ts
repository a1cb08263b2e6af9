/*
 * Describes as plain data what a client's statement can contain: two templates, the fields they
 * show and the tables these fields become. The field group ties the three together: a template
 * lists its groups, a field carries its group in its key, and a table takes its columns from the
 * group named by its id. Saved user settings refer to fields and templates by these strings, and
 * the columns are also the property names read from the statement. Renaming one here therefore
 * cuts it off from both.
 */
import type { ColumnKind, DocType, FieldGroup, TemplateField, TemplateType } from './types'

export interface Template {
  val: TemplateType
  text: string
  note: string
  groups: FieldGroup[]
  /** The export setting that offers the template as each kind of file. */
  keys: Record<DocType, string>
}

/**
 * The values in `keys` are looked up in the export settings letter by letter, so they must be
 * spelled as in ClientDebtShareTempsDefaultBtns. Here 'pdfOrder' offers the PDF and 'excel' the
 * Excel file.
 */
export const BY_ORDER: Template = {
  val: 'clientDebtShareByOrder',
  text: '按单',
  note: '每张单据、每笔收款一行',
  groups: ['titleInfo', 'totalInfo', 'orderDetail'],
  keys: { pdf: 'pdfOrder', excel: 'excel' },
}

/**
 * Returns have no group of their own in this list, because their table borrows the columns of
 * saleDetail.
 */
export const BY_DETAIL: Template = {
  val: 'clientDebtShareByDetail',
  text: '按明细',
  note: '列出每件商品的数量、单价和金额',
  groups: [
    'dataFormat',
    'titleInfo',
    'totalInfoDetail',
    'collectionDetail',
    'saleDetail',
    'otherDetail',
  ],
  keys: { pdf: 'pdfDetial', excel: 'excelDetial' },
}

export const ClientDebtShareTemps = [BY_ORDER, BY_DETAIL]

export const DOC_TYPES: { value: DocType; text: string }[] = [
  { value: 'pdf', text: 'PDF' },
  { value: 'excel', text: 'Excel' },
]

/**
 * Stands in when the user has saved no export settings or an empty list. Four of the keys offer
 * both templates as both kinds of file; 'mergeExport' is no file but an option for how the tables
 * are laid out.
 */
export const ClientDebtShareTempsDefaultBtns = [
  'mergeExport',
  'excel',
  'pdfOrder',
  'pdfDetial',
  'excelDetial',
]

export const ShareTempTitles: Record<FieldGroup, string> = {
  dataFormat: '数据格式',
  titleInfo: '标题信息',
  totalInfo: '统计信息',
  totalInfoDetail: '统计信息',
  orderDetail: '单据信息',
  collectionDetail: '收款明细',
  saleDetail: '销售/退货明细',
  otherDetail: '其他明细',
}

/**
 * The display name of this field is the title text itself, printed after the company name, and not
 * a label beside a value.
 */
export const TITLE_FIELD = 'titleInfo.domTitleSufContent'
export const UNIT_FIELD = 'dataFormat.quantityUnit'
/**
 * The unit field keeps one of these numbers in its selectedFlag, where other fields keep 0 or 1.
 * As asSold equals the default flag of 1, a field that was never changed means the unit of sale.
 */
export const UNIT_FORMAT = { asSold: 1, main: 2 } as const

/**
 * Leaving out the fourth place means that the field is shown by default; 0 leaves it for the user
 * to switch on.
 */
type Entry = [column: string, displayName: string, kind: ColumnKind, selectedFlag?: 0]

/**
 * Order in the list matters, as showOrder counts from 0: in saleDetail 'unit' is the sixth entry
 * and becomes 'saleDetail.unit' with showOrder 5. The two totals of an order are marked for PDF
 * only.
 */
function group(titleType: FieldGroup, entries: Entry[]): TemplateField[] {
  return entries.map(([column, displayName, kind, selectedFlag = 1], showOrder) => ({
    fieldKey: `${titleType}.${column}`,
    titleType,
    displayName,
    selectedFlag,
    enableFlag: 1,
    showOrder,
    kind,
    isOnlyPdf: titleType === 'saleDetail' && ['totalQuantity', 'totalAmount'].includes(column),
  }))
}

/**
 * Both groups of totals start with these four, so a change here reaches both templates.
 */
const DEBTS: Entry[] = [
  ['initialDebt', '上期欠款', 'amount'],
  ['totalNeedAmount', '本期应收', 'amount'],
  ['totalRealAmount', '本期实收', 'amount'],
  ['endDebt', '期末欠款', 'amount'],
]

const DOCUMENT: Entry[] = [
  ['businessTime', '日期', 'date'],
  ['businessSn', '单号', 'sn'],
]

const UNIT_OPTIONS = [
  { value: UNIT_FORMAT.asSold, text: '按开单单位' },
  { value: UNIT_FORMAT.main, text: '按主单位' },
]

/** Every field that a template can show, as it stands until the user changes it. */
export const ShareTempAttrs: TemplateField[] = [
  ...group('dataFormat', [['quantityUnit', '数量和单价', 'text']]).map((field) => ({
    ...field,
    btns: UNIT_OPTIONS,
  })),
  ...group('titleInfo', [
    ['domTitleSufContent', '客户对账单', 'text'],
    ['clientName', '客户', 'text'],
    ['clientCellphone', '电话', 'text'],
    ['period', '对账期间', 'text'],
    ['exportTime', '制单时间', 'text'],
    ['contacts', '联系人', 'text', 0],
    ['address', '地址', 'text', 0],
  ]),
  ...group('totalInfo', [
    ...DEBTS,
    ['saleAmount', '销售金额', 'amount', 0],
    ['rejectAmount', '退货金额', 'amount', 0],
    ['otherAmount', '其他金额', 'amount', 0],
    ['discountAmount', '收款优惠', 'amount', 0],
  ]),
  ...group('totalInfoDetail', [
    ...DEBTS,
    ['saleAmount', '销售金额', 'amount'],
    ['rejectAmount', '退货金额', 'amount'],
    ['otherAmount', '其他金额', 'amount'],
    ['discountAmount', '收款优惠', 'amount'],
  ]),
  ...group('orderDetail', [
    ...DOCUMENT,
    ['typeName', '类型', 'short'],
    ['needAmount', '应收金额', 'amount'],
    ['realAmount', '实收金额', 'amount'],
    ['currentPeriodReceiptAmount', '本期核销', 'amount', 0],
    ['nonCurrentPeriodReceiptAmount', '非本期核销', 'amount', 0],
    ['alreadyAmount', '已结金额', 'amount', 0],
    ['balanceDueAmount', '欠款增减', 'amount'],
    ['accumulateDebt', '累计欠款', 'amount'],
    ['accountName', '结算账户', 'text', 0],
    ['handlerName', '经手人', 'short', 0],
    ['remark', '备注', 'text'],
  ]),
  ...group('collectionDetail', [
    ...DOCUMENT,
    ['typeName', '类型', 'short'],
    ['accountName', '结算账户', 'text'],
    ['needAmount', '应收金额', 'amount', 0],
    ['realAmount', '实收金额', 'amount'],
    ['discountAmount', '优惠金额', 'amount'],
    ['writeOffAmount', '核销金额', 'amount'],
    ['balanceDueAmount', '欠款增减', 'amount', 0],
    ['remark', '备注', 'text'],
  ]),
  ...group('saleDetail', [
    ...DOCUMENT,
    ['imgUrl', '图片', 'picture', 0],
    ['goodsSn', '货号', 'text', 0],
    ['goodName', '商品名称', 'text'],
    ['unit', '单位', 'short'],
    ['unitQuantity', '数量', 'quantity'],
    ['quantity', '主单位数量', 'quantity', 0],
    ['truePrice', '单价', 'price'],
    ['trueAmount', '金额', 'amount'],
    ['totalQuantity', '本单数量', 'quantity', 0],
    ['totalAmount', '本单金额', 'amount', 0],
    ['remark', '备注', 'text', 0],
  ]),
  ...group('otherDetail', [
    ...DOCUMENT,
    ['typeName', '项目', 'text'],
    ['amount', '金额', 'amount'],
  ]),
]

export interface TableInfo {
  /** The group whose fields are the table's columns. */
  id: FieldGroup
  title?: string
  notTopEmptyRow?: boolean
  /**
   * Columns to add up in the closing line. Unit prices are left out, as their sum would mean
   * nothing.
   */
  totalKeys?: string[]
}

/**
 * totalQuantity and totalAmount can be summed like the rest because composeStatement puts them on
 * the first line of an order only.
 */
const GOODS_TOTALS = ['unitQuantity', 'totalQuantity', 'trueAmount', 'totalAmount']

/**
 * The keys name the data that composeStatement hands over, while `id` names the group of fields,
 * which is how rejectDetail prints with the columns of sales. `satisfies` checks the entries yet
 * keeps the exact keys in the type.
 */
export const TempTableInfo = {
  totalInfo: { id: 'totalInfo', notTopEmptyRow: true },
  totalInfoDetail: { id: 'totalInfoDetail', notTopEmptyRow: true },
  saleDetail: { id: 'saleDetail', title: '销售明细', totalKeys: GOODS_TOTALS },
  rejectDetail: { id: 'saleDetail', title: '退货明细', totalKeys: GOODS_TOTALS },
  collectionDetail: {
    id: 'collectionDetail',
    title: '收款明细',
    totalKeys: ['needAmount', 'realAmount', 'discountAmount', 'writeOffAmount', 'balanceDueAmount'],
  },
  otherDetail: { id: 'otherDetail', title: '其他明细', totalKeys: ['amount'] },
  orderDetail: {
    id: 'orderDetail',
    title: '对账单流水',
    totalKeys: [
      'needAmount',
      'realAmount',
      'currentPeriodReceiptAmount',
      'nonCurrentPeriodReceiptAmount',
      'alreadyAmount',
      'balanceDueAmount',
    ],
  },
} satisfies Record<string, TableInfo>
