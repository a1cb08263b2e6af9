export interface ResetForm {
  businessRecord: boolean
  /** These three need the business records cleared too, as documents name them. */
  goods: boolean
  client: boolean
  supplier: boolean
  /** The consent, which has to be typed. */
  goodsDelConfirm: boolean
  confirmInput: string
  smsCode: string
}
