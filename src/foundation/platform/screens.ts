import type { Component } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'

/** Every screen state with what a visit is given. Each area adds its own by merging. */
export interface ScreenParams {}

export type ScreenName = keyof ScreenParams

export interface ScreenDefinition<Params = never> {
  load: () => Promise<{ default: Component }>
  /** The right that a visit needs. */
  right?: Right | ((params: Params) => Right | undefined)
  /** It may be shown before sign-in and while the gesture lock is up. */
  isOpen?: true
  /** It cannot be opened by its name alone, so no link leads to it. */
  needsParams?: true
  /** Its last visit outlives the history, and is shown again for the same parameters. */
  isKept?: true
  /** Its address in the hash, where that is not made from its name. */
  path?: string
}

export type Screens = {
  [Name in ScreenName]?: ScreenDefinition<ScreenParams[Name]> &
    (Record<string, never> extends ScreenParams[Name] ? unknown : { needsParams: true })
}

/** The parameters of a visit, which may be left out where the screen needs none. */
export type ParamsArgument<Name extends ScreenName> =
  Record<string, never> extends ScreenParams[Name]
    ? [params?: ScreenParams[Name]]
    : [params: ScreenParams[Name]]

const definitions = new Map<string, ScreenDefinition>()

export function registerScreens(screens: Record<string, ScreenDefinition>): void {
  for (const [name, definition] of Object.entries(screens)) definitions.set(name, definition)
}

export const findScreen = (name: string) => definitions.get(name)

/** The right that a visit of this screen needs. */
export function rightOf(name: string, params: object = {}): Right | undefined {
  const right = findScreen(name)?.right
  return typeof right === 'function' ? right(params as never) : right
}

export const mayOpen = (name: ScreenName) => getUserAccResource(rightOf(name))

/** The states that can be opened by name alone. */
export function linkableScreens(): string[] {
  return [...definitions].filter(([, screen]) => !screen.needsParams).map(([name]) => name)
}

/** `eventmenu.saleEdit` lives at `/event/sale-edit`. */
export function pathOf(name: string): string {
  const words = name.replace('eventmenu.', 'event/').replace(/[A-Z]/g, '-$&')
  return definitions.get(name)?.path ?? `/${words.toLowerCase()}`
}
