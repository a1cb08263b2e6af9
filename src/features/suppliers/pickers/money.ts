import type { Party } from '@/domain/ledger/partyKind'
import { openMoneyWindow } from '@/domain/ledger/pickers/money'
import { SUPPLIER } from '../partyKind'

/** A payment to him, or his refund. */
export const openPayment = (party: Party) =>
  openMoneyWindow({ partyKind: SUPPLIER, kind: SUPPLIER.money.payment, party })
