/*
 * Keeps, for the whole app, whether a sale, a sale return and the daily purchase report send a
 * message by themselves, and to which clients. A reading from the server waits for both replies,
 * closes all three entries and then fills in what came back. A change made in the SMS centre
 * overwrites one order kind and marks 'smartSms' stale, so that a screen listening for it reads
 * again. The end of a session closes everything.
 */
import { shallowReactive } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { diraServices, ifAccepted, unlessFailed, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { markStale } from '@/foundation/platform'
import { getUserCategory } from './api'
import type { CategorySettings, SendCondition, UserCategory } from './types'

/** Whether the client of an order gets a message by itself, and which clients do. */
export interface SmartSms {
  isOpen: boolean
  sendCondition: SendCondition
}

export type OrderKind = 'sale' | 'saleReturn'

const ORDER_MODULE = '2'
const CATEGORIES: Record<number, OrderKind> = { 18: 'sale', 19: 'saleReturn' }
const DAILY_REPORT = '35'

/**
 * One object shared by all the entries, so an entry is replaced whole and not altered in place.
 * The stores are shallow and would not notice a change inside it either.
 */
const CLOSED: SmartSms = { isOpen: false, sendCondition: {} }

export const smartSmsConfigs = shallowReactive<Record<OrderKind, SmartSms>>({
  sale: CLOSED,
  saleReturn: CLOSED,
})

/** The report on a day's purchases, which has no part for returns. */
export const smartBdConfigs = shallowReactive({ sale: CLOSED })

function closeAll() {
  Object.assign(smartSmsConfigs, { sale: CLOSED, saleReturn: CLOSED })
  smartBdConfigs.sale = CLOSED
}
onSessionEnd(closeAll)

/**
 * Missing text, empty text, the text "null" and broken JSON all end as an empty condition, so
 * callers need no check of their own.
 */
export function readCondition(text: string | null | undefined): SendCondition {
  try {
    return (JSON.parse(text || '{}') as SendCondition | null) ?? {}
  } catch {
    return {}
  }
}

const toSmartSms = ({ isOpen, sendCondition }: Sent<UserCategory>): SmartSms => ({
  isOpen: isOn(isOpen) ?? false,
  sendCondition: readCondition(sendCondition),
})

async function judgeSmartSmsIsOpenForWholesale(): Promise<Sent<UserCategory>[]> {
  type Reply = Envelope<{ category: UserCategory[] }>
  const path = '/push/mss/sms/v2/zel/judgeSmartSmsIsOpenForWholesale.ac'
  const reply = await unlessFailed(
    diraServices.fullPathHttpPost<Reply>(
      ServerConfig.cloudServer + path,
      { moduleId: ORDER_MODULE },
      { ignoreError: true },
    ),
  )
  // Without an accepted reply the list is empty, and the caller then leaves both order kinds
  // closed.
  return ifAccepted(reply)?.category ?? []
}

/** Reads afresh what the company sends by itself after an order. Answers the daily report's settings. */
export async function getSmartSmsIsOpenForWholesale(): Promise<CategorySettings | undefined> {
  const report = { categoryId: DAILY_REPORT, moduleId: ORDER_MODULE }
  const [categories, settings] = await Promise.all([
    judgeSmartSmsIsOpenForWholesale(),
    unlessFailed(getUserCategory(report, { ignoreError: true })),
  ])
  // Closing is needed because a category missing from the reply would otherwise keep its old
  // setting. It waits for both replies, so the old settings stay in place meanwhile.
  closeAll()
  for (const category of categories) {
    // Category 18 gives 'sale' and 19 gives 'saleReturn'; another number, or a missing one (NaN),
    // finds no kind and is skipped.
    const kind = CATEGORIES[Number(category.categoryId)]
    if (kind) smartSmsConfigs[kind] = toSmartSms(category)
  }
  if (settings?.category) smartBdConfigs.sale = toSmartSms(settings.category)
  return settings
}

/** The SMS centre has changed how a category is used. */
export function updateSmartSmsConfigs(category: UserCategory): void {
  const kind = CATEGORIES[Number(category.categoryId)]
  if (kind) smartSmsConfigs[kind] = toSmartSms(category)
  markStale('smartSms')
}
