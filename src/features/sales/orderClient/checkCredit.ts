import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { lbMoney } from '@/foundation/core/numbers/money'
import { showConfirm, withSpinner } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { passesWithout } from '@/domain/documents/editor/checks'
import type { Check, EditedDocument } from '@/domain/documents/editor/types'
import type { Payments } from '@/domain/documents/editor/usePayments'
import { totalPaid } from '@/domain/documents/rules/payments'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import { passesDebtLimit } from '@/domain/documents/rules/saveChecks'
import { confirmNewBalance } from '@/domain/ledger/newBalance'
import { companyDebtLimit } from '@/features/clients/debtLimit'
import { CLIENT } from '@/features/clients/partyKind'
import { getClientStanding } from './clientFacts'
import type { ClientOpening } from './types'
import type { OrderClient } from './useOrderClient'

type SoldToClient = EditedDocument<ClientOpening> & {
  paying: Payments
  client: Pick<OrderClient, 'takeStanding'>
}

const REFUSES_OVERDUE_CLIENTS = 2

const checkCreditPeriod = (clientName: string) =>
  setting('overdueOpenOrderType') === REFUSES_OVERDUE_CLIENTS
    ? passesWithout(`客户“${clientName}”存在逾期欠款单据，禁止新开单！`)
    : showConfirm(`客户“${clientName}”存在逾期欠款单据，是否继续开单？`, {
        buttons: ['取消', '继续开单'],
      })

const checkClientDebtLimitConfirm = () =>
  showConfirm('出售本单将导致客户欠款超信用额，请确认继续开单。')

/** What comes out of the money that she has in hand: what she does not pay now, and what that is to pay. */
const fromHand = ({ unpaid, payments }: Payments) =>
  toNumber(sum([unpaid.value, totalPaid(payments.value.filter(isFromBalance))]))

/** Another phone may have used that money up since the order was shown as covered by it. */
async function isStillCovered(paying: Payments, banlance: number): Promise<boolean> {
  const amount = fromHand(paying)
  const isCoveredBy = (balance = 0) => amount > 0 && amount <= -balance
  if (!isCoveredBy(paying.party.value.banlance) || isCoveredBy(banlance)) return true
  const effect = `余额不够抵本单的 ${lbMoney(amount)}，差额将记为欠款。是否继续？`
  return confirmNewBalance(CLIENT, banlance, { effect, action: '出售' })
}

/** The client's balance, her debt limit and her overdue orders, all read afresh. */
export const checkCredit =
  ({ opening, booked, paying, client }: SoldToClient): Check =>
  async ({ isDraft }) => {
    if (isDraft) return true
    const { id, name } = paying.party.value
    const standing = await withSpinner(getClientStanding(id))
    const { banlance, record } = standing
    if (!booked && !(await isStillCovered(paying, banlance))) {
      client.takeStanding(standing)
      return false
    }
    const sold = booked && opening.saved
    const owedAlready = sold?.clientId === id ? sold.receiptRemain : 0
    const added = toNumber(sum([paying.unpaid.value, -owedAlready]))
    const limit = record?.clientDebtLimit ?? companyDebtLimit()
    const keepsLimit =
      !passesDebtLimit({ banlance, added, limit }) || (await checkClientDebtLimitConfirm())
    const isOverdue = setting('creditPeriodEnabled') && record?.clientOverdueStatus
    return keepsLimit && (!isOverdue || sold !== undefined || checkCreditPeriod(name || 'XXXX'))
  }
