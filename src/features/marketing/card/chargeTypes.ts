/** A client who pays this much into her stored value gets the gift on top. */
export interface ChargeRule {
  id?: number
  rechargeAmount?: number
  giftAmount?: number
  /** All rules name the same receiving account. */
  accountId?: number
}
