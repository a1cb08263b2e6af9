/*
 * Describes clients to the shared ledger code: their order types, their kinds of money document,
 * and how to read one and build the other.
 */
import { RECORD_KIND } from '@/features/clients/ledger/types'
import { readClient } from '../../books/clients'
import { ACCOUNT_ITEM, clientMoneyDocument } from '../../books/money'
import type { LedgerParty } from '../../ledger/party'

export const CLIENT: LedgerParty = {
  party: 'client',
  orderTypes: { sale: 31, saleReturn: 32 },
  orderItemId: ACCOUNT_ITEM.sales,
  recordKinds: RECORD_KIND,
  moneyKinds: ['receipt', 'refund', 'deposit'],
  moneyDocument({ partyId, isRefund, ...money }) {
    // Money under the deposit item that settles an order is booked as a receipt, not a deposit. A
    // refund takes precedence over both.
    const isDeposit = money.accountItemId === ACCOUNT_ITEM.deposit && !money.settlements.length
    const incoming = isDeposit ? 'deposit' : 'receipt'
    return clientMoneyDocument({
      ...money,
      clientId: partyId,
      kind: isRefund ? 'refund' : incoming,
    })
  },
  read: readClient,
}
