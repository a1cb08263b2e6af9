/*
 * Defines label designs in code and writes them to labelTemplates as JSON text. Small helpers
 * build the elements from a position and a param, the key under which the drawing code later looks
 * up the value. The system's designs are stored with cid 0, which the template endpoints refuse to
 * change, whereas the seeded shelf tag goes through addTemplate and so belongs to the company and
 * can be edited.
 */
import type { LabelContent, LabelElement, LabelPrintObj } from '@/domain/printing/labels/types'
import { OrderType } from '@/foundation/core/constants/orderType'
import type { Database } from '../../frame/database'
import { addTemplate } from './templates'

/**
 * The extra settings are spread last and can replace a default: by default goodsSn gets the prefix
 * 货号:, and passing an empty param_pre removes such a prefix.
 */
function field(
  x: number,
  y: number,
  param: string,
  fieldName: string,
  more?: Partial<LabelElement>,
): LabelElement {
  const look = { font: 'SIMPLIFIED_CHINESE', xMultiplication: 'MUL_1' }
  return { labelName: 'text', x, y, param, fieldName, param_pre: `${fieldName}:`, ...look, ...more }
}

function bars(
  x: number,
  y: number,
  width: number,
  height: number,
  param = 'barCode',
): LabelElement {
  return { labelName: 'barcode', x, y, width, height, param }
}

/**
 * Replaces two defaults of field at once: double width, and no caption before the value.
 */
const LARGE = { xMultiplication: 'MUL_2', param_pre: '' }

/**
 * Shared by the goods label designs; the package design goes without it.
 */
const printObj: LabelPrintObj = {
  barCodeType: '128',
  labelType: 'diy',
  textAlign: 'left',
  gap: 2,
  times: 1,
  printAsCurrentNum: false,
}

type Design = [orderType: number, name: string, content: LabelContent]

/**
 * Positions must stay within the document's width and height. On the 40 by 60 tag the four
 * generated fields stand at y 11, 16, 21 and 26, which leaves 32 for the price, and the bars run
 * from 43 to 54.
 */
const SYSTEM_TEMPLATES: Design[] = [
  [
    OrderType.customLabel,
    '标准价签',
    {
      document: { width: 40, height: 30 },
      content: [
        field(2, 2, 'goodsName', '名称', { param_pre: '' }),
        field(2, 6, 'goodsSn', '货号'),
        field(2, 10, 'price', '售价'),
        bars(2, 16, 36, 9),
      ],
      printObj,
    },
  ],
  [
    OrderType.customLabel,
    '服装吊牌',
    {
      document: { width: 40, height: 60 },
      content: [
        field(2, 4, 'blandName', '品牌', { param_pre: '', width: 36, paperAlign: 'CENTER' }),
        ...Object.entries({ goodsName: '名称', goodsSn: '货号', color: '颜色', size: '尺码' }).map(
          ([param, name], row) => field(2, 11 + row * 5, param, name),
        ),
        field(2, 32, 'price', '售价', { ...LARGE, width: 36, paperAlign: 'CENTER' }),
        bars(2, 43, 36, 11),
      ],
      printObj,
    },
  ],
  [
    OrderType.packeLabelOrder,
    '标准贴包单',
    {
      document: { width: 70, height: 50 },
      content: [
        field(3, 3, 'clientName', '客户', LARGE),
        field(3, 13, 'clientEncryptCellphone', '电话'),
        field(3, 18, 'clientAddress', '地址'),
        field(3, 23, 'totalQuantity', '数量'),
        bars(3, 31, 64, 15, 'ordersSn'),
      ],
    },
  ],
]

/**
 * One text element here carries two values through paramList, with a slash after the first and 每
 * before the second.
 */
const SHELF_TAG: LabelContent = {
  document: { width: 60, height: 40 },
  content: [
    field(2, 3, 'goodsName', '名称', { param_pre: '' }),
    field(2, 13, 'price', '售价', LARGE),
    {
      labelName: 'text',
      x: 2,
      y: 32,
      font: 'SIMPLIFIED_CHINESE',
      xMultiplication: 'MUL_1',
      paramList: [
        { param: 'goodsSn', text: '货号', param_pre: '', param_suffix: ' / ' },
        { param: 'unit', text: '单位', param_pre: '每', param_suffix: '' },
      ],
    },
    { ...bars(58, 2, 36, 9), rotation: 'ROTATION_90' },
  ],
  printObj,
}

/**
 * These are plain inserts with no look at existing rows, so a second run on the same database
 * would add the designs again.
 */
export function furnishLabels(db: Database): void {
  for (const [orderType, name, content] of SYSTEM_TEMPLATES) {
    db.insert('labelTemplates', { cid: 0, orderType, name, jsonContent: JSON.stringify(content) })
  }
}

/**
 * The company's row must exist by now, because addTemplate reads its id for the cid.
 */
export function seedLabels(db: Database): void {
  addTemplate(db, {
    orderType: OrderType.customLabel,
    name: '货架签',
    jsonContent: JSON.stringify(SHELF_TAG),
  })
}
