import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { showConfirm, withSpinner } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { passesWithout } from '@/domain/documents/editor/checks'
import type { Check, EditedDocument } from '@/domain/documents/editor/types'
import type { Payments } from '@/domain/documents/editor/usePayments'
import { passesDebtLimit } from '@/domain/documents/rules/saveChecks'
import { companyDebtLimit } from '@/features/clients/debtLimit'
import { getClientStanding } from './clientFacts'
import type { ClientOpening } from './types'

const REFUSES_OVERDUE_CLIENTS = 2

const checkCreditPeriod = (clientName: string) =>
  setting('overdueOpenOrderType') === REFUSES_OVERDUE_CLIENTS
    ? passesWithout(`客户“${clientName}”存在逾期欠款单据，禁止新开单！`)
    : showConfirm(`客户“${clientName}”存在逾期欠款单据，是否继续开单？`, {
        buttons: ['取消', '继续开单'],
      })

const checkClientDebtLimitConfirm = () =>
  showConfirm('出售本单将导致客户欠款超信用额，请确认继续开单。')

/** The client's debt limit and her overdue orders, both read afresh. */
export const checkCredit =
  ({ opening, booked, paying }: EditedDocument<ClientOpening> & { paying: Payments }): Check =>
  async ({ isDraft }) => {
    if (isDraft) return true
    const { id, name } = paying.party.value
    const { banlance, record } = await withSpinner(getClientStanding(id))
    const sold = booked && opening.saved
    const owedAlready = sold?.clientId === id ? sold.receiptRemain : 0
    const added = toNumber(sum([paying.unpaid.value, -owedAlready]))
    const limit = record?.clientDebtLimit ?? companyDebtLimit()
    const keepsLimit =
      !passesDebtLimit({ banlance, added, limit }) || (await checkClientDebtLimitConfirm())
    const isOverdue = setting('creditPeriodEnabled') && record?.clientOverdueStatus
    return keepsLimit && (!isOverdue || sold !== undefined || checkCreditPeriod(name || 'XXXX'))
  }
