import type { NumberRange } from '@/foundation/widgets'
import { getDayBegin, getDayEnd, parseDate } from '@/foundation/core/time/dates'
import type { Condition, Crowd } from '../crowds/types'

/** What the user may ask of a client's figures, in whole numbers. */
export const FIGURES = {
  ordersAmount: { label: '累计消费', unit: '元', max: 9_999_999 },
  ordersCount: { label: '消费次数', unit: '次', max: 9999 },
  clientBalance: { label: '欠款', unit: '元', negative: true },
  clientScore: { label: '积分', unit: '分', max: 9_999_999 },
} as const

export const MOST_DAYS = 9999

type Figure = keyof typeof FIGURES
/** The two forms of one condition: how long ago she bought, or when. */
export type BusinessTime = 'ordersBusinessDays' | 'ordersBusinessTime'
type RangeField = Figure | BusinessTime | 'clientCreateTime'
type Choice = 'rulesClientTag' | 'rulesClientItem'
export type Switch = Exclude<RangeField, 'ordersBusinessDays'> | Choice | 'birthday'

const DATES: string[] = ['ordersBusinessTime', 'clientCreateTime'] satisfies RangeField[]

/** A crowd as it is edited. Dates are time stamps. */
export interface CrowdForm {
  name: string
  remark: string
  isOn: Partial<Record<Switch, boolean>>
  timeSelect: BusinessTime
  ranges: Record<RangeField, NumberRange>
  /** The ids of the chosen tags and categories. None stands for all. */
  chosen: Record<Choice, number[]>
  birthday: Condition['values']
  /** Conditions that this version does not know. They are kept as they are. */
  others: Condition[]
}

export const emptyForm = (): CrowdForm => ({
  name: '',
  remark: '',
  isOn: {},
  timeSelect: 'ordersBusinessDays',
  ranges: {
    ordersAmount: {},
    ordersCount: {},
    clientBalance: {},
    clientScore: {},
    ordersBusinessDays: {},
    ordersBusinessTime: {},
    clientCreateTime: {},
  },
  chosen: { rulesClientTag: [], rulesClientItem: [] },
  birthday: [],
  others: [],
})

const has = <Fields extends object>(
  fields: Fields,
  field: string,
): field is string & keyof Fields => Object.prototype.hasOwnProperty.call(fields, field)

export function toForm({ name, remark, rules = [] }: Crowd): CrowdForm {
  const form = { ...emptyForm(), name, remark }
  for (const { field, values } of rules) {
    if (has(form.ranges, field)) {
      const isTime = field === 'ordersBusinessDays' || field === 'ordersBusinessTime'
      if (isTime) form.timeSelect = field
      form.isOn[isTime ? 'ordersBusinessTime' : field] = true
      const read = (value?: string | number) =>
        DATES.includes(field) ? parseDate(value)?.getTime() : value == null ? value : Number(value)
      form.ranges[field] = { min: read(values[0]), max: read(values[1]) }
    } else if (has(form.chosen, field)) {
      form.isOn[field] = true
      form.chosen[field] = values.map(Number)
    } else if (field === 'birthday') {
      form.isOn.birthday = true
      form.birthday = values
    } else {
      form.others.push({ field, values })
    }
  }
  return form
}

/** Whole days, as texts that mean the same in every time zone. */
export const datesBetween = ({ min, max }: NumberRange) =>
  min && max ? [getDayBegin(min).toISOString(), getDayEnd(max).toISOString()] : []

const numbersBetween = ({ min, max }: NumberRange) => (min == null || max == null ? [] : [min, max])

/** The conditions that are switched on and narrow something. */
export function toRules(form: CrowdForm): Condition[] {
  const { ranges, chosen, isOn, timeSelect } = form
  const fields = (Object.keys(isOn) as Switch[]).filter((field) => isOn[field])
  const rules = fields.map((name): Condition => {
    if (name === 'birthday') return { field: name, values: form.birthday }
    if (name === 'rulesClientTag' || name === 'rulesClientItem') {
      return { field: name, values: chosen[name] }
    }
    const field = name === 'ordersBusinessTime' ? timeSelect : name
    const values = DATES.includes(field)
      ? datesBetween(ranges[field])
      : numbersBetween(ranges[field])
    return { field, values }
  })
  return [...rules.filter(({ values }) => values.length > 0), ...form.others]
}

/** Each condition is changed by itself. The two forms of one exclude each other. */
export const conditionName = ({ field }: Condition) =>
  field === 'ordersBusinessDays' ? 'ordersBusinessTime' : field

const WRONG_ORDER = '请将整数较小的值放在前面'

const isReversed = ({ min, max }: NumberRange) =>
  min !== undefined && max !== undefined && min > max

/** What keeps the crowd from being saved, if anything. */
export function problemOf(form: CrowdForm): string | undefined {
  const { ranges, isOn, timeSelect, birthday } = form
  if (isOn.birthday && !birthday.length) return '请填写生日的天数'
  const asked = (Object.keys(ranges) as RangeField[]).filter((field) =>
    field === 'ordersBusinessDays' || field === 'ordersBusinessTime'
      ? isOn.ordersBusinessTime && timeSelect === field
      : isOn[field],
  )
  if (asked.some((field) => numbersBetween(ranges[field]).length === 0)) {
    return '请填写完整已开启的条件'
  }
  return asked.some((field) => isReversed(ranges[field])) ? WRONG_ORDER : undefined
}

export interface CheckedRange {
  range: NumberRange
  /** What was wrong, so that a bound was emptied. */
  message?: string
}

/** Checks a range of whole numbers after one bound was typed. A bound of 0 counts as open here. */
export function checkNumsRules(
  range: NumberRange,
  moved: 'min' | 'max',
  most?: number,
): CheckedRange {
  if (most !== undefined && Number(range[moved]) > most) {
    return { range: { ...range, [moved]: undefined }, message: `请输入0-${most}范围内的整数` }
  }
  return range.min && range.max && isReversed(range)
    ? { range: {}, message: WRONG_ORDER }
    : { range }
}

export const checkDays = (range: NumberRange): CheckedRange =>
  isReversed(range) ? { range: {}, message: '请选择正确的日期范围' } : { range }
