/*
 * Offers the clients' receipts over HTTP: the ledger page, the opening debt, deposits, booking,
 * correcting and single records. Most endpoints only pass the call and `CLIENT` on to the shared
 * ledger code. Viewing, receiving and correcting each need a right of their own.
 */
import type { OpenOrder } from '@/domain/ledger/types'
import { ACCOUNT_ITEM } from '../../books/money'
import { type Call, endpoint } from '../../frame/area'
import { readTime } from '../../frame/days'
import { ok } from '../../frame/replies'
import {
  debtBefore,
  readItemPage,
  readLedgerPage,
  readMoneyPictures,
  readMoneyRecord,
} from '../../ledger/records'
import { bookMoney, correctMoney } from '../../ledger/saveMoney'
import { CLIENT } from './party'

/** What it settled of an order that has since been revoked is money in the client's hand. */
function readReceiptWithOrders(call: Call) {
  // Must come first: it supplies the document's id and the client whose open orders the query
  // looks into.
  const clientRecord = readMoneyRecord(call, CLIENT)
  // The LEFT JOIN keeps orders that are no longer open, for which `asked` is null and counts as 0.
  // An order with 40 still asked after a share of 200 gives 240, and one fully settled by 240 also
  // gives 240.
  const sql = `
    SELECT ordersSn, businessTime, needAmount AS finalAmount, amount AS receiptAmount,
      round(coalesce(asked, 0) + amount, 6) AS receiptRemain
    FROM documentSettlements JOIN documents ON id = orderId
    LEFT JOIN (SELECT id, asked FROM openOrders WHERE clientId = :clientId) USING (id)
    WHERE documentId = :id AND state = 2 ORDER BY businessTime, id`
  const { id, oppositeSideId: clientId } = clientRecord
  return ok({ clientRecord, receiptWholesales: call.db.all<OpenOrder>(sql, { id, clientId }) })
}

const VIEW = 'clientFinanceManView'

export const receiptEndpoints = [
  endpoint('/admin/inner/finance/banlance/record/clientRecordPageList.ac', VIEW, (call) =>
    readLedgerPage(call, CLIENT),
  ),
  endpoint('/admin/inner/finance/banlance/record/getInitialDebt.ac', VIEW, ({ db, input }) => {
    const clientId = input.requiredNumber('oppositeSideId')
    // What was owed before the period begins. Without a start the time is 0, the beginning of
    // 1970, so only documents dated earlier could count.
    return ok(debtBefore(db, CLIENT, clientId, readTime(input, 'createTimeBegin') ?? 0))
  }),
  endpoint('/admin/inner/finance/banlance/record/clientDepositRecordList.ac', VIEW, (call) =>
    readItemPage(call, CLIENT, ACCOUNT_ITEM.deposit),
  ),

  endpoint('/admin/inner/finance/banlance/record/receipt.ac', 'clientFinanceManReceipt', (call) =>
    bookMoney(call, CLIENT),
  ),
  endpoint(
    '/admin/inner/finance/banlance/record/updateReceipt.ac',
    'clientFinanceManEdit',
    (call) => correctMoney(call, CLIENT),
  ),

  endpoint('/admin/inner/finance/banlance/record/getClientRecord.ac', VIEW, (call) =>
    ok(readMoneyRecord(call, CLIENT)),
  ),
  endpoint('/admin/inner/receiptwholesale/getReceiptOrdersDetail.ac', VIEW, readReceiptWithOrders),
  endpoint(
    '/admin/inner/finance/banlance/record/images/accountRecordClientImageGet.ac',
    VIEW,
    (call) => readMoneyPictures(call, CLIENT),
  ),
]
