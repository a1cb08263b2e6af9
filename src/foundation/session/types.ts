import type { UserConfig, UserInfo } from '@/foundation/core/appContext'

export interface LoginRequest {
  userName: string
  /** In its final form. */
  password: string
  deviceInfo?: { width: number; height: number; dpi: number; device: string }
}

export interface LoginResult {
  userVO: UserInfo
  userConfigVO: UserConfig
  firstLogin: boolean
}

/** What the company has declared of its trade. */
export interface MerchantCertificate {
  industryAttributeId: number
  industryAttribute: string
  industryId: number
  industry: string
  /** The company's own word for a trade that is not listed. */
  customizeIndustry?: string
  /** Set once the certification has been filled in. */
  businessType?: number
}

export interface HomeTextileMark {
  orderSn: string
  /** 1 marks an order of home textiles, 2 an ordinary one. */
  isHomeTextile: number
}
