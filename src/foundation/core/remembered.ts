import { customRef, type Ref } from 'vue'
import { AppContext } from './appContext'
import { isRecord, localStore } from './keyValueStore'
import { isEX } from './serverConfig'
import { parseJson } from './text/texts'

const userId = () => AppContext.mainUserInfo?.id ?? ''
const companyId = () => AppContext.mainUserInfo?.cid ?? ''

/** For whom this device remembers something. What each gives ends the key. */
const OWNERS = {
  device: () => '',
  company: companyId,
  user: userId,
  /** The user, where a visitor of the demonstration must not pass for the real one with her id. */
  userOrVisitor: () => `${isEX() ? 'ex' : ''}${userId()}`,
  userInCompany: () => `${companyId()}_${userId()}`,
}

type Owner = keyof typeof OWNERS

/** The key at this moment. Whoever must not follow a change of user keeps it. */
export const keyFor = (owner: Owner, name: string) => `${name}${OWNERS[owner]()}`

type Switch = readonly [on: string, off: string]
type Guard<Value> = (kept: unknown) => kept is Value

/**
 * What this device remembers from one run of the app to the next, for whoever is signed in at each
 * access. Use it like a `ref`. Without `as` it is a text; with the two texts that stand for on and off
 * it is a switch; with a guard it is JSON, and missing where something else has left its mark. What
 * follows the user to all her devices is `saveOrUpdateUserConfig`.
 */
export function remembered(name: string, options: { for: Owner }): Ref<string | undefined>
export function remembered(
  name: string,
  options: { for: Owner; as: Switch; usual?: boolean },
): Ref<boolean>
export function remembered<Value>(
  name: string,
  options: { for: Owner; as: Guard<Value> },
): Ref<Value | undefined>
export function remembered(
  name: string,
  options: { for: Owner; as?: Switch | Guard<unknown>; usual?: boolean },
): Ref<unknown> {
  const { for: owner, as, usual = false } = options
  /** What a store that is full or switched off did not take holds until the app ends. */
  const unkept = new Map<string, string>()

  function read(text?: string): unknown {
    if (!as) return text
    if (typeof as !== 'function') return text ? text === as[0] : usual
    const value = parseJson(text)
    return as(value) ? value : undefined
  }

  function write(value: unknown): string {
    if (!as) return String(value)
    return typeof as === 'function' ? JSON.stringify(value) : as[value ? 0 : 1]
  }

  return customRef((track, trigger) => ({
    get() {
      track()
      const key = keyFor(owner, name)
      return read(unkept.get(key) ?? localStore.get(key))
    },
    set(value) {
      const key = keyFor(owner, name)
      unkept.delete(key)
      if (value === undefined) localStore.remove(key)
      else if (!localStore.set(key, write(value))) unkept.set(key, write(value))
      trigger()
    },
  }))
}

/** Whether a tip is still to be shown. Once set to false, it stays so, and the device holds `closed`. */
export const tip = (name: string, { for: owner, closed }: { for: Owner; closed: string }) =>
  remembered(name, { for: owner, as: ['', closed], usual: true })

const MAX_ACCOUNTS = 5
const account = remembered('account', { for: 'device' })

/** For the account that was last typed in. One list under the name holds the last five accounts' values. */
export function rememberedByAccount(name: string): Ref<unknown> {
  const list = remembered(name, { for: 'device', as: Array.isArray })
  const entries = () => (list.value ?? []).filter(isRecord)
  const isOwn = (entry: Record<string, unknown>) => String(entry.account) === (account.value ?? '')
  return customRef(() => ({
    get: () => entries().find(isOwn)?.value,
    set(value) {
      const all = entries()
      const own = all.find(isOwn)
      if (own) own.value = value
      else all.push({ account: account.value ?? '', value })
      list.value = all.slice(-MAX_ACCOUNTS)
    },
  }))
}
