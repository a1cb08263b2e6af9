export interface WheelItem {
  text: string
  value: string
}

/** The wheels of a picker, and the value at the line of each. */
export interface WheelSet {
  columns: WheelItem[][]
  values: string[]
}

/** Answers the wheels for these values, each value moved onto an item that its wheel holds. */
export type FitWheels = (values: readonly string[]) => WheelSet
