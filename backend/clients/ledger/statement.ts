/*
 * Builds a client's statement for a period: her opening debt, the records with a running debt, and
 * the same movements split into goods, other charges and collections. The ledger gives the
 * records, one query adds facts about their documents and another reads the goods lines, all tied
 * together by the same list of ids. Each record then yields its row and what is due besides goods,
 * and the totals are summed from these lists. The debt is carried from record to record, so the
 * ledger's order must be kept.
 */
import type {
  Statement,
  StatementLine,
  StatementOther,
  StatementRecord,
} from '@/features/clients/statement/types'
import { add } from '../../books/amounts'
import { readClient } from '../../books/clients'
import type { DocumentKind } from '../../books/kinds'
import { DIRECTION } from '../../books/types'
import { numbersAsSeenBy } from '../records/read'
import { type Call, endpoint } from '../../frame/area'
import { ok } from '../../frame/replies'
import { type Database, IN_LIST } from '../../frame/database'
import { readPeriod } from '../../frame/days'
import { debtBefore, type LedgerFilters, readLedger } from '../../ledger/records'
import { CLIENT } from './party'

interface DocumentFacts {
  id: number
  kind: DocumentKind
  typeName: string
  accountName: string | null
  handlerName: string
  /**
   * Made negative for a return whose total is not below zero, so that it can be taken off the
   * amount due like the goods.
   */
  otherCost: number
  /** The sum of its lines. */
  goodsAmount: number
  /**
   * What receipts inside the period, and in the next field those outside it, settled of this
   * order.
   */
  currentPeriodReceiptAmount: number
  nonCurrentPeriodReceiptAmount: number
  writeOffAmount: number
}

/**
 * The fragment leans on the parameter numbers of `readFacts`, where ?2 is the begin and ?3 the
 * end. The begin is included and the end is not. `condition` is empty or NOT, which turns round
 * the whole bracket. In SQLite, CROSS JOIN also fixes the join order, so the settlements of the
 * order are looked up first.
 */
const settledBy = (condition: string) => `
  (SELECT round(total(amount), 6)
    FROM documentSettlements CROSS JOIN documents AS receipt ON receipt.id = documentId
    WHERE orderId = documents.id AND receipt.state = 2
      AND ${condition} (receipt.businessTime >= ?2 AND receipt.businessTime < ?3))`

function readFacts(db: Database, ids: string, { begin, end }: LedgerFilters) {
  // `total` gives 0 and not NULL when there are no rows, and `round` takes off the noise of adding
  // fractions. `group_concat` does give NULL for a document without payments, hence the nullable
  // accountName. Goods that go out count as positive: a sale of 100 with 20 taken back in exchange
  // has a goodsAmount of 80.
  const sql = `
    SELECT id, kind, iif(kind = 'saleReturn' AND trueTotalAmount >= 0, -otherCost, otherCost) AS otherCost,
      CASE kind WHEN 'sale' THEN '销售单' WHEN 'saleReturn' THEN '销售退货' WHEN 'receipt' THEN '收款'
        WHEN 'refund' THEN '退款' WHEN 'deposit' THEN '充值' WHEN 'quickReceipt' THEN '快速收款'
        WHEN 'quickRefund' THEN '快速收款退款' ELSE '期初欠款' END AS typeName,
      (SELECT group_concat(name, '、') FROM documentPayments JOIN accounts ON accounts.id = accountId
        WHERE documentId = documents.id) AS accountName,
      (SELECT name FROM staff WHERE staff.id = handlerId) AS handlerName,
      (SELECT round(total(-direction * trueAmount), 6) FROM documentLines
        WHERE documentId = documents.id) AS goodsAmount,
      ${settledBy('')} AS currentPeriodReceiptAmount,
      ${settledBy('NOT')} AS nonCurrentPeriodReceiptAmount,
      (SELECT round(total(amount), 6)
        FROM documentSettlements CROSS JOIN documents AS settled ON settled.id = orderId
        WHERE documentId = documents.id AND settled.state = 2) AS writeOffAmount
    FROM documents WHERE id IN (SELECT value FROM json_each(?1))`
  return new Map(db.all<DocumentFacts>(sql, ids, begin, end).map((facts) => [facts.id, facts]))
}

/** What went out in exchange stands with what was sold, whichever document it is on. */
function readLines({ db, origin }: Call, ids: string, way: keyof typeof DIRECTION) {
  // The unary plus in `+kind` keeps SQLite from choosing an index on that column, so the search
  // starts from the ids. A LEFT JOIN keeps lines without a unit.
  const sql = `
    SELECT businessTime, ordersSn AS businessSn, goods.goodsSn, goods.name AS goodName, goods.imgUrl,
      coalesce(units.name, '') AS unit, goods.unit AS mainUnit, line.rate, line.truePrice, line.remark,
      -direction * unitQuantity AS unitQuantity, -direction * quantity AS quantity,
      -direction * trueAmount AS trueAmount
    FROM documents JOIN documentLines AS line ON documentId = documents.id
    JOIN goods ON goods.id = line.goodsId LEFT JOIN units ON units.id = line.unitId
    WHERE documents.id ${IN_LIST} AND +kind IN ('sale', 'saleReturn') AND direction = ?
    ORDER BY businessTime, documents.id, line.showOrder`
  // A path to an image is made absolute with the origin of the call, and a missing one stays as it
  // is.
  return db
    .all<StatementLine & { imgUrl: string }>(sql, ids, DIRECTION[way])
    .map((line) => ({ ...line, imgUrl: line.imgUrl && new URL(line.imgUrl, origin).href }))
}

const sumOf = <Row>(rows: Row[], amountOf: (row: Row) => number) =>
  rows.reduce((total, row) => add(total, amountOf(row)), 0)

const isOrder = ({ kind }: DocumentFacts) => kind === 'sale' || kind === 'saleReturn'

/** What is due for a record besides its goods. A receipt's discount stands with the receipt. */
function othersOf(record: StatementRecord, facts: DocumentFacts): StatementOther[] {
  const { businessTime, businessSn, typeName, needAmount, discountAmount } = record
  // Whatever the goods and the other cost don't explain. A sale with goods of 100, other cost of
  // 10 and 105 due gives 105 - 100 - 10 = -5, so the rows 10 and -5 lead from the goods to the
  // amount due. A receipt with a discount of 5 has -5 due, and adding the discount back gives 0,
  // so the filter drops its row.
  const rest = add(needAmount, discountAmount, -facts.goodsAmount, -facts.otherCost)
  return [
    { businessTime, businessSn, typeName: '其他费用', amount: facts.otherCost },
    {
      businessTime,
      businessSn,
      typeName: isOrder(facts) ? '整单优惠及抹零' : typeName,
      amount: rest,
    },
  ].filter(({ amount }) => amount !== 0)
}

/** A client's account over a period. The filters narrow its records, but not the opening debt. */
export function readStatement(call: Call, filters: LedgerFilters): Statement {
  const { db, user } = call
  const client = readClient(db, filters.partyId)
  const ledger = readLedger(db, CLIENT, filters)
  const ids = JSON.stringify(ledger.map(({ id }) => id))
  const allFacts = readFacts(db, ids, filters)
  const initialDebt = debtBefore(db, CLIENT, client.id, filters.begin)

  let debt = initialDebt
  const entries = ledger.flatMap(({ id, createTime, ...entry }) => {
    const facts = allFacts.get(id)
    // Skipped before the debt is touched, so a record without facts changes neither the lists nor
    // the running debt.
    if (!facts) return []
    const { businessSn, needAmount, realAmount, remark } = entry
    const { typeName, accountName, handlerName } = facts
    const { currentPeriodReceiptAmount, nonCurrentPeriodReceiptAmount, writeOffAmount } = facts
    // What is paid by any other record is due by it too, and is no discount.
    const isMoney = CLIENT.moneyKinds.includes(facts.kind)
    // From a debt of 100, a sale of 50 with 20 paid leads to 130. A receipt of 30 with a discount
    // of 5 has -5 due and then leads to 95.
    debt = add(debt, needAmount, -realAmount)
    const record: StatementRecord = {
      businessSn,
      typeName,
      accountName,
      handlerName,
      needAmount,
      realAmount,
      remark,
      businessTime: createTime,
      balanceDueAmount: add(needAmount, -realAmount),
      accumulateDebt: debt,
      currentPeriodReceiptAmount,
      nonCurrentPeriodReceiptAmount,
      alreadyAmount: isMoney
        ? 0
        : add(realAmount, currentPeriodReceiptAmount, nonCurrentPeriodReceiptAmount),
      discountAmount: isMoney ? add(-needAmount) : 0,
      writeOffAmount,
    }
    // An order that was partly paid when it was booked is a collection too, so its record stands
    // in both orderDetail and collectionDetail.
    return { record, others: othersOf(record, facts), isCollection: isMoney || realAmount !== 0 }
  })

  const orderDetail = entries.map(({ record }) => record)
  const otherDetail = entries.flatMap(({ others }) => others)
  const saleDetail = readLines(call, ids, 'out')
  const rejectDetail = readLines(call, ids, 'in')
  // The sums cover just the records listed. For sales and returns, goods plus otherAmount equal
  // the amount due, and rejectAmount is already negative, so it is added and not subtracted. For
  // receipts, the amount due is the discount with its sign turned.
  return {
    client: {
      clientName: client.clientName,
      contacts: client.contacts,
      clientCellphone: numbersAsSeenBy(user, client).cellphone,
      address: client.addressDetail || client.address,
    },
    totals: {
      initialDebt,
      totalNeedAmount: sumOf(orderDetail, (record) => record.needAmount),
      totalRealAmount: sumOf(orderDetail, (record) => record.realAmount),
      endDebt: debt,
      saleAmount: sumOf(saleDetail, (line) => line.trueAmount),
      rejectAmount: sumOf(rejectDetail, (line) => line.trueAmount),
      otherAmount: sumOf(otherDetail, (other) => other.amount),
      discountAmount: sumOf(orderDetail, (record) => record.discountAmount),
    },
    orderDetail,
    collectionDetail: entries.flatMap(({ record, isCollection }) => (isCollection ? record : [])),
    saleDetail,
    rejectDetail,
    otherDetail,
  }
}

export const statementEndpoint = endpoint(
  '/admin/inner/finance/banlance/record/clientStatement.ac',
  'clientFinanceManExport',
  (call) => {
    const partyId = call.input.requiredNumber('oppositeSideId')
    // Only the client and the period are passed on, so this reply is not narrowed by account,
    // handler or item.
    return ok(readStatement(call, { partyId, ...readPeriod(call.input) }))
  },
)
