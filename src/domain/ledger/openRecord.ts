import { kindOfNumber, openDocument } from '@/domain/documents/kinds'
import { identified } from '@/foundation/core/http/identified'
import { go, offered } from '@/foundation/platform'
import type { PartyKind } from './partyKind'
import { isMoneyRecord, isOpeningAdjustment, moneyNameOf } from './rules/ledger'
import type { LedgerRecord } from './types'

/** Money that a room above keeps, and that stands in a ledger under a number of its own. */
export interface OwnRecordKind {
  prefix: string
  name: string
  /** Without it there is nothing to show. */
  open?(businessSn: string): Promise<unknown>
}

const ownKindOf = (businessSn: string) =>
  offered('ownRecordKinds').find(({ prefix }) => businessSn.startsWith(prefix))

/** What is neither a payment nor a charge is called by the kind of its number. */
export const nameOfNumber = (businessSn: string) =>
  ownKindOf(businessSn)?.name ?? kindOfNumber(businessSn)?.texts.name

export const nameOfRecord = (record: LedgerRecord, money: PartyKind['money']) =>
  isMoneyRecord(record) ? moneyNameOf(record, money) : (nameOfNumber(record.businessSn) ?? '单据')

/** Shows a ledger's record. An opening debt has no screen of its own. */
export async function openRecord(item: LedgerRecord): Promise<void> {
  if (isOpeningAdjustment(item)) return
  const ownKind = ownKindOf(item.businessSn)
  if (ownKind) return void (await ownKind.open?.(item.businessSn))
  await (isMoneyRecord(item)
    ? go('eventmenu.financeRecordDetail', { item: identified(item, 'oppositeSideId') })
    : openDocument(item.businessSn))
}
