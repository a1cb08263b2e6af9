/*
 * Keeps a report's look and sort order for the company, under names that the caller gives, and
 * translates between the stored form and the report's own. With nothing kept, the look is
 * undefined and the order an empty list.
 */
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import type { Look, SortKey } from './report'

/** As devices hold them already. */
const LOOKS = { cards: 'card', table: 'table' }

const lookOf = (name: string) => remembered(name, { for: 'company' })
const orderOf = (name: string) => remembered(name, { for: 'company', as: isRecord })

export const keepLook = (name: string, look: Look) => (lookOf(name).value = LOOKS[look])

export function keptLook(name: string): Look | undefined {
  const kept = lookOf(name).value
  // Any kept word but 'table' reads as cards.
  return kept ? (kept === LOOKS.table ? 'table' : 'cards') : undefined
}

/**
 * Only the first key is kept: `amount` descending becomes `sidx` 'amount', `sord` 'desc' and one
 * entry in `sidxArr`. Without a key all three are empty.
 */
export function keepOrder(name: string, [key]: readonly SortKey[]) {
  const { column: sidx = '', direction: sord = '' } = key ?? {}
  const sidxArr = key ? [{ key: sidx, value: sord }] : []
  orderOf(name).value = { sidx, sord, sidxArr }
}

/** One that is damaged counts as none. */
export function keptOrder(name: string): SortKey[] {
  const { sidxArr } = orderOf(name).value ?? {}
  const keys = Array.isArray(sidxArr) ? sidxArr.filter(isRecord) : []
  return keys.slice(0, 1).map(({ key, value }) => ({
    column: String(key),
    direction: value === 'asc' ? 'asc' : 'desc',
  }))
}
