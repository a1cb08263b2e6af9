/*
 * Lists the movements of money, sums them for each account and in total, and links a client to a
 * receipt that was paid by code. The statements are put together from shared pieces of SQL, so the
 * list, its summary and the turnovers count by one set of conditions, and other modules can build
 * on the same pieces. Values are bound by name, which means that whoever uses a piece must also
 * supply the names it mentions. A filter that is not set counts as null and lets everything
 * through.
 */
import { within } from '../books/scope'
import { type AccountTurnover, DIRECTION, type WireFinanceRecord } from '@/features/finance/types'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import { changeHeader, readDocument } from '../books/documents'
import { kindIs } from '../books/kinds'
import { ACCOUNT_ITEM } from '../books/money'
import { BOOKED_BY, recordOperation } from '../books/operations'
import { type Call, endpoint, type User } from '../frame/area'
import { IN_PERIOD, readTime } from '../frame/days'
import type { Input } from '../frame/input'
import { readPage } from '../frame/pages'
import { checkLockVersion, ok, refuse } from '../frame/replies'

/** An order's own item is that of its other cost, so its money goes by its side. */
export const ITEM = `CASE
  WHEN ${kindIs((kind) => kind.isOrder && kind.party === 'client')} THEN ${ACCOUNT_ITEM.sales}
  WHEN ${kindIs((kind) => kind.isOrder)} THEN ${ACCOUNT_ITEM.purchases}
  ELSE coalesce(accountItemId, ${ACCOUNT_ITEM_ID.retail}) END`

/** A payment that names no way is stored as cash. Only money received into a till is shown so. */
const PAY_TYPE = `iif(payType != 'cash' OR kind IN ('receipt', 'quickReceipt')
  AND accountId IN (SELECT id FROM accounts WHERE accountType = 1), payType, NULL)`

/**
 * total gives 0 where sum would give NULL for no rows. Rounding to six places drops floating-point
 * residue, so 0.1 + 0.2 comes out as 0.3.
 */
export const SUMS =
  'round(total(inAmount), 6) AS inAmountSum, round(total(outAmount), 6) AS outAmountSum'

/** The flow and its summary both count these movements, so they cannot differ. */
const COUNTED = `amount != 0 AND ${IN_PERIOD} AND (:itemId IS NULL OR ${ITEM} = :itemId)`

/** A movement that is dated ahead counts on its day. */
const commonFilters = (input: Input) => ({
  begin: readTime(input, 'createTimeBegin') ?? 0,
  end: readTime(input, 'createTimeEnd') ?? Number.MAX_SAFE_INTEGER,
  itemId: input.number('businessItem'),
  accountId: input.number('accountId'),
})

/**
 * The text begins at FROM and ends within a chain of conditions, so a caller puts its own SELECT
 * in front and may add further AND clauses. The alias flow is needed by the subqueries in
 * listRecords.
 */
export const seenRecords = ({ scope }: User) => `FROM accountFlow AS flow WHERE ${COUNTED}
  AND accountId IN (SELECT id FROM accounts WHERE ${within(scope.view)})`

/**
 * The direction filter compares two truth values: for income, amount > 0 must be true, and for
 * another direction it must be false. That leaves only outgoing money, since COUNTED has already
 * dropped amounts of 0. instr gives a position, so a hit anywhere in the remark counts as true.
 */
const recordsFor = ({ user }: Call) => `${seenRecords(user)}
  AND (:accountId IS NULL OR accountId = :accountId) AND (:sn = '' OR ordersSn = :sn)
  AND (:handlerId IS NULL OR ${BOOKED_BY} = :handlerId) AND (:clientId IS NULL OR clientId = :clientId)
  AND (:supplierId IS NULL OR supplierId = :supplierId) AND instr(remark, :remark)
  AND (:direction IS NULL OR (amount > 0) = (:direction = ${DIRECTION.income}))
  AND (:payType = '' OR ${PAY_TYPE} = :payType)`

function listRecords(call: Call) {
  const { db, input } = call
  // Both statements below bind this one object, so the count and the sums belong to the same rows
  // as the list.
  const filters = {
    ...commonFilters(input),
    sn: input.text('businessSn'),
    handlerId: input.number('handlerId'),
    clientId: input.number('clientId'),
    supplierId: input.number('supplierId'),
    remark: input.text('remark'),
    direction: input.number('transactionType'),
    payType: input.text('paymentMethod'),
  }
  // The sums cover everything that matches the filters, not just the page on show. The count is
  // split off for paging and the rest becomes the summary.
  const { count, ...summary } =
    db.get<{ count: number }>(`SELECT count(*) AS count, ${SUMS} ${recordsFor(call)}`, filters) ??
    {}
  // The id joins document and position, so position 3 of document 12 becomes 1203. It stays unique
  // as long as positions are below 100. The order falls back on document and position, which keeps
  // pages stable when times are equal.
  const sql = `
    SELECT documentId * 100 + position AS id, ordersSn AS businessSn, ${ITEM} AS businessItem,
      inAmount, outAmount, accountId, businessTime AS createTime, optimisticLockVersion, remark,
      ${PAY_TYPE} AS payType, clientId, supplierId, coalesce(clientId, supplierId) AS oppositeSideId,
      coalesce((SELECT clientName FROM clients WHERE id = flow.clientId),
        (SELECT supplierName FROM suppliers WHERE id = flow.supplierId)) AS tradeOppsiteName
    ${recordsFor(call)} ORDER BY businessTime DESC, documentId DESC, position DESC`
  return { ...readPage<WireFinanceRecord>(call, sql, filters, { count }), summary }
}

/** A disabled account is listed only where money has moved in it. */
const turnoversFor = ({ scope }: User) => `
  SELECT id AS accountId, name AS accountName, coalesce(inAmountSum, 0) AS inAmount,
    coalesce(outAmountSum, 0) AS outAmount
  FROM accounts LEFT JOIN (SELECT accountId, ${SUMS} FROM accountFlow WHERE ${COUNTED} GROUP BY accountId)
    ON accountId = id
  WHERE (status = 1 OR accountId) AND (:accountId IS NULL OR id = :accountId)
    AND (:storeId IS NULL OR storeId = :storeId) AND ${within(scope.view)}
  ORDER BY showOrder, id`

/**
 * Here storeId picks accounts by the store they belong to, whereas sumFlow goes by the store of
 * the document for anything but a transfer.
 */
const turnoverFilters = (input: Input) => ({
  ...commonFilters(input),
  storeId: input.number('storeId'),
})

/**
 * Names the client of a receipt after the money has come in. A refusal throws, and all checks
 * stand before changeHeader, so a refused request changes nothing.
 */
function associateClient({ db, input, user }: Call) {
  const receipt = readDocument(db, input.text('businessSn'))
  const isByCode = receipt.payments.some(({ payType }) =>
    ['wxpayPub', 'alipayJs'].includes(payType),
  )
  if (receipt.kind !== 'receipt' || !isByCode) refuse('只有二维码收款可以关联客户')
  // The version is compared before the settlements, so a user with a stale screen learns that
  // first.
  checkLockVersion(receipt.optimisticLockVersion, input.number('optimisticLockVersion'))
  if (receipt.settlements.length > 0) refuse('该笔收款已核销单据，不能修改客户')
  const clientId = input.requiredNumber('clientId')
  if (!db.value('SELECT 1 FROM clients WHERE id = ?', clientId)) refuse('客户不存在')
  changeHeader(db, receipt, { clientId }, user)
  recordOperation(db, receipt.ordersSn, 'change', user)
  return ok()
}

const RIGHT = 'financeManView'

export const flowEndpoints = [
  endpoint('/admin/inner/finance/banlance/record/companyRecordListJSON.ac', RIGHT, listRecords),
  endpoint('/admin/inner/finance/banlance/record/accountFinaceList.ac', RIGHT, (call) =>
    readPage<AccountTurnover>(call, turnoversFor(call.user), turnoverFilters(call.input)),
  ),
  endpoint(
    '/admin/inner/finance/banlance/record/accountFinaceSum.ac',
    RIGHT,
    ({ db, input, user }) => {
      // The turnover rows name their columns inAmount and outAmount as the flow does, which is why
      // SUMS fits them unchanged. Adding 0 turns a negative zero into a plain one.
      const sql = `
      SELECT ${SUMS}, round(total(inAmount) - total(outAmount), 6) + 0 AS banlanceAmountSum
      FROM (${turnoversFor(user)})`
      return ok(db.get(sql, turnoverFilters(input)))
    },
  ),
  endpoint('/admin/inner/finance/banlance/record/associateClient.ac', RIGHT, associateClient),
]
