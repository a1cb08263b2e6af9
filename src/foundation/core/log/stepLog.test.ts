/*
 * Checks the text and numbering that createStepLog hands to setAliLog, and when it hands over
 * nothing. The device and the usage log are mocked, so no request is made.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { ServerConfig } from '../serverConfig'
import { createStepLog } from './stepLog'
import { setAliLog } from './usageLog'

/**
 * Mock factories are hoisted above the imports, so what they use has to be hoisted too.
 */
const device = vi.hoisted(() => ({ isPhone: true }))
vi.mock('../device', () => ({ device }))
vi.mock('./usageLog')

const sent = vi.mocked(setAliLog)

beforeEach(() => {
  sent.mockClear()
  device.isPhone = true
  ServerConfig.currentServer = 'https://shop.example'
})

it('numbers the steps of each visit from 1, with their values as pairs', () => {
  const log = createStepLog('visit')
  log('h', { a: 1, b: 'x' })
  // An empty hint leaves out the colon as well, and an undefined value becomes empty text.
  log('', { item: { id: 2 }, none: undefined })
  createStepLog('next')('h')
  expect(sent.mock.calls).toEqual([
    ['visit', 'h:a=1;b=x', { stepCount: 1 }],
    ['visit', 'item={"id":2};none=', { stepCount: 2 }],
    ['next', 'h:', { stepCount: 1 }],
  ])
})

it.each([
  ['in a browser', () => (device.isPhone = false)],
  ['on a development server', () => (ServerConfig.currentServer = 'https://dev.example')],
])('sends nothing %s', (_where, arrange) => {
  arrange()
  createStepLog('visit')('h')
  expect(sent).not.toHaveBeenCalled()
})
