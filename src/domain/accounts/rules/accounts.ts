import { isStopped } from '@/foundation/core/numbers/flags'
import type { SettlementAccount } from '../types'

/** The enabled accounts of a shop and those that all shops share. Shop 0 may use every account. */
export function accountsOfStore(accounts: readonly SettlementAccount[], storeId = 0) {
  return accounts.filter(
    (account) =>
      !isStopped(account) && (!storeId || !account.storeId || account.storeId === storeId),
  )
}

export const arrAccountType = [
  { val: 1, text: '现金' },
  { val: 2, text: '银行账户' },
  { val: 3, text: '支付宝' },
  { val: 4, text: '微信钱包' },
  { val: 0, text: '其他' },
]

export const accountTypeText = ({ accountType }: Pick<SettlementAccount, 'accountType'>) =>
  arrAccountType.find(({ val }) => accountType != null && val === Number(accountType))?.text
