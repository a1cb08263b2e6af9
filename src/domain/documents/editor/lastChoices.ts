import {
  ConfigDevice,
  saveOrUpdateUserConfig,
  userConfigRecord,
  userConfigText,
} from '@/foundation/core/commonDataInterface'
import { toastShow } from '@/foundation/platform'
import type { Storehouse } from '@/domain/company/types'
import type { CombinedPay } from '../rules/payments'
import { isFromBalance } from '../rules/payWays'

interface Choices {
  depot?: Storehouse
  /** As the editor shows them: the first payment first, also when nothing is paid with it. */
  payments?: readonly CombinedPay[]
  otherAccountItem?: { id: number }
  supplier?: { id: number }
}

/** A memory that cannot be saved costs one tap on the next document, and is told only with `failure`. */
export function rememberChoice(
  key: string,
  value: unknown,
  { device = ConfigDevice.shared, failure }: { device?: number; failure?: string } = {},
) {
  if (!value || JSON.stringify(value) === userConfigText(key)) return
  saveOrUpdateUserConfig(key, value, { device, ignoreError: true }).catch(
    () => failure && toastShow(failure),
  )
}

/** What the user's last document of a kind used, so that the next starts with it on any phone. */
export function lastChoicesOf(prefix: string, failure?: string) {
  const keep = (key: string, value: unknown) =>
    rememberChoice(`${prefix}.${key}`, value, { failure })
  const find = <Item extends { id: number }>(key: string, items: readonly Item[]) =>
    items.find(({ id }) => String(id) === userConfigText(`${prefix}.${key}`))

  return {
    getLastDepot(allDept: readonly Storehouse[]): Storehouse | undefined {
      const { val } = userConfigRecord(`${prefix}.depot`)
      return allDept.find(({ id }) => id === Number(val)) ?? allDept[0]
    },
    getLastAccount: <Account extends { id: number }>(accounts: readonly Account[]) =>
      find('accountId', accounts) ?? accounts[0],
    getLastOtherAccount: <Account extends { id: number }>(accounts: readonly Account[]) =>
      find('otherAccountId', accounts) ?? accounts[0],
    getLastAccountItem: <Item extends { id: number }>(items: readonly Item[]) =>
      find('otherAccountItem', items),
    /** As he was chosen. The record may have been kept by another program. */
    getLastSupplier() {
      const { id, text, discount } = userConfigRecord(`${prefix}.supplier`)
      const percent = discount == null || discount === '' ? undefined : Number(discount)
      return Number(id)
        ? { id: Number(id), supplierName: String(text ?? ''), discount: percent }
        : undefined
    },

    /** What is not given stays as it was. */
    remember({ depot, payments = [], otherAccountItem, supplier }: Choices): void {
      const depotRecord = depot && { val: depot.id, text: depot.name, storeId: depot.storeId }
      keep('depot', depotRecord)
      // One client's balance is nobody else's usual account.
      const [account, otherAccount] = payments.map((one) => !isFromBalance(one) && one.accountId)
      keep('accountId', account)
      keep('otherAccountId', otherAccount)
      keep('otherAccountItem', otherAccountItem?.id)
      keep('supplier', supplier && { ...supplier, val: supplier.id })
    },
  }
}

export type LastChoices = ReturnType<typeof lastChoicesOf>
