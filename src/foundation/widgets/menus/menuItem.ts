import type { Right } from '@/foundation/core/constants/rights'

export interface MenuItem {
  text: string
  note?: string
  /** The name of one of Vant's icons. */
  icon?: string
  /** It is the current choice, such as the order of a list. */
  checked?: boolean
  /** It does what cannot be undone. */
  danger?: boolean
  disabled?: boolean
  /** Without this right, a tap is refused with the usual message. */
  right?: Right
  /** Runs when the item is chosen, once the menu has closed. */
  run?: () => unknown
}
