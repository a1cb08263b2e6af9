import { toastShow, useLoad, useScreen } from '@/foundation/platform'
import { openOpeningBalance } from '../pickers/openingBalance'
import { getAccount, getAccountBalanceInit, updateAccountBalanceInit } from '../managementApi'

export function useAccountDetail() {
  const screen = useScreen<'eventmenu.accountDetailEdit'>()
  const { id } = screen.params
  const detail = useLoad(async () => {
    const [account, opening] = await Promise.all([getAccount(id), getAccountBalanceInit(id)])
    return { ...account, ...opening }
  })
  screen.onStale(['accounts', 'balances'], detail.reload)

  const editOpeningBalance = (owner: string) =>
    openOpeningBalance({
      label: '期初金额',
      owner,
      hint: '开始记账前账户里已有的金额，可以是负数。',
      load: () => getAccountBalanceInit(id),
      async save(opening, ticket) {
        await updateAccountBalanceInit(id, opening, ticket)
        toastShow('账户期初金额修改成功')
        return true
      },
    })

  return { id, detail, editOpeningBalance }
}
