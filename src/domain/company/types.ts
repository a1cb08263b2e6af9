export interface Storehouse {
  id: number
  name: string
  /** Absent when it belongs to no shop. */
  storeId?: number
  /** 1 is enabled. */
  status: number
}

export interface ComStore {
  id: number
  storeName?: string | null
}

/** A shop of the company, as its chooser lists it: `val` is its id, `text` its name. */
export interface ComStoreOption {
  val: number
  text: string
}

/** A member of staff: `val` is her id, `text` her name. */
export interface Saler {
  val: number
  text: string
}

/** The company's settings for the codes that its scales print. */
export interface ElectronicWeigher {
  /** 1 on, 2 off. */
  enable: number | string
  /** One letter for each digit: F flag, W goods code, E amount, N weight, C check digit. */
  bacodeType: string
  amountPrecision?: number | string
  weightPrecision?: number | string
}
