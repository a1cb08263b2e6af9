import type { Party } from '@/domain/ledger/partyKind'
import { openMoneyWindow } from '@/domain/ledger/pickers/money'
import { SUPPLIER } from '../partyKind'

/** Opens a payment to a supplier, or his refund. Direction, account and item stay as last set. */
export function usePayment() {
  const lastChoices = {}
  const kind = SUPPLIER.money.payment
  return (party: Party) => openMoneyWindow({ partyKind: SUPPLIER, kind, party, lastChoices })
}
