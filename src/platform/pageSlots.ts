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
