/*
 * Keeps the choices about handing over the goods: the pick-up half day and whether the stock
 * leaves at once. The pick-up time is written to the order's header, while the stock choice is
 * remembered on the device for later sales.
 */
import { computed, ref, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { remembered } from '@/foundation/core/remembered'
import { toDayjs } from '@/foundation/core/time/dates'
import { halfDayText, pickHalfDay } from '@/foundation/widgets'
import { setting } from '@/domain/company/settings'
import type { EditedDocument } from '@/domain/documents/editor/types'
import type { SaleOpening } from './types'

const wasWout = remembered('isWoutSaleOrder', { for: 'device', as: ['true', 'false'] })
const MORNING = '1'
const [MORNING_HOUR, AFTERNOON_HOUR] = [9, 15]

/** When the client fetches the goods, and whether they leave the stock at once. */
export function useHandOver({ header, booked }: EditedDocument<SaleOpening>) {
  async function choosePickUpTime() {
    const picked = await pickHalfDay({ title: '取货时间', date: header.pickUpTime })
    if (!picked) return
    // The picker gives a half day, stored as a fixed hour: '1' becomes 9:00, anything else 15:00
    // on the picked date.
    const hour = picked.lastId === MORNING ? MORNING_HOUR : AFTERNOON_HOUR
    header.pickUpTime = toDayjs(picked.date).hour(hour).valueOf()
  }

  const offersWout =
    setting('woutOrWinStore') && !booked && getUserAccResource('storeOutOrderApproval')
  const isWout = ref(offersWout && wasWout.value)
  // Runs on changes only, so an order that is not offered the choice does not overwrite the
  // remembered one by starting at false.
  watch(isWout, (chosen) => (wasWout.value = chosen))

  return {
    isShowPickUpTime: setting('isShowPickUpTime') && setting('goodsBatchEnable'),
    pickUpText: computed(() => halfDayText({ date: header.pickUpTime })),
    choosePickUpTime,
    offersWout,
    isWout,
  }
}
