import { ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { tip } from '@/foundation/core/remembered'
import { defineWindow, toastShow } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { checkBasics } from '@/domain/documents/editor/checks'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import { checkCredit } from '../orderClient/checkCredit'
import { isByScan, waysObjection } from '../rules/tillWays'
import type { OrderParts } from '../saleEdit/useOrderParts'
import { useTillWays } from './useTillWays'
import { useTillWipeZero } from './useTillWipeZero'

const openBalanceNotice = defineWindow(() => import('./BalanceNotice.vue'))

const isNoticeDue = tip('remindersCheckbox', { for: 'device', closed: 'true' })

async function showBalanceConfirmPopup(): Promise<boolean> {
  if (!isNoticeDue.value) return true
  const agreed = await openBalanceNotice()
  if (agreed?.isLastTime) isNoticeDue.value = false
  return agreed !== undefined
}

/** What the payment panel works on. It outlives the panel, which the cashier may close and reopen. */
export function useTill(order: OrderParts) {
  const { payments } = order.paying
  const isOpen = ref(false)
  const paid = useTillWays(order)
  const wiping = useTillWipeZero(order, isOpen)
  const { ways } = paid
  let isSubmitting = false

  /** What is paid and what stays owed is known only now, so these checks wait for the panel. */
  async function passesChecks() {
    const sale = { isDraft: false }
    if (!(await checkBasics(order)(sale))) return false
    if (payments.value.some(isFromBalance) && !(await showBalanceConfirmPopup())) return false
    // Last, as another till may use her balance up while a question stands open.
    return checkCredit(order)(sale)
  }

  /** Makes the ways the order's payments, and tells whether it may be sold so. */
  async function submit(): Promise<boolean> {
    const objection = waysObjection(ways.value)
    if (objection) toastShow(objection)
    if (objection || isSubmitting) return false
    isSubmitting = true
    const before = payments.value
    payments.value = paid.toPayments(before)
    let hasPassed = false
    try {
      hasPassed = await passesChecks()
      return hasPassed
    } finally {
      isSubmitting = false
      if (!hasPassed) payments.value = before
    }
  }

  /** Whether a client's pay code has something to pay. A split is never overruled by it. */
  function takesPayCode(): boolean {
    if (ways.value.some(({ account }) => isByScan(account))) return true
    const isFast = setting('fastPayment') && AppContext.isScanPayOpen
    return isFast && paid.isUnsplit() && paid.payAllByScan()
  }

  /** The fast cashier sells without the panel. The order's one payment goes by scan already. */
  async function submitByScan(): Promise<boolean> {
    return paid.payAllByScan() ? submit() : checkCredit(order)({ isDraft: false })
  }

  return { order, isOpen, paid, wiping, submit, takesPayCode, submitByScan }
}

export type Till = ReturnType<typeof useTill>
