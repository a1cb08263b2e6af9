/*
 * Opens the screen behind a ledger record. An opening adjustment leads nowhere, a money record to
 * its finance detail, and the rest to the sale or return that `businessSn` names.
 */
import { go } from '@/platform'
import { aForAccResource } from '@/startup/navigation/functionTaps'
import { isMoneyRecord, isOpeningAdjustment } from './rules/ledger'
import type { LedgerRecord } from './types'

/**
 * The letters count anywhere in the number, but only as capitals.
 */
export const isReturnNumber = (ordersSn: string) => ordersSn.includes('XT')

export async function goOrderDetail(ordersSn: string): Promise<void> {
  const state = isReturnNumber(ordersSn) ? 'eventmenu.saleReturnDetail' : 'eventmenu.saleDetail'
  await aForAccResource(undefined, state, { ordersSn })
}

/** An opening debt has no screen of its own. */
export async function getFinanceRecordDetail(item: LedgerRecord): Promise<void> {
  if (isOpeningAdjustment(item)) return
  await (isMoneyRecord(item)
    ? go('eventmenu.financeRecordDetail', { item })
    : goOrderDetail(item.businessSn))
}
