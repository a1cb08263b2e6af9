/*
 * Runs the real inbox against a fake session to check the order of waiting requests, their
 * separation by company, and the effect of a sign-in. The tests share the inbox's stored state, so
 * the first one ends with everything taken out.
 */
import { expect, test, vi } from 'vitest'
import { isReceivingPrints } from '@/foundation/services/rememberedStates'
import printing from '../room'
import { putBack, receive, takeReceived } from './inbox'

/**
 * `vi.mock` is lifted above the imports, so an object its factory uses has to be hoisted too.
 * Changing `cid` on it later switches the company.
 */
const mainUserInfo = vi.hoisted(() => ({ cid: 1 }))
vi.mock('@/foundation/core/appContext', () => ({
  AppContext: { mainUserInfo },
  onSessionEnd: () => undefined,
}))
vi.mock('../settings/printConfigs', () => ({ loadPrintConfigs: () => undefined }))
vi.mock('../settings/qrCodeStore', () => ({ loadUserQrcodes: () => undefined }))

const parameter = { orderSn: 'XS1', orderType: '1', printTimes: '1', printSortConfig: '&' }

test('what is put back goes first, and waits for its own company', () => {
  isReceivingPrints.value = true
  receive({ pushCode: 'new', parameter })
  putBack([{ ...parameter, pushCode: 'old' }])
  const taken = takeReceived()
  expect(taken.map(({ pushCode }) => pushCode)).toEqual(['old', 'new'])

  mainUserInfo.cid = 2
  // The items are put back for company 1 while 2 is signed in, so 2 finds nothing.
  putBack(taken, 1)
  expect(takeReceived()).toEqual([])
  receive({ pushCode: 'other', parameter })
  expect(takeReceived()).toHaveLength(1)
  mainUserInfo.cid = 1
  expect(takeReceived()).toEqual(taken)
})

test('after a sign-in nothing is received until the station is opened', async () => {
  isReceivingPrints.value = true
  await Promise.all(printing.afterLogin.map((load) => load()))
  receive({ pushCode: 'early', parameter })
  // Nothing was left waiting, so an empty answer means that `receive` dropped the request, which
  // it does only while `isReceivingPrints` is off.
  expect(takeReceived()).toEqual([])
})
