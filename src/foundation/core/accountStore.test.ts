/*
 * Checks the per-account and per-company keys against the real localStorage, which is emptied
 * before each test so that no stored entry leaks into the next.
 */
import { beforeEach, expect, it } from 'vitest'
import {
  getLocalStorageWidthUser,
  localStorageByAccount,
  serverUserKey,
  setLocalStorageWidthUser,
} from './accountStore'
import { ServerConfig } from './serverConfig'

beforeEach(() => localStorage.clear())

/**
 * Switches the remembered account first, then reads when no value is given and writes otherwise.
 * The rest tuple keeps an omitted value apart from an explicit undefined.
 */
function as(account: string, ...written: [value?: unknown]) {
  localStorage.setItem('account', account)
  return localStorageByAccount('lastPaymentAPP', ...written)
}

it('keeps the values of five accounts, and drops the one stored first', () => {
  // The second "a" updates its entry in place, so "a" is still the oldest when "f" makes six.
  for (const account of 'abcdeaf') as(account, `of ${account}`)
  expect([as('a'), as('b'), as('f')]).toEqual([undefined, 'of b', 'of f'])
})

it.each(['{', '7', '[null, 3]'])(
  'reads the damaged value %s as empty, and repairs it',
  (damaged) => {
    localStorage.setItem('lastPaymentAPP', damaged)
    expect(as('a')).toBeUndefined()
    as('a', 1)
    expect(as('a')).toBe(1)
  },
)

it('keeps a visitor of the demonstration apart from the real user with her id', () => {
  const own = serverUserKey('menu')
  const { currentServer } = ServerConfig
  ServerConfig.currentServer = ServerConfig.exServer
  expect(serverUserKey('menu')).not.toBe(own)
  // ServerConfig is shared by the whole module, so later tests need the former server back.
  ServerConfig.currentServer = currentServer
})

it('keeps two companies apart', () => {
  setLocalStorageWidthUser('sort', 'name', 1)
  expect([getLocalStorageWidthUser('sort', 1), getLocalStorageWidthUser('sort', 2)]).toEqual([
    'name',
    undefined,
  ])
})
