import { setting } from '@/domain/company/settings'
import { isSold } from './rules/exchange'
import type { OrderGood } from './types'

/** What sets a line apart from the usual ones of its order, if anything. */
export function lineMark(isReturn: boolean, line: Pick<OrderGood, 'isGift' | 'type'>) {
  if (line.isGift && setting('openGiftConfig')) return '赠品'
  return isReturn && isSold(line) ? '换货' : ''
}
