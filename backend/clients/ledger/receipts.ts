import type { MoneyCorrection, MoneyRequest } from '@/domain/ledger/types'
import { readClient } from '../../books/clients'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok } from '../../frame/replies'
import {
  readMoneyDocument,
  readMoneyRecord,
  readReceiptWithOrders,
  readRecordPictures,
} from './readReceipt'
import { bookReceipt, correctReceipt } from './saveReceipt'

const VIEW = 'clientFinanceManView'

const namedRecord = ({ db, input }: Call) => readMoneyDocument(db, input.text('businessSn')).id

function savedReply(db: Database, id: number) {
  const { businessSn, oppositeSideId } = readMoneyRecord(db, id)
  return ok({ businessSn, banlance: readClient(db, oppositeSideId).balance })
}

export const receiptEndpoints = [
  endpoint(
    '/admin/inner/finance/banlance/record/receipt.ac',
    'clientFinanceManReceipt',
    ({ db, input, user }) => savedReply(db, bookReceipt(db, input.json<MoneyRequest>(), user)),
  ),
  endpoint(
    '/admin/inner/finance/banlance/record/updateReceipt.ac',
    'clientFinanceManEdit',
    ({ db, input, user }) =>
      savedReply(db, correctReceipt(db, input.json<MoneyCorrection>(), user)),
  ),

  endpoint('/admin/inner/finance/banlance/record/getClientRecord.ac', VIEW, (call) =>
    ok(readMoneyRecord(call.db, namedRecord(call))),
  ),
  endpoint('/admin/inner/receiptwholesale/getReceiptOrdersDetail.ac', VIEW, (call) =>
    ok(readReceiptWithOrders(call.db, namedRecord(call))),
  ),
  endpoint(
    '/admin/inner/finance/banlance/record/images/accountRecordClientImageGet.ac',
    VIEW,
    (call) => ({
      rows: readRecordPictures(call.db, namedRecord(call)),
    }),
  ),
]
