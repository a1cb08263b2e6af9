/*
 * Opens the screen that belongs to a ledger record: money records have their own, the others open
 * the document under their `businessSn`.
 */
import { go } from '@/foundation/platform'
import { openDocument } from '@/domain/documents/kinds'
import { isMoneyRecord, isOpeningAdjustment } from './rules/ledger'
import type { LedgerRecord } from './types'

/**
 * The letters may stand anywhere in the number, as in XT1.
 */
export const isReturnNumber = (ordersSn: string) => ordersSn.includes('XT')

export const goOrderDetail = (ordersSn: string) => openDocument(ordersSn)

/** An opening debt has no screen of its own. */
export async function getFinanceRecordDetail(item: LedgerRecord): Promise<void> {
  if (isOpeningAdjustment(item)) return
  await (isMoneyRecord(item)
    ? go('eventmenu.financeRecordDetail', { item })
    : goOrderDetail(item.businessSn))
}
