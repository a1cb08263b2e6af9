import type { Component, InjectionKey } from 'vue'

/** The places that a screen and a window both offer. */
export interface PageSlots {
  default(): unknown
  title?(): unknown
  /** Buttons of the class `bar-button` at the right of the title. */
  actions?(): unknown
  /** Stays below the title: a search field, tabs, filters. */
  header?(): unknown
  /** Stays under the thumb: the main button. */
  footer?(): unknown
}

/** The app's tab bar, for the pages that it leads to. */
export const tabBarKey: InjectionKey<Component> = Symbol('tabBar')
