/*
 * Checks which warnings an order's client gets for the order's own message and for the daily
 * report. Each case is laid over a closed report, so a report counts only where the case brings
 * its own.
 */
import { expect, it } from 'vitest'
import { smsTips } from './smsTip'

const closed = { isOpen: false, sendCondition: {} }
const toAll = { isOpen: true, sendCondition: { clientItems: 'all' as const } }
const toOthers = { isOpen: true, sendCondition: { clientItems: [7, '8'] } }
const her = {
  client: { id: 3, name: '好邻居' },
  record: { cellphone: '13900000003', clientItem: 5 },
}
/**
 * With id 0 a missing record is normal. For a client on file it means that reading failed, and
 * then no tip is given.
 */
const walkIn = { client: { id: 0, name: '' }, record: undefined }
/**
 * For a free report the balance is dropped before the check, so 0 left does not matter.
 */
const free = { ...toAll, isFree: true }
const noReport = { ...closed, isFree: false }

it.each([
  ['in range, and paid for', { ...her, smart: toAll, remainTimes: 1 }, {}],
  ['without a balance', { ...her, smart: toAll, remainTimes: 0 }, { smart: 'noBalance' }],
  ['for a user who may not know the balance', { ...her, smart: toAll }, {}],
  ['out of range', { ...her, smart: toOthers }, { smart: 'outOfRange' }],
  [
    'without a number',
    { ...her, record: { cellphone: '', clientItem: 5 }, smart: toOthers },
    { smart: 'noPhone', report: 'noPhone' },
  ],
  ['for a walk-in', { ...walkIn, smart: toAll }, {}],
  [
    'for a walk-in with the daily report',
    { ...walkIn, smart: closed, report: free },
    { smart: 'noPhone', report: 'noPhone' },
  ],
  ['with a free report', { ...her, smart: closed, report: free, remainTimes: 0 }, {}],
  ['when her record could not be read', { ...her, record: undefined, smart: toAll }, {}],
])('tells of a message %s', (_, order, expected) => {
  const tips = smsTips({ report: noReport, ...order })
  // The trip through JSON drops keys whose tip is undefined, which leaves {} where there is
  // nothing to tell.
  expect(JSON.parse(JSON.stringify(tips))).toEqual(expected)
})
