/*
 * Edits one shop: loads it into a reactive form, checks and saves it, or deletes it. The account,
 * storehouse and delivery company live apart in `chosen` as id and name, and flow back into the
 * record only on saving. `show` is the one way in for stored data, after loading as well as after
 * saving; it sets the form, the choices and the `opened` snapshot together. That snapshot lets a
 * save be reconciled with what others have stored meanwhile.
 */
import { reactive, ref } from 'vue'
import { getAccounts } from '@/domain/accounts/api'
import { pickAccount } from '@/domain/accounts/pickers'
import { getStorehouses } from '@/domain/company/api'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import { getDeliveryCompany } from '@/domain/documents/delivery/api'
import { pickDeliveryCompany } from '@/domain/documents/delivery/companies'
import { deepCopy } from '@/foundation/core/collections/records'
import { unlessFailed } from '@/foundation/core/http'
import {
  keepBothWithin,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { deleteEshop, getEshop, isFreeAccount, isFreeName, NEW_SHOP, saveEshop } from '../api'
import { chosenIn, type Named } from '../rules/choices'
import { isPlain, NOT_PLAIN } from '../rules/plainText'
import { agreed } from '../tellingRefusal'
import { type EshopRecord, NO_SENDER } from '../types'

/** What the user must mend first, if anything. */
function problemOf({ eshopVO, eshopSendAddressVO }: EshopRecord): string | undefined {
  if (!eshopVO.name) return '请输入网店名称'
  if (!isPlain(eshopVO.name)) return NOT_PLAIN
  if (!eshopVO.shopType) return '请选择网店类型'
  // The sender's fields may be empty, as isPlain accepts missing text; only forbidden characters
  // stop the save. The keys come from NO_SENDER, so a field added there is checked too.
  return Object.keys(NO_SENDER).every((key) =>
    isPlain(eshopSendAddressVO[key as keyof typeof NO_SENDER]),
  )
    ? undefined
    : NOT_PLAIN
}

/**
 * If the accounts cannot be read, chosenIn still returns the id under a dash, so a later save
 * keeps it.
 */
const findAccount = async (id: number | '') => chosenIn(await unlessFailed(getAccounts()), id)

const findStorehouse = async (id: number | '') => chosenIn(await unlessFailed(getStorehouses()), id)

/** Only a company with a carrier can take a marketplace's parcels. */
async function findCompany(id: number | '') {
  // Three outcomes: no id gives no choice; a company that was read but has no `kdnCode` is
  // dropped, and the next save then sends an empty id; one that could not be read keeps its id
  // under a dash.
  const company = id ? await unlessFailed(getDeliveryCompany(id)) : undefined
  return company && !company.kdnCode ? undefined : chosenIn(company && [company], id)
}

export function useEshopEdit() {
  const { params, back } = useScreen<'eventmenu.eshopInfo'>()
  const shop = reactive<EshopRecord>({
    eshopVO: { ...NEW_SHOP },
    eshopSendAddressVO: { ...NO_SENDER },
  })
  const chosen = ref<Partial<Record<'account' | 'storehouse' | 'company', Named>>>({})
  const { markSaved } = useUnsavedGuard(() => [shop, chosen.value])

  // The record as last shown, untouched by editing. It stays undefined for a new shop until the
  // first save.
  let opened: EshopRecord | undefined

  async function show(stored: EshopRecord) {
    const { accountId, storehouseId, deliveryCompanyId } = stored.eshopVO
    // A choice whose id is unchanged is used again, which spares a request and keeps the name
    // already on screen, as after a save.
    const shown = chosen.value
    const [account, storehouse, company] = await Promise.all([
      shown.account?.id === accountId ? shown.account : findAccount(accountId),
      shown.storehouse?.id === storehouseId ? shown.storehouse : findStorehouse(storehouseId),
      shown.company?.id === deliveryCompanyId ? shown.company : findCompany(deliveryCompanyId),
    ])
    // Set only once all three lookups are in, so the form does not show a new shop beside old
    // choices.
    chosen.value = { account, storehouse, company }
    opened = stored
    // The copy is needed because the form changes its nested objects; sharing them would change
    // `opened` too and hide what the user edited.
    Object.assign(shop, deepCopy(stored))
    // Must come last: the guard watches both the form and the choices, and both have just been
    // replaced.
    markSaved()
  }

  /** A colleague may have changed the shop since it was opened. */
  async function toStore(edited: EshopRecord): Promise<EshopRecord> {
    // A new shop has no stored version to compare with, so it goes as it is.
    if (!edited.eshopVO.id || !opened) return edited
    const stored = await whileHere(getEshop(edited.eshopVO.id))
    // Needs three versions: what is stored now, what this screen started from and what the user
    // made of it. The middle one tells whose change a difference is.
    return keepBothWithin(['eshopVO', 'eshopSendAddressVO'], stored, opened, edited)
  }

  const load = useLoad(async () => {
    // Without an id the form keeps the blank values it was created with.
    if (params.id !== undefined) await show(await getEshop(params.id))
    return true
  })

  async function chooseAccount() {
    const account = await pickAccount({ selectedId: chosen.value.account?.id })
    // Leaving the picker without a choice changes nothing; emptying a choice is done by `clear`.
    if (account) chosen.value = { ...chosen.value, account }
  }

  async function chooseStorehouse() {
    const storehouse = await pickStorehouse({ selectedId: chosen.value.storehouse?.id })
    if (storehouse) chosen.value = { ...chosen.value, storehouse }
  }

  async function chooseCompany() {
    const company = await pickDeliveryCompany({ selected: chosen.value.company?.id })
    if (company) chosen.value = { ...chosen.value, company }
  }

  const clear = (choice: keyof typeof chosen.value) =>
    void (chosen.value = { ...chosen.value, [choice]: undefined })

  const { saving, run } = useSave()

  const save = () => {
    // Checked before `run`, so a form that is incomplete starts no save and no request.
    const problem = problemOf(shop)
    if (problem) return toastShow(problem)
    return run(async (ticket) => {
      // A new shop passes an empty id to both checks; a stored one passes its own along with the
      // name and the account.
      const { id = '', name, account = '' } = shop.eshopVO
      if (!(await whileHere(isFreeName(name, id))))
        return showAlert('网店名称已存在，请输入其他名称')
      if (!(await whileHere(isFreeAccount(account, id))))
        return showAlert('账号已存在，请输入其它账号')
      // The ids in the form are those last loaded; the user's picks are in `chosen`, so they are
      // put over them here. A cleared choice goes as an empty text.
      const eshopVO = {
        ...shop.eshopVO,
        accountId: chosen.value.account?.id ?? ('' as const),
        storehouseId: chosen.value.storehouse?.id ?? ('' as const),
        deliveryCompanyId: chosen.value.company?.id ?? ('' as const),
      }
      // The latest stored version is read after the checks and right before sending, which keeps
      // the gap for other changes short.
      const saved = await agreed(saveEshop(await toStore({ ...shop, eshopVO }), ticket))
      if (!saved) return
      // The answer becomes the new `opened` and gives a new shop its id; without this, a second
      // save would start from outdated values.
      await withSpinner(show(saved.answer))
      await showAlert('保存成功', { button: '确认' })
    })
  }

  async function remove(id: number) {
    const options = { buttons: ['取消', '确认'], danger: true } as const
    if (!(await showConfirm('您确定要删除该店铺?', options))) return
    // The given reason is ignored in favour of a fixed text, which suggests disabling the shop
    // instead.
    const refusal = () => '删除失败，该网店已经被使用，不能删除，请设置启用为否'
    if (!(await agreed(deleteEshop(id), refusal))) return
    // Comes before `back`, so that unsaved edits to a deleted shop do not raise the guard's
    // question.
    markSaved()
    await showAlert('删除成功', { button: '确认' })
    await back()
  }

  return {
    shop,
    chosen,
    load,
    saving,
    save,
    remove,
    clear,
    chooseAccount,
    chooseStorehouse,
    chooseCompany,
  }
}
