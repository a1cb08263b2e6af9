/*
 * Opens a sale for editing, either from the screen's parameters or from a backup. Both ways pass
 * the same plan to the shared order opening, so the line policy, the lists and the default client
 * come from one place. The policy is worked out per saved order, because gifts already in it widen
 * what the company setting allows.
 */
import { setting } from '@/domain/company/settings'
import type { Backup } from '@/domain/documents/editor/backup'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import { getLastClient, getListFirstClient, lastSaleChoices } from '../lastOrder'
import { saleLinePolicy } from '../linePolicy'
import { SALE } from '../orderKinds'
import { openClientBackup, openClientOrder, type OpeningPlan } from '../editing/orderOpening'
import { ANONYMOUS_CLIENT } from '../orderClient/clientFacts'
import type { SaleEditParams } from '../additions'
import { linesOfCopy } from '../rules/orderLines'
import { getAllData } from '../editing/startApi'
import type { OrderDetail, SaleClient } from '../types'
import type { SaleBackup, SaleOpening } from './types'

/**
 * The setting picks the source of the client; a value other than the three tested here gives
 * undefined. The anonymous client is copied before it is marked, so the shared constant stays
 * unmarked.
 */
async function getDefaultClient(): Promise<SaleClient | undefined> {
  const choice = setting('salesDefaultCustomer')
  if (choice === 'nullClient') return { ...ANONYMOUS_CLIENT, isUnchosen: true }
  if (choice === 'lastClient') return getLastClient()
  return choice === 'firstClient' ? getListFirstClient() : undefined
}

/** An order that was saved with gifts keeps them, whatever the company has set since. */
function policyOf(saved?: OrderDetail): LinePolicy {
  const policy = saleLinePolicy()
  // Without a saved order this is false and the company's setting alone decides.
  const hasGifts = saved?.orderGood.some((good) => good.isGift === 1) ?? false
  return { ...policy, isSaleSetGift: policy.isSaleSetGift || hasGifts }
}

export const SALE_OPENING: OpeningPlan = {
  kind: SALE,
  policy: policyOf,
  lastChoices: lastSaleChoices,
  getLists: getAllData,
  getDefaultClient,
}

export function openOrder(params: SaleEditParams): Promise<SaleOpening> {
  // With nothing to copy, the lines start as an empty list.
  const lines = linesOfCopy(params.copyOrder?.goodsGroup ?? [], saleLinePolicy())
  return openClientOrder(SALE_OPENING, params, lines)
}

export const openBackup = (backup: Backup<SaleBackup>, opened: SaleOpening) =>
  openClientBackup(SALE_OPENING, backup, opened)
