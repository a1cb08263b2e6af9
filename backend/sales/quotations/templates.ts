/*
 * Defines the two export templates, stores them as JSON and reads one back by id. A template lists
 * all fields it could show and marks those that it does show, so both are built from the same
 * texts by naming only the marked keys.
 */
import type { ExportTemplate, TemplateField } from '@/features/sales/quotations/types'
import type { Database } from '../../frame/database'

/**
 * The order comes from the texts, not from the shown keys. A key that is not shown stays in the
 * list with checked false.
 */
const fieldsOf = (texts: Record<string, string>, shown: string[]): TemplateField[] =>
  Object.entries(texts).map(([val, text]) => ({ val, text, checked: shown.includes(val) }))

const CLIENT_FACTS = { clientName: '客户名称' }
const OTHER_FACTS = {
  priceOrderSn: '报价单号',
  currencySymbol: '货币符号',
  summary: '合计',
  remark: '备注',
}
const COLUMNS = {
  imgUrl: '商品图片',
  goodsSn: '货号',
  name: '商品名称',
  spuPropertyValue: '规格',
  unit: '单位',
  quantity: '数量',
  price: '报价',
  totalPrice: '金额',
  currentNumber: '当前库存',
  availableNumber: '可用库存',
}

/**
 * Goods columns and attributes are numbered as one list from 1. After the ten columns, the first
 * attribute gets 11.
 */
const templateOf = (other: string[], columns: string[], attributes: TemplateField[] = []) => ({
  client: fieldsOf(CLIENT_FACTS, ['clientName']),
  other: fieldsOf(OTHER_FACTS, other),
  goods: [...fieldsOf(COLUMNS, columns), ...attributes].map((field, index) => ({
    ...field,
    index: index + 1,
  })),
})

const PRICED = ['name', 'spuPropertyValue', 'unit', 'quantity', 'price', 'totalPrice']
const MATERIAL = { val: 'attribute1', text: '材质', checked: true, goodsAttribute: true }

/**
 * The ids are fixed because saving and seeding refer to them without a query.
 */
export const TEMPLATES = {
  plain: { id: 1, fieldConfig: templateOf(['summary', 'remark'], ['goodsSn', ...PRICED]) },
  /** New quotations take this one. */
  withPictures: {
    id: 2,
    fieldConfig: templateOf(
      ['priceOrderSn', 'currencySymbol', 'summary', 'remark'],
      ['imgUrl', ...PRICED, 'currentNumber', 'availableNumber'],
      [MATERIAL],
    ),
  },
}

export const templatesSchema = `
  CREATE TABLE priceOrderTemplates (id INTEGER PRIMARY KEY, fieldConfig TEXT NOT NULL);
`

export function furnishTemplates(db: Database): void {
  for (const { id, fieldConfig } of Object.values(TEMPLATES)) {
    db.insert('priceOrderTemplates', { id, fieldConfig: JSON.stringify(fieldConfig) })
  }
}

/**
 * Gives undefined for an unknown id and leaves the refusal to the endpoint.
 */
export function readTemplate(db: Database, id: number): ExportTemplate | undefined {
  const text = db.value<string>('SELECT fieldConfig FROM priceOrderTemplates WHERE id = ?', id)
  return text === undefined ? undefined : { fieldConfig: JSON.parse(text) }
}
