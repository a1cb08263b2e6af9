/*
 * Runs the form that creates an account, or edits one when the screen was opened with an id.
 * Loading fills the draft and keeps a copy of what was opened; saving checks the draft, merges it
 * with the account as stored at that moment and posts the result. Deletion has a runner of its
 * own. Both paths deal with the payment-channel reply first and mark the form as saved before they
 * leave the screen.
 */
import { ref } from 'vue'
import { StatusCode } from '@/foundation/core/http'
import {
  keepBoth,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { tellWhyKept } from '@/foundation/services/links/links'
import { tellOfPaymentChannel } from '@/domain/company/paymentChannel'
import { pickComStore } from '@/domain/company/pickers/stores'
import { useUnsavedGuard } from '@/foundation/widgets'
import {
  accountDelete,
  type AccountDraft,
  accountNameIsUnique,
  accountSaveOrUpdate,
  getAccount,
} from '../managementApi'

const USED_BY_PAYMENT_CHANNEL = 1410

const hint = (message: string) => toastShow(message, { duration: 'short', position: 'center' })

export function useAccountEdit() {
  const screen = useScreen<'eventmenu.accountEdit'>()
  const { id } = screen.params
  const account = ref<AccountDraft>({
    name: '',
    accountType: 1,
    showOrder: 100,
    status: 1,
    storeId: null,
  })
  let opened: Partial<AccountDraft> = {}
  const { markSaved } = useUnsavedGuard(() => account.value)
  const { saving, run } = useSave()

  const stored = useLoad(async () => {
    if (id) {
      const loaded = await getAccount(id)
      // The form changes `loaded` in place, so the opened state must be a copy; otherwise the
      // merge would find no difference between the two.
      opened = { ...loaded }
      account.value = loaded
    }
    // Comes after the draft is replaced, so the loaded values and not the blanks count as
    // unchanged.
    markSaved()
    return true
  })

  function setStore(store?: { val: number; text: string }) {
    // Without a store both fields become null, so the id and the name change together.
    Object.assign(account.value, { storeId: store?.val ?? null, storeName: store?.text ?? null })
  }

  async function selectComStore() {
    const { storeId } = account.value
    const store = await pickComStore({
      selectedId: storeId ?? undefined,
      onSelectedDeleted: setStore,
    })
    // Choosing the current store again clears it: with store 5 set, picking 5 gives null. If 5 was
    // just saved in the picker it stays, and takes over the text it has now.
    if (store) setStore(store.val === storeId && !store.isJustSaved ? undefined : store)
  }

  /** A colleague may have changed the account since it was opened. */
  const toStore = async (draft: AccountDraft) =>
    id
      ? await keepBoth<AccountDraft>(await getAccount(id), opened, draft, [
          ['storeId', 'storeName'],
        ])
      : draft

  const saveAccount = () =>
    run(async (ticket) => {
      const draft = { ...account.value, name: account.value.name.trim() }
      if (!draft.name) return hint('请填写名称！')
      // Refuses 0 as well as an emptied field.
      if (!draft.showOrder) return hint('请在排序栏输入整数')
      // The name may be taken by this very account, saved by an attempt whose answer was lost.
      if (!ticket.pendingKey && !(await accountNameIsUnique(draft))) {
        return toastShow('账户名称已存在！', { duration: 'short' })
      }
      const reply = await accountSaveOrUpdate(await toStore(draft), ticket)
      // Ends without `markSaved`, so the form still counts its changes as unsaved.
      if (await tellOfPaymentChannel(reply, USED_BY_PAYMENT_CHANNEL)) return
      if (reply.statusCode !== StatusCode.success)
        return showAlert(reply.content ?? '', { title: '保存失败' })
      markSaved()
      await showAlert('保存成功')
      await screen.back()
    })

  const deletion = useSave()
  async function deleteAccount(accountId: number) {
    if (
      !(await showConfirm('您确认要删除该结算账户?', { buttons: ['取消', '确认'], danger: true }))
    )
      return
    const reply = await deletion.run((ticket) => withSpinner(accountDelete(accountId, ticket)))
    if (!reply || (await tellOfPaymentChannel(reply, USED_BY_PAYMENT_CHANNEL))) return
    if (reply.statusCode === StatusCode.success) {
      markSaved()
      await showAlert('删除成功')
      // Goes back to the list, past any screen that was about the deleted account; one step back
      // is the fallback.
      if (!(await screen.backTo('eventmenu.accountList'))) await screen.back()
    } else {
      await tellWhyKept(reply.content ?? '删除失败')
    }
  }

  return { id, account, stored, saving, setStore, selectComStore, saveAccount, deleteAccount }
}
