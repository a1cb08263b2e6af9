import { getUserAccResource } from '@/foundation/core/appContext'
import { currentState, go, whileHere } from '@/foundation/platform'
import { chooseMany, chooseOne, choosePaged } from '@/foundation/widgets'
import {
  getAllStorehouses,
  getCompanyStorehouses,
  getComStorePage,
  getStorehouses,
  getStorehousesOfShops,
  getStorePage,
} from '../api'
import { PUBLIC_STORE_ID } from '../rules/storeDraft'
import { askToDeleteStore, editStore } from '../storeEdit/storeActions'
import { getStoreDetail } from '../storeEdit/storeApi'
import type { ComStore, ComStoreOption, Storehouse } from '../types'

const storehouseRows = {
  title: '选择仓库',
  emptyText: '没有可用的仓库',
  key: (storehouse: Storehouse) => storehouse.id,
  text: (storehouse: Storehouse) => storehouse.name,
  note: ({ status }: Storehouse) => (status === 1 ? '' : '已停用'),
}

/** One of the enabled warehouses; a filter of past documents wants the stopped ones too. */
export function pickStorehouse({
  selectedId,
  withStopped,
  ofCompany,
  offered,
  leadsToList,
  title = storehouseRows.title,
}: {
  selectedId?: number
  withStopped?: boolean
  /** Offers those of other shops too. */
  ofCompany?: boolean
  /** Gives the warehouses where they are neither of these. */
  offered?: () => Promise<Storehouse[]>
  /** Whoever may keep warehouses can go to their list, and choose on coming back. */
  leadsToList?: boolean
  title?: string
} = {}) {
  const ofOwnShops = withStopped ? getStorehousesOfShops : getStorehouses
  const ofAllShops = withStopped ? getAllStorehouses : getCompanyStorehouses
  const items = offered ?? (ofCompany ? ofAllShops : ofOwnShops)
  const mayManage = leadsToList && getUserAccResource('storehouseMan')
  const manage = mayManage ? () => go('eventmenu.storeHouseList') : undefined
  return chooseOne({ ...storehouseRows, title, items, selected: selectedId, manage })
}

const ALL_STOREHOUSES: Storehouse = { id: 0, name: '全部仓库', status: 1 }

/** One of the warehouses that a query covers; with `offersAll`, null means all of them. */
export async function pickStorehouseAmong(
  load: () => Promise<Storehouse[]>,
  { selectedId = ALL_STOREHOUSES.id, offersAll = false } = {},
) {
  const items = async () => [...(offersAll ? [ALL_STOREHOUSES] : []), ...(await load())]
  const chosen = await chooseOne({ ...storehouseRows, items, selected: selectedId })
  return chosen === ALL_STOREHOUSES ? null : chosen
}

/** The warehouses of a filter. None means all. */
export function pickStorehouses({ selected = [] }: { selected?: readonly { id: number }[] } = {}) {
  return chooseMany({
    ...storehouseRows,
    allText: '全部仓库',
    items: getStorehousesOfShops,
    selected: selected.map(({ id }) => id),
  })
}

interface ComStorePicker {
  selectedId?: number
  /** Offers all shops of the company, and not only those whose records the user may search. */
  ofCompany?: boolean
  /** Stands in place of the public store, as the choice of none. Its `val` is 0. */
  noneText?: string
  /** The user has deleted the store that was chosen. */
  onSelectedDeleted?: () => unknown
}

type ChosenStore = ComStoreOption & { isJustSaved?: true }

const ACCOUNT_SCREENS = ['eventmenu.accountFinanceList', 'eventmenu.accountList']

/** Without its id a store can be shown, but not be chosen. */
const toOptions = (stores: ComStore[]) =>
  stores.flatMap(({ id, storeName }) => (id == null ? [] : { val: id, text: storeName ?? '' }))

async function loadStores({ ofCompany, noneText }: ComStorePicker, page: number, keyword: string) {
  const isForAccounts = ACCOUNT_SCREENS.includes(currentState() ?? '')
  if (!ofCompany && !isForAccounts) return getComStorePage(page, keyword)
  const { rows, total } = await getStorePage(page, keyword, isForAccounts ? 1 : undefined)
  const options = toOptions(rows)
  if (!noneText) return { rows: options, total }
  const none = page === 1 && !keyword ? [{ val: PUBLIC_STORE_ID, text: noneText }] : []
  return { rows: [...none, ...options.filter(({ val }) => val !== PUBLIC_STORE_ID)], total }
}

/** Adding, editing and deleting within the chooser. */
function keepingStores({ selectedId, onSelectedDeleted }: ComStorePicker) {
  const forget = (id?: number) => id === selectedId && onSelectedDeleted?.()

  async function openEditor(record: Partial<ComStore>): Promise<ChosenStore | undefined> {
    const outcome = await editStore({ record })
    if (outcome === 'deleted') forget(record.id)
    const [saved] = typeof outcome === 'object' ? toOptions([outcome]) : []
    return saved && { ...saved, isJustSaved: true }
  }

  return {
    choosesEdited: true,
    editable: ({ val }: ChosenStore) => val !== PUBLIC_STORE_ID,
    add: (storeName: string) => openEditor({ storeName }),
    // A row holds only the name, and a save sends the whole record.
    edit: async ({ val }: ChosenStore) =>
      openEditor((await whileHere(getStoreDetail(val))).comStore),
    remove: async ({ val, text }: ChosenStore) =>
      (await askToDeleteStore({ id: val, storeName: text })) && forget(val),
  }
}

/** A store that is saved in the chooser is the answer, and its detail opens. */
export async function pickComStore(picker: ComStorePicker = {}) {
  const chosen = await choosePaged<ChosenStore>({
    title: '选择门店',
    selected: picker.selectedId,
    key: (shop) => shop.val,
    text: (shop) => shop.text,
    load: (page, keyword) => loadStores(picker, page, keyword),
    ...(getUserAccResource('companyConfigView') && keepingStores(picker)),
  })
  if (chosen?.isJustSaved) void go('eventmenu.comStoreDetailEdit', { id: chosen.val })
  return chosen
}
