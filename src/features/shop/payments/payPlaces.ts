/*
 * Holds the warehouses and accounts that payments can lead to, finds their names and lets the user
 * pick one. The warehouse list and the accounts by store are shared by the functions of one
 * usePayPlaces call, so loadStorehouses has to finish before storeIdOf or nameOf can find a
 * warehouse. A failed read ends in an empty list or undefined instead of an error, and callers
 * must allow for that.
 */
import { getCompanyStorehouses, getCompanyStores } from '@/domain/company/api'
import type { Storehouse } from '@/domain/company/types'
import { unlessFailed } from '@/foundation/core/http'
import { showAlert, whileHere } from '@/foundation/platform'
import { chooseOne } from '@/foundation/widgets'
import { getWechatShopBaseConfig } from '../api'
import { offeredTo, type PayPlace } from '../rules/payDefaults'
import { selectableStoreIds, storeRows } from '../rules/storeBinding'
import { getStoreAccounts, type PayAccount } from './api'

/**
 * Both its id and its store are 0, so a chosen warehouse has to be compared with null and not
 * tested for truth.
 */
const MERGED: Storehouse = { id: 0, name: '合并仓库', storeId: 0, status: 1 }

/** The warehouses, stores and accounts that payments can lead to, for one visit of the screen. */
export function usePayPlaces() {
  const accounts = new Map<number, PayAccount[]>()
  let storehouses: Storehouse[] = []

  async function loadStorehouses() {
    const found = (await unlessFailed(getCompanyStorehouses())) ?? []
    // The merged entry is added only beside real warehouses. An empty list thus still means that
    // there is nothing to choose.
    storehouses = found.length > 0 ? [MERGED, ...found] : []
  }

  async function accountsOf(storeId: number) {
    const known = accounts.get(storeId)
    // An empty array is truthy, so a store with no accounts is not asked for again.
    if (known) return known
    const loaded = (await unlessFailed(getStoreAccounts(storeId))) ?? []
    accounts.set(storeId, loaded)
    return loaded
  }

  /** Nothing for a warehouse that is not among those that could be read. */
  function storeIdOf(storehouseId: number | null) {
    const storehouse = storehouses.find(({ id }) => id === storehouseId)
    // A known warehouse without a store gives 0, an unknown one gives undefined. showPlace needs
    // the difference: with undefined it does not judge the account.
    return storehouse && (storehouse.storeId ?? 0)
  }

  /** The stores that buyers may choose, or nothing when they cannot be read. */
  async function loadStores() {
    const [config, stores] = await Promise.all([
      unlessFailed(getWechatShopBaseConfig()),
      unlessFailed(getCompanyStores()),
    ])
    // Both answers are needed. Undefined tells the caller to offer a retry, where an empty array
    // would mean that no store can be chosen.
    if (!config || !stores) return undefined
    const ids = selectableStoreIds(config.lstShopBindStorehouse ?? [])
    return storeRows(stores, []).filter(({ storeId }) => ids.includes(storeId))
  }

  // Names that cannot be found become ''. Accounts are asked for only when one is set.
  const nameOf = async ({ storehouseId, accountId }: PayPlace, storeId: number) => ({
    storehouseName: storehouses.find(({ id }) => id === storehouseId)?.name ?? '',
    accountName:
      accountId === null
        ? ''
        : ((await accountsOf(storeId)).find(({ id }) => id === accountId)?.text ?? ''),
  })

  async function pickStorehouse(storeId: number, chosen: number | null) {
    // Tries again when the list is empty, for instance because the load at opening failed.
    if (storehouses.length === 0) await whileHere(loadStorehouses())
    if (storehouses.length === 0) {
      // Returns undefined, which callers take as no choice made.
      return void showAlert('无可用仓库，请在仓库管理里边添加后再开单！')
    }
    return chooseOne({
      title: '选择仓库',
      items: offeredTo(storeId, storehouses, chosen),
      key: ({ id }) => id,
      text: ({ name }) => name,
      selected: chosen,
      emptyText: '这个门店没有可用的仓库',
    })
  }

  /** For the whole shop, all that the back end names for the store are offered. */
  const pickAccount = async (storeId: number, chosen: number | null, isShopWide = false) =>
    chooseOne({
      title: '选择结算账户',
      items: offeredTo(isShopWide ? 0 : storeId, await whileHere(accountsOf(storeId)), chosen),
      key: ({ id }) => id,
      text: ({ text }) => text,
      selected: chosen,
      emptyText: '没有可用的结算账户',
    })

  return { loadStorehouses, loadStores, accountsOf, storeIdOf, nameOf, pickStorehouse, pickAccount }
}

export type PayPlaces = ReturnType<typeof usePayPlaces>
