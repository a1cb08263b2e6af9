/*
 * Opens the payout window for an order, loading its component on demand, and hands it the levels
 * that payableLevels yields for this order and the user's listEdit right.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { defineWindow } from '@/foundation/platform'
import { RESELLER_RIGHTS } from '../rights'
import type { DistributionOrder } from '../types'
import { payableLevels } from '../../rules/commissions'

const openWindow = defineWindow(() => import('./PayoutWindow.vue'))

export const checkIsTransfer = (order: DistributionOrder) =>
  payableLevels(order, getUserAccResource(RESELLER_RIGHTS.listEdit))

export const openTransferModal = (order: DistributionOrder) =>
  openWindow({ order, payable: checkIsTransfer(order) })
