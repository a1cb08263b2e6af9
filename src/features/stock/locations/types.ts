/**
 * Storage locations, the goods in them, and the name length allowed.
 */
export interface StorageLocation {
  id: number
  name: string
  storehouseId: number
}

export interface LocatedGoods {
  goodsSn: string
  name: string
}

export const LOCATION_NAME_LENGTH = 30
