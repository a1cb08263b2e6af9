import { expect, test, vi } from 'vitest'
import { putBack, receive, setReceiving, takeReceived } from './inbox'

const mainUserInfo = vi.hoisted(() => ({ cid: 1 }))
vi.mock('@/foundation/core/appContext', () => ({ AppContext: { mainUserInfo } }))

const parameter = { orderSn: 'XS1', orderType: '1', printTimes: '1', printSortConfig: '&' }

test('what is put back goes first, and waits for its own company', () => {
  setReceiving(true)
  receive({ pushCode: 'new', parameter })
  putBack([{ ...parameter, pushCode: 'old' }])
  const taken = takeReceived()
  expect(taken.map(({ pushCode }) => pushCode)).toEqual(['old', 'new'])

  putBack(taken)
  mainUserInfo.cid = 2
  expect(takeReceived()).toEqual([])
  receive({ pushCode: 'other', parameter })
  expect(takeReceived()).toHaveLength(1)
  mainUserInfo.cid = 1
  expect(takeReceived()).toEqual(taken)
})
