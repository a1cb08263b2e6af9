import type { AreaFields } from '@/foundation/core/places/areaFields'

export interface Storehouse {
  id: number
  name: string
  /** Absent when it belongs to no shop. */
  storeId?: number
  /** 1 is enabled. */
  status: number
}

/** A warehouse as its editor keeps it. A new one has no `id`. */
export interface StorehouseRecord {
  id?: number
  storehouseName: string
  administratorId?: number
  administratorName?: string
  showOrder?: number
  status: number
  storeId: number | null
  storeName?: string
}

export type StoredStore = ComStore & { id: number }

export interface ComStore extends AreaFields {
  id?: number
  storeName?: string | null
  showOrder?: number
  phone?: string
  /** 0 keeps the number out of the micro-shop. */
  phoneShowInWechatShop?: number
  /** The part below the county. */
  address?: string
  longitude?: number | string
  latitude?: number | string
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

/** A member of staff, as the staff screens keep her. */
export interface CompanyUser {
  id?: number
  /** The account name that she signs in with. */
  userName: string
  realName: string
  /** A foreign number starts with its dialling prefix. */
  cellphone: string
  /** 1 is basic staff, who can be named in documents but cannot sign in. */
  status?: number
  /** Whether she is enabled. */
  settingT?: boolean
  /** The address of her own QR picture. */
  contactImg?: string
  registrantFlag?: boolean
  optimisticLockVersion?: number
}

export interface StaffListRow extends CompanyUser {
  /** Empty for a member without a store. */
  storeName?: string
}
