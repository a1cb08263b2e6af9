import { defineWindow, toastShow } from '@/foundation/platform'
import { getAccountBalanceInit, updateAccountBalanceInit } from '../managementApi'

/** The one form for what a client, a supplier or an account starts with. It answers true once saved. */
export const openOpeningBalance = defineWindow(
  () => import('../openingBalance/OpeningBalanceWindow.vue'),
)

export const editAccountOpening = ({ id, name }: { id: number; name: string }, minDate?: Date) =>
  openOpeningBalance({
    label: '期初金额',
    owner: name,
    hint: '开始记账前账户里已有的金额，可以是负数。',
    minDate,
    load: () => getAccountBalanceInit(id),
    async save(opening, ticket) {
      await updateAccountBalanceInit(id, opening, ticket)
      toastShow('账户期初金额修改成功')
      return true
    },
  })
