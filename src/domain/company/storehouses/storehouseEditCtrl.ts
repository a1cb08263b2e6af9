/*
 * Drives the warehouse editor: it loads the record or starts a blank one, lets the user choose
 * store and administrator, and saves or deletes. `record` is what the user edits, and `opened` is
 * the loaded state that a save compares it with. Loading has to set both and then mark the record
 * as saved, or the guard against lost changes would take the loaded values for edits.
 */
import { reactive } from 'vue'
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
import { useUnsavedGuard } from '@/foundation/widgets'
import { tellOfPaymentChannel } from '../paymentChannel'
import { pickAdministrator } from '../pickers/salers'
import { pickComStore } from '../pickers/stores'
import type { ComStoreOption, StorehouseRecord } from '../types'
import { deleteStorehouse, getStorehouse, saveStorehouse } from './api'

const NAME_TAKEN = 2
const USED_BY_PAYMENT_CHANNEL = 1409

/**
 * Gives the first problem found, or undefined when the draft can be sent. An order of 0 is refused
 * just like a missing one, since both are falsy.
 */
function problemOf({ storehouseName, administratorId, showOrder }: StorehouseRecord) {
  if (!storehouseName) return '需要填写名称！'
  if (!administratorId) return '需要选择仓库负责人'
  return showOrder ? undefined : '请在排序栏输入整数'
}

export function useStorehouseEdit() {
  const screen = useScreen<'eventmenu.storeHouseEdit'>()
  const { id } = screen.params
  const record = reactive<StorehouseRecord>({
    storehouseName: '',
    showOrder: id ? undefined : 100,
    status: 1,
    storeId: null,
  })
  let opened: Partial<StorehouseRecord> = {}
  const { markSaved } = useUnsavedGuard(() => record)
  const { saving, run } = useSave()
  const deletion = useSave()

  /** False for a warehouse that somebody has deleted meanwhile. */
  const isThere = useLoad(async () => {
    // A new warehouse gets an empty object, which is truthy, so `isThere` becomes true. Only an id
    // whose record is not found leaves `stored` undefined and gives false.
    const stored = id ? await getStorehouse(id) : {}
    opened = { ...stored }
    Object.assign(record, stored)
    markSaved()
    return !!stored
  })

  function setStore(store?: ComStoreOption) {
    // Called without a store, this clears both fields together, so that no name stays behind
    // without its id.
    Object.assign(record, { storeId: store?.val ?? null, storeName: store?.text })
  }

  async function chooseStore() {
    const selectedId = record.storeId ?? undefined
    const store = await pickComStore({ selectedId, ofCompany: true, onSelectedDeleted: setStore })
    // Picking the store that is already selected takes it off: with `storeId` 5, choosing 5 gives
    // null. If that store has just been saved it is set again instead, which takes over its
    // current name.
    if (store) setStore(store.val === selectedId && !store.isJustSaved ? undefined : store)
  }

  async function chooseAdministrator() {
    const member = await pickAdministrator(record.administratorId)
    if (member)
      Object.assign(record, { administratorId: member.val, administratorName: member.text })
  }

  async function leaveWith(message: string) {
    // Comes before `back`, so that leaving does not count the finished record as unsaved.
    markSaved()
    await showAlert(message)
    await screen.back()
  }

  /** A colleague may have changed the warehouse since it was opened. */
  async function toStore(draft: StorehouseRecord) {
    const stored = id && (await getStorehouse(id))
    // Covers both a new warehouse and one that is no longer found: with nothing to merge, the
    // draft is sent as it is.
    if (!stored) return draft
    return keepBoth<StorehouseRecord>(stored, opened, draft, [
      ['administratorId', 'administratorName'],
      ['storeId', 'storeName'],
    ])
  }

  const save = () =>
    run(async (ticket) => {
      const draft = { ...record, storehouseName: record.storehouseName.trim() }
      const problem = problemOf(draft)
      if (problem) return toastShow(problem, { duration: 'short', position: 'center' })
      // The merge reads the stored record right before the save, which keeps the time short in
      // which another change could slip in between.
      const reply = await saveStorehouse(await toStore(draft), ticket)
      if (reply.statusCode === StatusCode.success) return leaveWith('保存成功')
      // A reply that this helper has dealt with needs no second message.
      if (await tellOfPaymentChannel(reply, USED_BY_PAYMENT_CHANNEL)) return
      await showAlert(
        reply.statusCode === NAME_TAKEN ? '仓库名称重复' : reply.content || '保存失败',
      )
    })

  async function remove(storedId: number) {
    const question = { buttons: ['取消', '确认'], danger: true } as const
    if (!(await showConfirm('您确认要删除该仓库?', question))) return
    // Deletion runs through its own `useSave`, so its progress does not show in `saving`.
    const reply = await deletion.run((ticket) => withSpinner(deleteStorehouse(storedId, ticket)))
    if (reply?.statusCode === StatusCode.success) return leaveWith('删除成功')
    // `run` may give no reply at all; then there is nothing to explain.
    if (!reply || (await tellOfPaymentChannel(reply, USED_BY_PAYMENT_CHANNEL))) return
    await tellWhyKept('删除失败，不能删除已被使用的仓库！')
  }

  return { id, record, isThere, saving, setStore, chooseStore, chooseAdministrator, save, remove }
}
