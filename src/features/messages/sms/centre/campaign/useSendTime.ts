/*
 * Keeps the planned moment of a campaign as one timestamp, which the day and hour choosers rewrite
 * through `atHour`. The time only counts while `isPlanned` is on. A past time is told but not
 * undone, so `isSound` has to be asked before `planned` is used.
 */
import { computed, ref } from 'vue'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { toastShow } from '@/foundation/platform'
import { chooseOption, pickDate } from '@/foundation/widgets'
import { atHour, HOURS } from '../sendTime'

/** When a campaign goes out: at once, or on a day at a whole hour. */
export function useSendTime() {
  const isPlanned = ref(false)
  const selectedHour = ref('09:00')
  // Starts at nine tomorrow: opened on the 3rd at 15:20, a day is added and the clock set back to
  // 09:00 on the 4th.
  const timingSendTime = ref(atHour(Date.now() + 24 * 3600_000, selectedHour.value))
  const isPast = () => timingSendTime.value < Date.now()
  const tellPast = () => toastShow('选择的时间不能小于当前时间')

  async function chooseHour() {
    const chosen = await chooseOption('发送时间', HOURS, selectedHour.value)
    if (!chosen) return
    selectedHour.value = chosen.value
    // The day is kept and only the hour replaced. A past result stays in place, as the user may go
    // on to pick a later day.
    timingSendTime.value = atHour(timingSendTime.value, chosen.value)
    if (isPast()) tellPast()
  }

  async function chooseDay() {
    const date = await pickDate({ date: new Date(timingSendTime.value), mode: 'date' })
    // The picker yields a day only, so the chosen hour is put on it again.
    if (date) timingSendTime.value = atHour(date, selectedHour.value)
  }

  return {
    isPlanned,
    day: computed(() => dateFormat(timingSendTime.value, DATE)),
    hour: selectedHour,
    chooseDay,
    chooseHour,
    /** Tells the user when the time has passed. */
    isSound(): boolean {
      // The clock is read at this moment, so a time that was fine when chosen can fail later.
      const isSound = !isPlanned.value || !isPast()
      if (!isSound) tellPast()
      return isSound
    },
    /** Nothing for at once. */
    planned: () => (isPlanned.value ? timingSendTime.value : undefined),
  }
}
