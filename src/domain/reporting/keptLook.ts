import { getLocalStorageWidthUser, setLocalStorageWidthUser } from '@/foundation/core/accountStore'
import { isRecord } from '@/foundation/core/keyValueStore'
import type { Look, SortKey } from './report'

/** As devices hold them already. */
const LOOKS = { cards: 'card', table: 'table' }

export const keepLook = (name: string, look: Look) => setLocalStorageWidthUser(name, LOOKS[look])

export function keptLook(name: string): Look | undefined {
  const kept = getLocalStorageWidthUser(name)
  return kept ? (kept === LOOKS.table ? 'table' : 'cards') : undefined
}

export function keepOrder(name: string, [key]: readonly SortKey[]) {
  const { column: sidx = '', direction: sord = '' } = key ?? {}
  const sidxArr = key ? [{ key: sidx, value: sord }] : []
  setLocalStorageWidthUser(name, JSON.stringify({ sidx, sord, sidxArr }))
}

/** One that is damaged counts as none. */
export function keptOrder(name: string): SortKey[] {
  try {
    const kept: unknown = JSON.parse(getLocalStorageWidthUser(name) || '{}')
    const keys = isRecord(kept) && Array.isArray(kept.sidxArr) ? kept.sidxArr.filter(isRecord) : []
    return keys.slice(0, 1).map(({ key, value }) => ({
      column: String(key),
      direction: value === 'asc' ? 'asc' : 'desc',
    }))
  } catch {
    return []
  }
}
