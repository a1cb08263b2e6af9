/*
 * Reports what has been sent: totals, batches with their figures, the single messages of a batch
 * and the numbers reached lately. A batch holds what its messages have in common, and each row of
 * smsBills is one message to one number. Totals and batch lists share FIGURES, FOUND and filterOf,
 * so they count the same messages for the same request. Lists with phone numbers pass them through
 * numbersAsSeenBy before they are returned.
 */
import type { SmsBill, SmsBillCount, SmsBillDetail } from '@/features/messages/sms/types'
import { numbersAsSeenBy } from '../../clients/records/read'
import { endpoint, type Call } from '../../frame/area'
import { readTime } from '../../frame/days'
import type { Input } from '../../frame/input'
import { readPage } from '../../frame/pages'
import { ok } from '../../frame/replies'

/**
 * A missing bound becomes the widest one, so the BETWEEN in the queries works without a special
 * case. Planned campaigns use it too.
 */
export const periodAsked = (input: Input) => ({
  begin: readTime(input, 'beginTime') ?? 0,
  end: readTime(input, 'endTime') ?? Number.MAX_SAFE_INTEGER,
})

/**
 * The state is 1 for a sent message and 0 for a failed one, so its sum counts the successes.
 * States 1, 1, 0 with smsCount 1, 2, 0 give 2 successes, 1 failure and 3 messages. Without
 * coalesce, a search that finds nothing would give NULL instead of 0.
 */
const FIGURES = `
  coalesce(sum(state), 0) AS successCount, coalesce(sum(NOT state), 0) AS failCount,
  coalesce(sum(smsCount), 0) AS smsCount`

/**
 * A parameter that is NULL switches its condition off. The conditions on client and state apply to
 * single messages, so the figures of a batch cover just its matching messages: asking for state 0
 * gives a successCount of 0.
 */
const FOUND = `
  FROM smsBatches JOIN smsBills USING (batchId)
  WHERE instr(templateName, :name) AND (:categoryId IS NULL OR categoryId = :categoryId)
    AND (:moduleId IS NULL OR moduleId = :moduleId)
    AND (:clientId IS NULL OR clientId = :clientId)
    AND (:sendState IS NULL OR state = :sendState)
    AND (:clientItem IS NULL
      OR clientId IN (SELECT id FROM clients WHERE clientItem = :clientItem))
    AND createTime BETWEEN :begin AND :end`

const filterOf = (input: Input) => ({
  ...periodAsked(input),
  name: input.text('templateName'),
  categoryId: input.number('categoryId'),
  moduleId: input.number('moduleId'),
  clientId: input.number('clientId'),
  clientItem: input.number('clientItem'),
  sendState: input.number('sendState'),
})

function billPage(call: Call) {
  const sql = `
    SELECT batchId, createTime, templateName, templateContent, categoryId, ${FIGURES}
    ${FOUND} GROUP BY batchId ORDER BY batchId DESC`
  return ok(readPage<SmsBill>(call, sql, filterOf(call.input)))
}

type DetailRow = SmsBillDetail & { ownerId: number | null }

export const recordEndpoints = [
  endpoint('/push/mss/sms/v2/zel/getSmsSendBillCount.ac', 'smConfigView', ({ db, input }) =>
    ok(db.get<SmsBillCount>(`SELECT ${FIGURES} ${FOUND}`, filterOf(input))),
  ),
  endpoint('/push/mss/sms/v2/zel/getSmsBill.ac', 'smConfigView', billPage),
  endpoint('/push/mss/sms/v2/zel/getSmsBillForSearch.ac', 'smConfigView', billPage),

  endpoint('/push/mss/sms/zel/getSmsBillDetail.ac', 'smConfigView', (call) => {
    const { input, user } = call
    // The LEFT JOIN keeps messages whose client has been deleted, as their clientId is then NULL.
    // Their ownerId is NULL as well.
    const sql = `
      SELECT smsBills.id, smsBatches.createTime, targetName, targetCellphone, content, state,
        failReason, clients.userId AS ownerId
      FROM smsBills JOIN smsBatches USING (batchId) LEFT JOIN clients ON clients.id = clientId
      WHERE batchId = :batchId AND (:state IS NULL OR state = :state) ORDER BY smsBills.id`
    const asked = { batchId: input.number('batchId'), state: input.number('state') }
    const page = readPage<DetailRow>(call, sql, asked)
    // The ownerId serves to decide how the number is shown and is left out of the reply.
    const rows = page.rows.map(({ ownerId, targetCellphone, ...row }): SmsBillDetail => {
      const numbers = { userId: ownerId, cellphone: targetCellphone, phone: '' }
      return { ...row, targetCellphone: numbersAsSeenBy(user, numbers).cellphone }
    })
    return ok({ ...page, rows })
  }),

  endpoint('/push/mss/sms/zel/getRecentSmClientPhone.ac', (call) => {
    const { input, user } = call
    // Grouping lists a number once even if it got several messages. If clients of different users
    // share it, max settles on one owner and passes over NULL.
    const sql = `
      SELECT targetCellphone, max(clients.userId) AS ownerId
      FROM smsBills JOIN smsBatches USING (batchId) LEFT JOIN clients ON clients.id = clientId
      WHERE state = 1 AND smsBatches.createTime >= :since
      GROUP BY targetCellphone ORDER BY targetCellphone`
    // Counts back whole days of 24 hours from now, not from midnight: 7 days are 604,800,000 ms,
    // and without dayNum it is one day.
    const since = Date.now() - (input.number('dayNum') ?? 1) * 24 * 3600_000
    const { rows, page, total } = readPage<{ targetCellphone: string; ownerId: number | null }>(
      call,
      sql,
      { since },
    )
    const list = rows.map(({ targetCellphone, ownerId }) => {
      const numbers = { userId: ownerId, cellphone: targetCellphone, phone: '' }
      return { targetCellphone: numbersAsSeenBy(user, numbers).cellphone }
    })
    // The page and total stand beside the result of ok, while the numbers are in its list.
    return { ...ok({ list }), page, total }
  }),
]
