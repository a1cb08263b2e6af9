import type { SmsClient } from '@/features/clients/types'

/** What the company has at the SMS service. */
export interface SmsAccount {
  /** Stands between 【 and 】 before every message. */
  signName: string
  /** Warn the company when no more messages than this are left. */
  alertRemainTimes?: number
  emergencyMobile: string
  remainTimes?: number
}

/** One occasion for a message. */
export interface SmsCategory {
  id: number
  name: string
  dsc?: string
  remark?: string
  /** The service offers it already. */
  isOpen: boolean
  /** The tabs of variables that it offers, counted from 1. */
  sources?: number[]
}

export interface SmsModule {
  id: number
  name: string
  isOpen: boolean
}

export interface SmsVariable {
  /** Holds the variable itself between "&lt;" and "&gt;". */
  name: string
  /** The number of its tab. */
  type: number
}

/** What the service publishes for all companies. */
export interface SmsDocument {
  keyWords: { sign: string[]; smsModule: string[] }
  alert: { sensitiveWords: string; varDes: string }
  module: {
    smsModalList: SmsModule[]
    /** The groups of each module, in the same order. */
    smsCategoryList: { lists: SmsCategory[] }[][]
  }
  variate: { typeList: { name: string }[]; nameList: SmsVariable[] }
}

/** Which clients get a message, and at which hour ("09:00"). Without an hour it goes out at once. */
export interface SendCondition {
  clientItems?: 'all' | (number | string)[]
  sendTime?: string
}

/** How the company uses one category. */
export interface UserCategory {
  categoryId?: number
  moduleId?: number
  isOpen?: number
  /** A `SendCondition` as JSON text. */
  sendCondition?: string
  templateId?: number | null
}

export interface SmsTemplate {
  id?: number
  templateId?: number
  name: string
  /** As it is sent, with signature and ending. */
  templateContent: string
  accountId: string
  categoryId?: number
  moduleId?: number
}

export interface SmsTemplateList {
  templateList: SmsTemplate[]
  /** Owns the templates that every company is given. */
  sysAccountId: string
}

export interface CategorySettings {
  category: UserCategory | null
  usingTemplate: SmsTemplate | null
}

/** A client as she is chosen for a message. */
export interface ChosenClient extends Omit<SmsClient, 'id'> {
  id?: number
}

export interface SmsRecipient {
  clientId?: number
  targetCellphone: string
  targetName: string
}

/** A template to send to all of its recipients, now or at `timingSendTime`. */
export interface Campaign {
  templateId: number
  categoryId: number
  moduleId: number
  clientList: (SmsRecipient & { smsCategory: string; templateId: number })[]
  /** The categories of clients that were chosen as a whole. */
  clientItems: number[]
  timingSendTime?: number
}

export interface BatchOutcome {
  successPhones: number
  failPhones: number
}

/** One sending to one or many clients. */
export interface SmsBill {
  batchId?: number
  createTime?: number
  templateName: string
  templateContent: string
  /** Clients, and the messages that were charged for them. */
  successCount?: number
  failCount?: number
  smsCount?: number
}

export type SmsBillCount = Pick<SmsBill, 'successCount' | 'failCount' | 'smsCount'>

export interface SmsBillDetail {
  id?: number
  targetName: string
  targetCellphone: string
  content: string
  /** 1 when it has arrived. */
  state?: number
  failReason: string
}

export interface SmsPlan {
  id?: number
  createTime?: number
  scheduleTime?: number
  templateName: string
  templateContent: string
  clientCount?: number
}

/** A message of the older service, of which one for each `type` can be switched on. */
export interface SmsConfig {
  id?: number
  category: string
  type: string
  name: string
  state?: number
  templateContent: string
}

/** What is sent by hand to many clients. */
export interface OwnTemplate extends Pick<SmsTemplate, 'name' | 'templateContent'> {
  templateId: number
}
