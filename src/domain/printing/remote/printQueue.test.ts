/*
 * Drives the print queue by hand, with a clock that moves only when told to and a `start` that
 * merely records its items. That makes each step visible without a printer or a timer. The small
 * rules for sort orders and copies are checked alongside.
 */
import { expect, test } from 'vitest'
import { createPrintQueue, ERROR_TIME_OUT, type QueueItem } from './printQueue'
import { copiesProblem, printSortConfigOf } from './remoteRules'

const request = (pushCode: string, orderType = '1') => ({
  pushCode,
  orderType,
  orderSn: 'XS1',
  printTimes: '',
  printSortConfig: '&',
})

test('one item is in print at a time, and a silent printer fails that item only', () => {
  const [items, started]: [QueueItem[], QueueItem[]] = [[], []]
  let time = 0
  const queue = createPrintQueue(items, {
    now: () => time,
    mayPrint: ({ orderType }) => orderType === '1',
    start: (item) => started.push(item),
  })
  // Four requests make three items, because the second 'silent' repeats a push code.
  queue.take([request('silent'), request('return', '2'), request('silent'), request('last')])
  queue.step()
  // This step finds the first item in print with no time gone by, so nothing else starts.
  queue.step()
  expect(started).toMatchObject([{ pushCode: 'silent', printTimes: '1' }])

  // The limit itself is still in time, hence one millisecond more.
  time += ERROR_TIME_OUT + 1
  // The three steps fail 'silent', refuse 'return' for its order type, and start 'last'.
  for (let tick = 0; tick < 3; tick++) queue.step()
  expect(started.map((item) => queue.finish(item, 'havePrint'))).toEqual([false, true])
  // 'last' is finished but still in `items`, so its push code is not taken again.
  queue.take([request('last')])
  expect(items.map(({ printState }) => printState)).toEqual([
    'errorPrint',
    'noPrintPermission',
    'havePrint',
  ])
})

test.each([
  [{ property: 'goodsSn', groupSort: true }, 'goodsSn&asc'],
  [{ property: 'name', groupSort: false }, 'name&des'],
  [{ property: 'number' }, 'goodName&des'],
  [{ property: 'detail', groupSort: true }, 'detail&des'],
  [undefined, '&'],
])('the sort %j travels as %s', (sort, text) => {
  expect(printSortConfigOf(sort)).toBe(text)
})

test('0 to 10 copies can be asked for', () => {
  expect(['0', '10', '11', '', '1.5'].map(copiesProblem)).toEqual([
    ...[undefined, undefined, '打印份数不能超过10份！', '请输入非负整数!', '请输入非负整数!'],
  ])
})
