/*
 * Turns a party's records of a period into a shared page. Each row shows the amount due and the
 * amount paid, and the sums give the debt at both ends of the period, read with the same functions
 * as the ledger.
 */
import { moneyWriter, sharePage } from '../documents/sharedPages'
import type { Call } from '../frame/area'
import { readPeriod, readTime, wallClock } from '../frame/days'
import type { LedgerParty } from './party'
import { debtBefore, readLedger } from './records'

const day = (time?: number) => wallClock(time).format('YYYY-MM-DD')

/** The link to a party's records of a period, between the debt before and after it. */
export function shareStatement(call: Call, side: LedgerParty, partyName: string) {
  const { db, input } = call
  const partyId = input.requiredNumber('oppositeSideId')
  const period = readPeriod(input)
  // The period's end is itself outside, so the last day shown is that of one millisecond earlier:
  // an end at midnight on 1 May shows 30 April.
  const lastMoment = (readTime(input, 'createTimeEnd') ?? Date.now()) - 1
  const money = moneyWriter(db)
  return sharePage(call, {
    title: '对账单',
    description: `${partyName}，${day(period.begin)} 至 ${day(lastMoment)}`,
    columns: ['单据', ...(side.party === 'client' ? ['应收', '实收'] : ['应付', '实付'])],
    rows: readLedger(db, side, { partyId, ...period }).map((record) => [
      `${record.businessSn}\n${day(record.createTime)}`,
      money(record.needAmount),
      money(record.realAmount),
    ]),
    sums: {
      上期欠款: money(debtBefore(db, side, partyId, period.begin)),
      期末欠款: money(debtBefore(db, side, partyId, period.end)),
    },
  })
}
