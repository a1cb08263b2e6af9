/*
 * Describes the two kinds of label to the shared editor, so that it need not ask which one it has.
 * Each policy gives the paper's limits, the fields on offer, the starting members of new elements
 * and the way a font size is stored. Package labels have a fixed list of fields, while goods
 * labels add the company's own attributes, fetched when the fields are asked for.
 */
import { getCustomAttributes } from '@/domain/goods/api/goods'
import { OrderType } from '@/foundation/core/constants/orderType'
import { isRequestFailure } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { packageLabelType } from './packageLabelType'
import { type LabelKind, magnificationOf } from './rules/geometry'
import { GOODS_FIELDS } from './rules/labelSettings'
import type { LabelElement, LabelField } from './types'

/** How one kind of label differs in the editor. */
export interface LabelPolicy {
  kind: LabelKind
  /**
   * A function, because the type for package labels depends on a company setting that is read when
   * it is called.
   */
  orderType(): number
  /** The paper's least and greatest sides, in millimetres. */
  paper: Record<'width' | 'height', readonly [number, number]>
  fields(): Promise<LabelField[]>
  /** What a new element of each kind starts as. */
  blanks: Record<LabelElement['labelName'], Partial<LabelElement>>
  /** The elements whose sides can be typed. */
  freelySized: LabelElement['labelName'][]
  barcodeName: string
  /**
   * Reads the size that withFontSize writes, so the two must use the same members.
   */
  fontSizeOf(text: LabelElement): number
  withFontSize(factor: number): Partial<LabelElement>
  helpKey?: string
}

/**
 * Turns each pair into a field: clientName becomes the value that is stored, and the text beside
 * it the name shown.
 */
const PACKAGE_FIELDS = Object.entries({
  clientName: '客户',
  clientEncryptCellphone: '电话',
  clientAddress: '地址',
  ordersSn: '单号',
  businessTime: '日期',
  totalQuantity: '数量',
  depotName: '仓库',
  handlerName: '制单人',
  remark: '备注',
  comName: '店铺',
}).map(([value, name]) => ({ name, value }))

/**
 * The sides of a QR code are on another scale than on goods labels: one step in resize takes 72 to
 * 84 here, but 12 to 15 there.
 */
export const PACKAGE_LABEL: LabelPolicy = {
  kind: 'package',
  orderType: packageLabelType,
  paper: { width: [40, 100], height: [20, 180] },
  fields: async () => PACKAGE_FIELDS,
  blanks: {
    text: { content: '', textFontSize: 1, xMultiplication: 'MUL_1' },
    image: { width: 25, height: 25 },
    qrcode: { width: 72, height: 72 },
    barcode: { width: 48, height: 12, param: 'ordersSn' },
  },
  freelySized: ['image'],
  barcodeName: '单号条码',
  fontSizeOf: (text) => text.textFontSize ?? 1,
  // The factor is written twice, so 2 gives a textFontSize of 2 and MUL_2. Reading uses the first
  // and takes 1 if it is absent.
  withFontSize: (factor) => ({ textFontSize: factor, xMultiplication: `MUL_${factor}` }),
  helpKey: 'HELP_PRINT_PACKELABEL',
}

/** The company's own attributes follow the usual fields. Labels can be set up without them. */
export async function getGoodsLabelFields(): Promise<LabelField[]> {
  // A failed request is shown and leaves the usual fields on offer. Other errors are thrown on, so
  // that faults in the code do not pass for a missing connection.
  const attributes = await getCustomAttributes().catch((error: unknown) => {
    if (!isRequestFailure(error)) throw error
    toastShow(error.message || '获取自定义属性失败')
    return []
  })
  return [
    ...GOODS_FIELDS,
    ...attributes.map(({ name, columnName }) => ({ name, value: columnName })),
  ]
}

export const GOODS_LABEL: LabelPolicy = {
  kind: 'goods',
  orderType: () => OrderType.customLabel,
  paper: { width: [5, 110], height: [5, 150] },
  fields: getGoodsLabelFields,
  blanks: {
    text: { content: '', font: 'SIMPLIFIED_CHINESE', xMultiplication: 'MUL_1', paperAlign: 'LEFT' },
    image: { width: 10, height: 10 },
    qrcode: { width: 12, height: 12 },
    barcode: { width: 32, height: 8, param: 'barCode' },
  },
  freelySized: ['image', 'barcode'],
  barcodeName: '商品条码',
  fontSizeOf: (text) => magnificationOf(text) ?? 5,
  // Goods labels keep the size in this one member, without a textFontSize.
  withFontSize: (factor) => ({ xMultiplication: `MUL_${factor}` }),
}
