import { toDayjs } from '@/foundation/core/time/dates'

export interface BatchSort {
  sidx: string
  sord: string
}

/** The same key goes upward, downward, and then is given up. */
export function nextBatchSort(current: BatchSort, sidx: string): BatchSort {
  const isSame = sidx === current.sidx
  if (!sidx || (isSame && current.sord === 'desc')) return { sidx: '', sord: '' }
  return { sidx, sord: isSame ? 'desc' : 'asc' }
}

const [MORNING, AFTERNOON] = [9, 15]

/** The moment that stands for half a day. */
export function pickUpTimeOf(half?: { date: string; lastId: string }): number | undefined {
  const hour = half?.lastId === '1' ? MORNING : AFTERNOON
  return half && toDayjs(half.date).startOf('day').hour(hour).valueOf()
}
