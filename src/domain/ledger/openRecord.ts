import { openDocument } from '@/domain/documents/kinds'
import { identified } from '@/foundation/core/http/identified'
import { go } from '@/foundation/platform'
import { isMoneyRecord, isOpeningAdjustment } from './rules/ledger'
import type { LedgerRecord } from './types'

/** Shows a ledger's record. An opening debt has no screen of its own. */
export async function openRecord(item: LedgerRecord): Promise<void> {
  if (isOpeningAdjustment(item)) return
  await (isMoneyRecord(item)
    ? go('eventmenu.financeRecordDetail', { item: identified(item, 'oppositeSideId') })
    : openDocument(item.businessSn))
}
