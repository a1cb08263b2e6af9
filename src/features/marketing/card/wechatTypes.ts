/**
 * The shop as WeChat knows it: the merchant under whose name the card is issued. An update sends it
 * back whole, without what did not arrive.
 */
export interface SubMerchant {
  /** Set once WeChat has taken the merchant's papers. */
  merchantId?: number
  appId?: string | null
  primaryCategoryId?: number
  secondaryCategoryId?: number
  /** The authorisation letter, the business licence and the operator's identity document. */
  protocolUrl?: string
  agreementMediaUrl?: string
  operatorMediaUrl?: string
  /** Until when the authorisation holds. It arrives in seconds and leaves in milliseconds. */
  endTime?: number
  /** The company's own mini program, when the card belongs to that one. */
  depositOriginalId?: string
  status?: string
  /** Why WeChat refused. */
  reason?: string
  shopLogo?: string
}

/** A business category, with its sub-categories. */
export interface Category {
  primary_category_id?: number
  category_name: string
  secondary_category: SubCategory[]
}

export interface SubCategory {
  secondary_category_id?: number
  category_name: string
}

export interface WechatCard {
  cardId?: string
  status?: string
}

/** The card as WeChat takes it. */
export interface WechatCardForm {
  backgroundPicUrl: string
  prerogative: string
  baseInfo: {
    logoUrl: string
    title: string
    notice: string
    description: string
    servicePhone: string
    /** These three cannot change once the card exists. */
    brandName?: string
    sku?: { quantity: number }
    subMerchantInfo?: { merchantId: number }
  }
}
