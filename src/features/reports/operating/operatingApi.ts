/*
 * Asks the server for the trade figures of a period. Both requests go through `ask`, which posts a
 * form to a path made from the action's name. Only the combined figures can be narrowed to a
 * storehouse.
 */
import type { Storehouse } from '@/domain/company/types'
import { diraServices, figuresOf, withoutEmptyFields } from '@/foundation/core/http'
import { getOffsetDayBegin, transferGMTStringtoBJTime } from '@/foundation/core/time/dates'
import type { Period } from '@/foundation/widgets'
import type { SaleAndPurchaseData } from './types'

export interface OperatingQuery {
  /** None means all time. */
  period?: Period
  storeHouse?: Storehouse
}

/** The end is the start of the day after the last. */
const daysOf = (period?: Period) => ({
  beginTime: transferGMTStringtoBJTime(period?.begin),
  endTime: transferGMTStringtoBJTime(period && getOffsetDayBegin(period.end, 1)),
})

/**
 * Unset fields are taken out before sending, so a query without a period carries no times at all.
 * For 1 to 3 May the end that is sent is the start of 4 May.
 */
async function ask(action: string, form: object) {
  const path = `/admin/inner/report/sale/${action}.ac`
  return figuresOf(
    await diraServices.postEncode<SaleAndPurchaseData>(path, withoutEmptyFields(form)),
  )
}

export const getSaleAndPurchaseData = ({ period, storeHouse }: OperatingQuery) =>
  ask('getSaleAndPurchaseData', {
    storehouseId: storeHouse?.id,
    ...daysOf(period),
  })

/** The sales alone. */
export const getSaleDetailData = (today: Period) => ask('getSaleDetailData', daysOf(today))
