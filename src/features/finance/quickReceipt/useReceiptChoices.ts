/*
 * Gathers the choices that go with a quick receipt and keeps them in one reactive record. The pay
 * way is settled at once from the user's settings, while account and item follow when the lists
 * have loaded. A later choice of account, item or way goes into the record and is saved to the
 * user's configuration, from which the next receipt starts.
 */
import { reactive, watch } from 'vue'
import { getFirstChoices } from '@/domain/accounts/api'
import { pickAccountItem } from '@/domain/accounts/pickers'
import type { AccountItem, SettlementAccount } from '@/domain/accounts/types'
import { isOnTerminal } from '@/domain/documents/online/terminal'
import { isPosOffered, isScanPayOffered } from '@/domain/documents/online/tipDialog'
import type { PayWay } from '@/domain/documents/rules/payments'
import { moneyAccounts } from '@/domain/documents/rules/payWays'
import { pickMoneyAccount } from '@/domain/ledger/pickers/moneyAccount'
import { pickClient } from '@/features/clients/pickers/clients'
import { AppContext } from '@/foundation/core/appContext'
import {
  saveOrUpdateUserConfig,
  userConfigRecord,
  userConfigText,
} from '@/foundation/core/commonDataInterface'
import { getDefaultPayment } from '@/foundation/session/personalSettings'
import { parseJson } from '@/foundation/core/text/texts'
import { useLoad } from '@/foundation/platform'

const WAYS = { Scan: 'barpay', Pos: 'pos', Cash: 'cash' } as const

function defaultPayWay(): PayWay {
  const usual = getDefaultPayment()
  // The last way was stored as JSON by remember, so it is parsed here. A falsy result counts as
  // cash.
  const way =
    usual === 'Last' ? parseJson(userConfigText('cash.payType') ?? '') || 'cash' : WAYS[usual]
  if (way === 'pos') return isOnTerminal() ? 'pos' : 'cash'
  // A way other than 'pos' and 'cash' ends as 'barpay' if scan pay is open and as 'cash' if not.
  return way !== 'cash' && AppContext.isScanPayOpen ? 'barpay' : 'cash'
}

function remember(key: string, choice: unknown): void {
  const saving = saveOrUpdateUserConfig(`cash.${key}`, JSON.stringify(choice), {
    ignoreError: true,
  })
  // The choice already stands in the record, so a failed save is dropped without a word.
  saving.catch(() => undefined)
}

function rememberedAmong<Row extends { id: number }>(rows: Row[], key: string) {
  const { id } = userConfigRecord(`cash.${key}`)
  // Without a remembered id, Number gives NaN, which equals no id, so the first row is taken. An
  // empty list gives undefined.
  return rows.find((row) => row.id === Number(id)) ?? rows[0]
}

interface ReceiptRecord {
  payType: PayWay
  remark: string
  client?: { val: number; text: string }
  account?: SettlementAccount
  accountItem?: AccountItem
}

/** All of a quick receipt but its amount. Account, item and way are those of the user's last one. */
export function useReceiptChoices() {
  const record = reactive<ReceiptRecord>({ payType: defaultPayWay(), remark: '' })

  const lists = useLoad(async () => {
    const { accounts, items } = await getFirstChoices()
    record.account = rememberedAmong(moneyAccounts(accounts), 'account')
    record.accountItem = rememberedAmong(items, 'accountItem')
    return true
  })

  return {
    record,
    lists,
    /** She may be quicker with the amount than the account that it goes to is known. */
    async loaded() {
      // The flag is read first, as a watcher set after loading would wait for a change that is
      // already over. The end of loading does not promise an account: a failed load leaves it
      // unset.
      if (lists.loading.value) await new Promise((end) => watch(lists.loading, end, { once: true }))
    },
    async chooseClient() {
      record.client =
        (await pickClient({ type: 'sale', selectedId: record.client?.val })) ?? record.client
    },
    async chooseAccount() {
      const account = await pickMoneyAccount(record.account?.id)
      // The whole account is stored, though only its id is read back.
      if (account) remember('account', (record.account = account))
    },
    async chooseAccountItem() {
      const item = await pickAccountItem({ selectedId: record.accountItem?.id })
      if (item) remember('accountItem', (record.accountItem = item))
    },
    choosePayWay(way: PayWay) {
      const isOffered = way === 'cash' || (way === 'pos' ? isPosOffered() : isScanPayOffered())
      if (isOffered) remember('payType', (record.payType = way))
    },
  }
}
