import { uniqueArray } from '@/foundation/core/collections/collections'
import type { RecognisedRow, ReplyRow } from '../types'
import { readRow } from './paper'

export const MAX_BINDINGS = 4

/** The fields that a printed column may hold. */
export const BIND_ATTRS_LIST = [
  { key: 'goodsName', label: '商品名称' },
  { key: 'goodsSn', label: '货号' },
  { key: 'barCode', label: '条码' },
  { key: 'spuBarCode', label: '商品条码' },
  { key: 'propertyName', label: '规格' },
  { key: 'supplierName', label: '供应商' },
  { key: 'orderRemark', label: '单据备注' },
  { key: 'blandName', label: '品牌' },
  { key: 'categoryName', label: '商品分类' },
  { key: 'specs', label: '型号规格' },
  { key: 'remark', label: '商品备注' },
  { key: 'originAddress', label: '产地' },
  { key: 'shelfLife', label: '保质期' },
] as const satisfies readonly { key: keyof RecognisedRow; label: string }[]

export type BoundField = (typeof BIND_ATTRS_LIST)[number]['key']

export const CUSTOM_SEPARATOR = 3

/** Each ends a field's part of the text, in its Chinese form too. */
export const BIND_ATTRS_TYPE: readonly { type: number; text: string; pattern?: RegExp }[] = [
  { type: 1, text: '空格', pattern: /\s+/ },
  { type: 2, text: '逗号 ,', pattern: /[,，]/ },
  { type: 4, text: '斜杠 /', pattern: /[/／]/ },
  { type: 5, text: '横杠 -', pattern: /[-－—]/ },
  { type: 6, text: '顿号 、', pattern: /、/ },
  { type: CUSTOM_SEPARATOR, text: '自定义' },
]

interface Separators {
  separatorType?: number
  customSeparator?: string
  /** Between the spec values, within the part that holds them. */
  innerSeparatorType?: number
  innerCustomSeparator?: string
}

/** A field in its place in a column. */
export interface Binding extends Separators {
  key: BoundField
  label: string
}

export interface Column {
  /** As printed. The match rules are kept by it. */
  label: string
  key: string
  /** The first row's text, as a sample. */
  value: string
  bindAttrs: Binding[]
}

/** A binding as the back end keeps it. All empty but for the label, it clears that label's. */
export interface AiGoodsMatchRule {
  fieldName: string
  bindFieldName: string
  separatorType?: number | ''
  customSeparator?: string
  innerSeparatorType?: number | ''
  innerCustomSeparator?: string
}

/** "key_3" has its texts under "value_3", and "orderKey_3" under "orderValue_3". */
const valueKeyOf = (key: string) =>
  `${key.includes('orderKey_') ? 'orderValue' : 'value'}_${key.split('_')[1]}`

/** Only the first row carries the labels. */
export const columnsOf = ([first = {}]: readonly ReplyRow[]): Column[] =>
  Object.entries(first)
    .filter(([key]) => key.includes('key_') || key.includes('orderKey_'))
    .map(([key, label]) => ({ label, key, value: first[valueKeyOf(key)] ?? '', bindAttrs: [] }))

export function withSavedRules(columns: Column[], rules: readonly AiGoodsMatchRule[]): Column[] {
  const bindingOf = ({ bindFieldName, ...rule }: AiGoodsMatchRule): Binding[] => {
    const field = BIND_ATTRS_LIST.find(({ key }) => key === bindFieldName)
    if (!field) return []
    return [
      {
        ...field,
        separatorType: rule.separatorType || undefined,
        customSeparator: rule.customSeparator,
        innerSeparatorType: rule.innerSeparatorType || undefined,
        innerCustomSeparator: rule.innerCustomSeparator,
      },
    ]
  }
  return columns.map((column) => ({
    ...column,
    bindAttrs: rules.filter(({ fieldName }) => fieldName === column.label).flatMap(bindingOf),
  }))
}

/** A separator belongs to a place in the column, so both fields lose theirs. */
export function changeSort(bindings: Binding[], key: BoundField, way: 'up' | 'down'): Binding[] {
  const from = bindings.findIndex((binding) => binding.key === key)
  const to = way === 'up' ? from - 1 : from + 1
  const [moved, other] = [bindings[from], bindings[to]]
  if (!moved || !other) return bindings
  const bare = ({ key, label }: Binding): Binding => ({ key, label })
  return bindings.map((binding) =>
    binding === moved ? bare(other) : binding === other ? bare(moved) : binding,
  )
}

function faultOfBinding(binding: Binding, needsSeparator: boolean): [string, string] | undefined {
  const { separatorType, customSeparator, innerSeparatorType, innerCustomSeparator } = binding
  if (needsSeparator && !separatorType) return ['请选择', '的间隔符号']
  if (needsSeparator && separatorType === CUSTOM_SEPARATOR && !customSeparator?.trim())
    return ['请输入', '的自定义间隔符号']
  if (binding.key !== 'propertyName') return undefined
  if (!innerSeparatorType) return ['请选择', '的规格间隔符号']
  return innerSeparatorType === CUSTOM_SEPARATOR && !innerCustomSeparator?.trim()
    ? ['请输入', '的自定义规格间隔符号']
    : undefined
}

/** What to tell the user about the first separator that is missing. */
export function findSeparatorFault(columns: readonly Column[]): string | undefined {
  for (const { label, bindAttrs } of columns) {
    for (const [place, binding] of bindAttrs.entries()) {
      const fault = faultOfBinding(binding, place < bindAttrs.length - 1)
      if (fault) return `${fault[0]}"${label}"字段中"${binding.label}"${fault[1]}`
    }
  }
  return undefined
}

const separatorOf = (type?: number, custom = ''): RegExp | string =>
  BIND_ATTRS_TYPE.find((one) => one.type === type)?.pattern ?? custom

/** At the separator's first place. Without it, the whole text is the first part. */
function cutOnce(text: string, separator: RegExp | string): [part: string, rest: string] {
  if (!separator) return [text, '']
  const start = typeof separator === 'string' ? text.indexOf(separator) : text.search(separator)
  if (start < 0) return [text, '']
  const length =
    typeof separator === 'string' ? separator.length : (separator.exec(text)?.[0].length ?? 1)
  return [text.slice(0, start), text.slice(start + length)]
}

function specNames(text: string, { innerSeparatorType, innerCustomSeparator }: Binding): string {
  const names = text.split(separatorOf(innerSeparatorType, innerCustomSeparator))
  return names
    .map((name) => name.trim())
    .filter(Boolean)
    .join('/')
}

type BoundTexts = Partial<Record<BoundField, string>>

function partsOf(text: string, bindings: readonly Binding[]): BoundTexts {
  const parts: BoundTexts = {}
  let rest = text.trim()
  for (const [place, binding] of bindings.entries()) {
    const { key, separatorType, customSeparator } = binding
    const isLast = place === bindings.length - 1
    const [part, after] = isLast
      ? [rest, '']
      : cutOnce(rest, separatorOf(separatorType, customSeparator))
    parts[key] = key === 'propertyName' ? specNames(part, binding) : part.trim()
    rest = after.trim()
  }
  return parts
}

/** The rows with each bound field taken from its column. Fields that no column binds stay as read. */
export const applyMatchRules = (rows: readonly ReplyRow[], columns: readonly Column[]) =>
  rows.map((row): RecognisedRow => {
    const texts: BoundTexts = {}
    for (const { key, bindAttrs } of columns) {
      const parts = partsOf(row[valueKeyOf(key)] ?? '', bindAttrs)
      // Two columns with one label have the same bindings, and one of them may be empty.
      for (const { key: field } of bindAttrs) texts[field] ||= parts[field]
    }
    return readRow({ ...row, ...texts })
  })

export function rulesToSave(columns: readonly Column[], labelsBefore: readonly string[]) {
  const rules = columns.flatMap(({ label, bindAttrs }) =>
    bindAttrs.map(({ key, label: _label, ...separators }): AiGoodsMatchRule => ({
      fieldName: label,
      bindFieldName: key,
      ...separators,
    })),
  )
  const cleared = columns
    .filter(
      ({ label, bindAttrs }) =>
        bindAttrs.length === 0 &&
        labelsBefore.includes(label) &&
        !rules.some(({ fieldName }) => fieldName === label),
    )
    .map(({ label }): AiGoodsMatchRule => ({
      fieldName: label,
      bindFieldName: '',
      separatorType: '',
      customSeparator: '',
      innerSeparatorType: '',
      innerCustomSeparator: '',
    }))
  return uniqueArray([...rules, ...cleared], ({ fieldName, bindFieldName }) =>
    JSON.stringify([fieldName, bindFieldName]),
  )
}
