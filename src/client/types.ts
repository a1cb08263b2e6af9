/** A client category: a price grade. */
export interface ClientItem {
  id: number
  name: string
  isShow: 0 | 1
  showOrder: number
  /** 1 when every goods item has a price for this category. */
  priceStatus: 0 | 1
  /** 0 when the user made it. A built-in category can be neither renamed nor deleted. */
  sysType: number
}
