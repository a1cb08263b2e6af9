/*
 * Holds the period that orders are searched by and brings back the last choice when the screen
 * opens again. recall fills the ref at the start, and later changes go through take, which sets
 * the ref and the remembered value together so that the two cannot drift apart.
 */
import { ref } from 'vue'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { getDayBegin, getDayEnd } from '@/foundation/core/time/dates'
import { pickDate } from '@/foundation/widgets'
import {
  BatchProcessSearchDateType,
  getDateByType,
  type SearchDateType,
  type SearchPeriod,
} from '../rules/conversion'

const lastPeriod = remembered('batchProcessOrderTimeType_', { for: 'company', as: isRecord })

/** Only a period of the user's own is kept with its days: the others move on with the calendar. */
function recall(): SearchPeriod {
  const kept = lastPeriod.value
  // A kept key that is not among the known types finds nothing, and 'all' takes its place.
  const type = BatchProcessSearchDateType.find(({ value }) => value === kept?.key)
  const period = getDateByType(type?.value ?? 'all')
  if (period.key !== 'custom') return period
  // A missing day becomes NaN, which fails the test above zero, so a custom period comes back only
  // with both its days.
  const [beginTime, endTime] = [Number(kept?.beginTime), Number(kept?.endTime)]
  return beginTime > 0 && endTime > 0 ? { key: 'custom', beginTime, endTime } : period
}

function remember({ key, beginTime, endTime }: SearchPeriod): void {
  const days = key === 'custom' ? { beginTime, endTime } : { beginTime: '', endTime: '' }
  lastPeriod.value = { key, ...days }
}

/** When the orders to merge were placed. The device remembers the choice. */
export function useSearchPeriod() {
  const period = ref(recall())

  function take(chosen: SearchPeriod) {
    period.value = chosen
    remember(chosen)
  }

  function selectSearchDateType(key: SearchDateType) {
    if (key !== period.value.key) take(getDateByType(key))
  }

  async function setBeginTime() {
    const { beginTime, endTime } = period.value
    // The other end limits the picker, so the period cannot be turned round. An open end sets no
    // limit.
    const day = await pickDate({
      title: '开始日期',
      date: beginTime,
      maxDate: endTime ?? undefined,
    })
    if (day) take({ ...period.value, beginTime: getDayBegin(day).getTime() })
  }

  async function setEndTime() {
    const { beginTime, endTime } = period.value
    const day = await pickDate({
      title: '结束日期',
      date: endTime,
      minDate: beginTime ?? undefined,
    })
    if (day) take({ ...period.value, endTime: getDayEnd(day).getTime() })
  }

  return { period, selectSearchDateType, setBeginTime, setEndTime }
}
