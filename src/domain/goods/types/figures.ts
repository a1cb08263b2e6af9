/** A switch, as the back end keeps it. */
export type Flag = 0 | 1

/** A price or a quantity as it travels: a number, its text, or '' when it is not set. */
export type Figure = number | string
