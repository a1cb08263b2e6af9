import type { Heading } from '@/foundation/core/constants/menuType'
import type { Right } from '@/foundation/core/constants/rights'
import { getUserAccResource } from '@/foundation/core/appContext'
import { offered } from '@/foundation/platform'
import { rightOf, type ScreenName } from '@/foundation/platform/screens'

/** A function of the app, as its room offers it to the menus, the search and home's shortcuts. */
export interface AppFunction {
  /** How the maker's documents name it. */
  key: string
  /** Stands for it in the users' stored shortcuts: never changed, nor given to another function. */
  hashValue: string
  name: string
  /** What it is good for, in a few words. */
  hint: string
  /** The text of a Phosphor icon's file. */
  drawing: string
  /** What it stands under in the function menu. */
  heading: Heading
  /** Menus and search list the lower first. There is room between two for another. */
  place: number
  /** The screen that a tap opens, and whose right it needs. */
  state?: ScreenName
  stateParam?: object
  /** Where it needs a right that its screen does not. */
  authority?: Right
  /** What a tap does, if not just to open the screen. */
  open?: () => unknown
  /** Nothing leads to it now. */
  entranceHide?: () => boolean
  /** Unless it answers true, only a shortcut that the user has chosen leads to it. */
  isListed?: () => boolean
}

export const allFunctions = () => offered('functions').sort((one, other) => one.place - other.place)

export const findFunction = (key: string) => offered('functions').find((one) => one.key === key)

export const mayUse = ({ authority, state, stateParam }: AppFunction) =>
  getUserAccResource(authority ?? rightOf(state ?? '', stateParam))
