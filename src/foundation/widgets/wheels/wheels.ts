import { loadAreas, type Area } from '@/foundation/core/places/areas'
import { DATE, dateFormat, parseDate, toDayjs, type DateLike } from '@/foundation/core/time/dates'
import { defineWindow, toastShow } from '@/foundation/platform'
import { areaOfWheels, fitAreaWheels } from './areaWheels'
import {
  dateOfWheels,
  dateParts,
  fitDateWheels,
  limitProblem,
  type DateLimits,
  type DateMode,
} from './dateWheels'

const openWheels = defineWindow(() => import('./WheelWindow.vue'))

interface DateOptions extends DateLimits {
  title?: string
  /** What the wheels show first; now unless given. */
  date?: DateLike | null
}

/** Answers nothing for a time beyond the limits, and tells the user. */
export async function pickDate(options: DateOptions & { mode?: DateMode } = {}) {
  const { mode = 'date' } = options
  const wheels = await openWheels({
    title: options.title ?? (mode.endsWith('time') ? '选择时间' : '选择日期'),
    values: dateParts(parseDate(options.date) ?? Date.now(), mode),
    fit: (values) => fitDateWheels(values, mode, options),
  })
  if (!wheels) return undefined
  const date = dateOfWheels(wheels.values, mode)
  const problem = limitProblem(date, mode, options)
  return problem ? void toastShow(problem) : date
}

const DAY_PARTS = [
  { id: '1', name: '上午' },
  { id: '2', name: '下午' },
] as const

/** A day as "2024-03-15", with the id of its morning or afternoon. */
export interface HalfDay {
  date: string
  lastId: string
}

const NOON = 12
const dayPartOf = (date: DateLike) => DAY_PARTS[toDayjs(date).hour() < NOON ? 0 : 1]

/** "2024-03-15 上午". Without `lastId`, the hour of `date` tells morning from afternoon. */
export function halfDayText(value?: { date?: DateLike | null; lastId?: string | number }): string {
  if (!value?.date) return ''
  const part = DAY_PARTS.find(({ id }) => id === String(value.lastId)) ?? dayPartOf(value.date)
  return `${dateFormat(value.date, DATE)} ${part.name}`
}

/** Without `lastId`, the hour of `date` tells morning from afternoon. */
export async function pickHalfDay(
  options: DateOptions & { lastId?: string | number } = {},
): Promise<HalfDay | undefined> {
  const date = parseDate(options.date) ?? new Date()
  const [morning, afternoon] = DAY_PARTS
  const lastId = String(options.lastId ?? dayPartOf(date).id)
  const wheels = await openWheels({
    title: options.title ?? '选择时间',
    values: [...dateParts(date, 'date'), lastId],
    fit(wanted) {
      const { columns, values } = fitDateWheels(wanted, 'date', options)
      return {
        columns: [...columns, DAY_PARTS.map(({ id, name }) => ({ value: id, text: name }))],
        values: [...values, wanted[3] === afternoon.id ? afternoon.id : morning.id],
      }
    },
  })
  return wheels && { date: wheels.values.slice(0, 3).join('-'), lastId: wheels.values[3] ?? lastId }
}

/** Opens at `current`: the ids or the names of province, city and district. */
export async function pickArea(
  current: readonly (string | number | null | undefined)[] = [],
  { title = '选择地区', areas }: { title?: string; areas?: readonly Area[] } = {},
) {
  const tree = areas ?? (await loadAreas())
  const wheels = await openWheels({
    title,
    values: current.map(String),
    fit: (values) => fitAreaWheels(tree, values),
  })
  return wheels && areaOfWheels(wheels)
}
