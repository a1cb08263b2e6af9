/*
 * Checks what `remembered` and its relatives write to `localStorage` and what they read back,
 * including damaged entries, a full store and a change of user. The refs are created once and
 * shared by the tests; each access works out its key from the user signed in at that moment, so a
 * test changes the user or the stored text and reads the same ref again.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { computed } from 'vue'
import { AppContext, endSession } from './appContext'
import { isRecord } from './keyValueStore'
import { remembered, rememberedByAccount, tip } from './remembered'
import { ServerConfig } from './serverConfig'

function signIn(id: number, cid = 3) {
  AppContext.mainUserInfo = { id, cid, userName: '', realName: '', cellphone: '' }
}

beforeEach(() => {
  localStorage.clear()
  signIn(7)
  // Vitest runs a function returned from `beforeEach` after the test, so each test's session is
  // ended before the next one signs in.
  return endSession
})

const text = remembered('text', { for: 'device' })
const onDevice = remembered('onDevice', { for: 'device', as: ['true', 'false'] })
const ofUser = remembered('ofUser_', { for: 'user', as: ['1', '0'], usual: true })
const ofCompany = remembered('ofCompany', { for: 'company', as: isRecord })
const ofBoth = remembered('ofBoth_', { for: 'userInCompany' })
const isTipDue = tip('tip', { for: 'user', closed: 'false' })

// Keys and texts are spelled out literally because existing devices already hold them: a changed
// key or encoding would lose what users had chosen.
it('writes the keys and the encodings that devices hold', () => {
  text.value = ''
  onDevice.value = true
  ofUser.value = false
  ofCompany.value = { sidx: 'name' }
  ofBoth.value = 'x'
  isTipDue.value = false
  const written = {
    text: '',
    onDevice: 'true',
    ofUser_7: '0',
    ofCompany3: '{"sidx":"name"}',
    ofBoth_3_7: 'x',
    tip7: 'false',
  }
  expect({ ...localStorage }).toEqual(written)
  // Undefined removes the key, unlike the empty text above, which is stored as a value.
  ofCompany.value = undefined
  expect(localStorage).not.toHaveProperty('ofCompany3')
})

// Stored texts and expected values follow the order of `keys`. With nothing stored, or an empty
// text, a switch takes its `usual` value; any other text that is not its "on" reads as off, even
// where `usual` is true.
it.each([
  ['nothing', undefined, [false, true, undefined, true]],
  ['what says yes', ['true', '1', '{"a":1}', ''], [true, true, { a: 1 }, true]],
  ['what says no', ['false', '0', '{}', 'true'], [false, false, {}, false]],
  [
    'what something else has left',
    ['{"a":[', '{"a":[', '{"a":[', '{'],
    [false, false, undefined, false],
  ],
])('reads %s', (_, stored, read) => {
  const keys = ['onDevice', 'ofUser_7', 'ofCompany3', 'tip7']
  stored?.forEach((value, index) => localStorage.setItem(keys[index]!, value))
  expect([onDevice, ofUser, ofCompany, isTipDue].map(({ value }) => value)).toEqual(read)
})

it('shows the next user of the device her own choice', () => {
  // A computed value is cached, and no setter of `ofUser` runs on the second sign-in. The last
  // line therefore passes only if the change of user itself makes it read again, now under
  // `ofUser_8`, where nothing is stored.
  const shown = computed(() => ofUser.value)
  ofUser.value = false
  expect(shown.value).toBe(false)
  signIn(8)
  expect(shown.value).toBe(true)
})

// The same id gives the key `tree7` on the real server and `treeex7` on the demonstration's.
it('keeps a visitor of the demonstration apart from the real user with her id', () => {
  const tree = remembered('tree', { for: 'userOrVisitor' })
  // `ServerConfig` is shared by the tests here, so the server is put back at the end.
  const { currentServer } = ServerConfig
  tree.value = 'own'
  ServerConfig.currentServer = ServerConfig.exServer
  expect(tree.value).toBeUndefined()
  ServerConfig.currentServer = currentServer
})

it('holds a choice for this run where the store is full', () => {
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('QuotaExceededError')
  })
  ofUser.value = false
  full.mockRestore()
  // The store holds nothing for this key, which would read as true; false can come only from the
  // ref's own memory. `localStorage.clear()` does not reach that memory, so user 7 keeps this
  // value in later tests until `ofUser` is set again.
  expect(ofUser.value).toBe(false)
})

const lastWay = rememberedByAccount('lastPaymentAPP')
/**
 * Stands for typing in an account: `rememberedByAccount` looks this key up at each access.
 */
const as = (account: string) => localStorage.setItem('account', account)

it('keeps the values of five accounts, and drops the one stored first', () => {
  // The second "a" updates its entry in place and does not move it, so when "f" arrives as the
  // sixth, "a" is still first and is dropped.
  for (const account of 'abcdeaf') {
    as(account)
    lastWay.value = `of ${account}`
  }
  const read = [...'abf'].map((account) => (as(account), lastWay.value))
  expect(read).toEqual([undefined, 'of b', 'of f'])
  expect(localStorage.lastPaymentAPP).toContain('[{"account":"b","value":"of b"},')
})

// The first two give no list at all; the third is a list whose entries are not records, and these
// are filtered out before the new value is added.
it.each(['{', '7', '[null, 3]'])(
  'reads the damaged list %s as empty, and repairs it',
  (damaged) => {
    localStorage.setItem('lastPaymentAPP', damaged)
    expect(lastWay.value).toBeUndefined()
    lastWay.value = 1
    expect(lastWay.value).toBe(1)
  },
)
