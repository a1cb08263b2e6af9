import { shallowRef, watch } from 'vue'
import { leaveSaved } from '@/domain/documents/editor/leaveSaved'
import { markBooksStale } from '@/domain/documents/staleMarks'
import {
  isRefused,
  isRequestFailure,
  RequestError,
  type SaveTicket,
  unlessFailed,
} from '@/foundation/core/http'
import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import {
  checkRight,
  markStale,
  reportFailure,
  showAlert,
  showChoice,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { commitCount, createSubOrder, deleteSubOrder } from '../api'
import { discardChanges } from '../linesApi'
import { useOfflineMode } from '../offline/useOfflineMode'
import { createQueue } from '../queue'
import type { EditedCount } from './editedCount'
import { openShare, type Share } from './openShare'
import { isMarkedUnsaved, markUnsaved } from './unsavedMark'

export const CANCEL_OR_CONFIRM = { buttons: ['取消', '确认'] } as const
const COUNTED_ELSEWHERE = '此子单在其他设备上也盘点过，现显示已保存的数量，请逐一核对。'
export const EMPTY_COUNT = '盘点明细不能为空，请添加商品！'

function stepLog() {
  const key = `affiliation_save_click_${dateFormat(Date.now(), 'yyyy-MM-dd_hh:mm:ss')}`
  return (step: string) => setAliLog(key, step)
}

/** The sub-order in which the user counts, one at a time, and the ways its work is saved or given up. */
export function useCounting(count: EditedCount) {
  const { back } = useScreen()
  const share = shallowRef<Share>()
  const offline = useOfflineMode(() => count.storehouseId.value)
  const [creation, deletion, drafting, committing] = [useSave(), useSave(), useSave(), useSave()]

  const isChanged = () => !!share.value?.tally.isChanged.value
  const firstOwnId = () => count.subOrders.value.find(count.isOwn)?.id
  const ownId = () => share.value?.subOrderId ?? firstOwnId()
  const isEmpty = () => !count.rowCount.data.value && !share.value?.tally.order.value.length
  const refresh = () => count.refresh().catch(reportFailure)

  watch(isChanged, (is) => share.value && markUnsaved(share.value.subOrderId, is), {
    flush: 'sync',
  })

  function mayCount() {
    if (count.isViewOnly) toastShow('您只有此单据的查看权限！')
    const toast = '您没有盘点单的草稿权限，请联系贵公司负责人授权'
    return !count.isViewOnly && checkRight('storeOrderEdit', { toast })
  }

  /** Answers the new one's id. */
  const create = () =>
    creation.run(async (ticket) => {
      count.subOrders.value = await withSpinner(createSubOrder(count.orderNo, ticket))
      return count.subOrders.value.filter(count.isOwn).at(-1)?.id
    })

  async function askToCreate() {
    const question = '需要有可操作的子单才可以进行盘点操作，是否建立一个可操作的子单？'
    return (await showConfirm(question)) ? create() : undefined
  }

  async function load(subOrderId: number) {
    const opened = await openShare(count, subOrderId, () => offline.isOn.value)
    if (offline.isOn.value) await opened.loadAll()
    if (isMarkedUnsaved(subOrderId)) opened.tally.carryOn([])
    // It may have been opened anew meanwhile, after its changes were given up.
    if (share.value?.subOrderId !== subOrderId) share.value = opened
    return share.value
  }

  const inTurn = createQueue()
  /** In turn, so that a code that comes while a sub-order is being opened is counted in that one. */
  const open = (subOrderId?: number) => inTurn(() => openNow(subOrderId))

  /** Never a colleague's: without a sub-order of her own, the user is asked to make one first. */
  async function openNow(subOrderId = ownId()): Promise<Share | undefined> {
    if (!mayCount()) return undefined
    const present = share.value
    if (present && present.subOrderId === subOrderId) {
      // She may have counted on another device meanwhile. Without a network, what is known here must do.
      if (!offline.isOn.value) await unlessFailed(withSpinner(present.renew()))
      return present
    }
    if (!(await settle()) || isChanged()) return undefined
    const id = subOrderId ?? (await askToCreate())
    return id === undefined ? undefined : withSpinner(load(id))
  }

  /** Opens the sub-order in which an earlier visit has left changes, so that they show as unsaved. */
  async function resume() {
    const left = count.subOrders.value.find((own) => count.isOwn(own) && isMarkedUnsaved(own.id))
    if (left) await open(left.id).catch(reportFailure)
  }

  /** Every save passes here first: what is under way ends, and what the cloud lacks is sent. */
  async function passGate(log = stepLog()) {
    log('第6步：是否允许提交判断进入')
    const opened = share.value
    await opened?.tally.settled()
    if (opened && !opened.tally.isAllSent()) await sendLines(opened, log)
    await opened?.sendSerialNos()
  }

  async function sendLines({ tally }: Share, log: (step: string) => void) {
    log('第8步：盘点单零时保存接口请求开始')
    const logOutcome = (...steps: string[]) =>
      steps.forEach((step) => log(`第9步：盘点单零时保存接口${step}`))
    try {
      await tally.flush()
      logOutcome('请求成功', '请求结束', '清空扫码数据')
    } catch (error) {
      if (isRefused(error)) logOutcome('请求成功', '请求成功状态不为1')
      else logOutcome('请求失败')
      throw error
    }
  }

  /** Answers whether it is saved, and as she has counted it. */
  const save = () =>
    drafting.run(async () => {
      const subOrderId = ownId() ?? (await askToCreate())
      if (subOrderId === undefined) return false
      const log = stepLog()
      await withSpinner(passGate(log))
      if (isEmpty()) return showAlert(EMPTY_COUNT).then(() => false)
      log('第11步：draft保存盘点数据方法进入')
      markStale('documents')
      if (await withSpinner(saveHeldLines(subOrderId))) {
        await showAlert(`已保存。${COUNTED_ELSEWHERE}`)
        return false
      }
      toastShow('保存成功！', { duration: 'short' })
      return true
    })

  /** Answers whether the sub-order was counted on another device too. */
  async function saveHeldLines(subOrderId: number) {
    const opened = share.value
    let isCountedElsewhere: boolean | undefined
    const saved = async () => {
      await count.saveDraft(subOrderId)
      isCountedElsewhere = opened && (await unlessFailed(opened.takeOtherCounts()))
    }
    await (opened ? opened.tally.conclude(saved) : saved())
    await refresh()
    return isCountedElsewhere
  }

  const readWhole = async () => {
    const { records, totals } = await count.readLines(0)
    return `${records} ${totals.unitNumber} ${totals.number}`
  }
  let wholeSeen = ''

  /**
   * What she counts on another phone is booked too, saved or not, and of two scans at the same moment the
   * cloud holds the later one.
   */
  async function tellOfOtherPhones() {
    const opened = share.value
    if (!opened || offline.isOn.value) return
    const compared = opened.tally.onceSent(opened.takeOtherCounts)
    if (await withSpinner(unlessFailed(compared))) await showAlert(COUNTED_ELSEWHERE)
  }

  /** For the user to look at before the commit. */
  async function refreshWhole() {
    await Promise.all([count.refresh(), readWhole().then((whole) => (wholeSeen = whole))])
  }

  /** Her other device may be counting still, and what it has not saved would be booked as well. */
  async function checkWhole() {
    if ((await readWhole()) === wholeSeen) return
    throw new RequestError('refused', { message: '盘点子单有新的改动，请核对后重新提交' })
  }

  const commit = (afterRefusal: () => unknown, showNext: (orderNo: string) => Promise<boolean>) =>
    committing.run(async (ticket) => {
      const orderNo = await commitOnce(ticket, afterRefusal)
      if (orderNo) await leaveSaved({ back, showNext: () => showNext(orderNo) })
    })

  /** Answers the committed count's number. */
  async function commitOnce(ticket: SaveTicket, afterRefusal: () => unknown) {
    const log = stepLog()
    await withSpinner(passGate(log))
    log('第11步：commit保存盘点数据方法进入')
    const question = '将按此盘点结果调整商品库存数量，确认要执行库存调整吗？'
    if (!(await showConfirm(question, { title: '提交盘点', ...CANCEL_OR_CONFIRM })))
      return undefined
    const seen = Math.max(0, ...count.subOrders.value.map((subOrder) => subOrder.updateTime))
    markBooksStale()
    const orderNo = await withSpinner(
      checkWhole()
        .then(() => commitCount(count.header(), seen, ticket))
        .catch(async (error: unknown) => {
          if (isRefused(error)) await afterRefusal()
          throw error
        }),
    )
    await share.value?.tally.conclude()
    toastShow('库存调整成功！', { duration: 'short' })
    return orderNo
  }

  /** Takes her sub-order back to its last draft. Answers whether that has worked. */
  async function discard(): Promise<boolean> {
    const subOrderId = ownId()
    if (subOrderId === undefined || count.isViewOnly) return true
    const request = () => discardChanges({ header: count.header(), subOrderId })
    try {
      await withSpinner(share.value?.tally.conclude(request, { sends: false }) ?? request())
    } catch (error) {
      if (!isRequestFailure(error)) throw error
      toastShow(isRefused(error) ? error.message : '清除临时数据失败，请重试！')
      return false
    }
    // Offline, she must be able to scan on.
    if (offline.isOn.value) await withSpinner(reopen()).catch(reportFailure)
    else share.value = undefined
    return true
  }

  /** After the cloud has changed her lines by itself, what was known of them no longer holds. */
  async function reopen() {
    const subOrderId = share.value?.subOrderId
    share.value = undefined
    return subOrderId === undefined ? undefined : load(subOrderId)
  }

  async function reopenChanged() {
    const onDevice = share.value?.tally.onDevice ?? []
    const opened = await reopen()
    opened?.tally.carryOn(onDevice)
  }

  /** Has unsaved changes saved or given up. Answers false when the user would rather go on. */
  async function settle(): Promise<boolean> {
    await share.value?.tally.idle()
    if (!isChanged()) return true
    const choice = await showChoice('当前盘点存在尚未保存的商品，确认要放弃?', ['确认放弃', '保存'])
    if (choice === 1 && (await discard())) await refresh()
    if (choice === 2) await save()
    return choice !== 0
  }

  /** Answers whether the open sub-order is gone. */
  const deleteOpen = (question: string) =>
    deletion.run(async (ticket) => {
      const opened = share.value
      if (!opened || !(await showConfirm(question, { ...CANCEL_OR_CONFIRM, danger: true }))) return
      const { tally, takeOtherCounts } = opened
      const request = async () => {
        // What the cloud does not take from here cannot be compared, and is to go anyway.
        if (tally.isAllSent() && (await takeOtherCounts())) {
          throw new RequestError('refused', { message: COUNTED_ELSEWHERE })
        }
        count.subOrders.value = await deleteSubOrder(opened.subOrderId, ticket)
      }
      await withSpinner(
        unlessFailed(tally.flush()).then(() => tally.conclude(request, { sends: false })),
      )
      share.value = undefined
      toastShow('子单删除成功', { duration: 'short' })
      void refresh()
      return true
    })

  return {
    share,
    offline,
    isChanged,
    isEmpty,
    mayCount,
    refresh,
    tellOfOtherPhones,
    refreshWhole,
    create,
    open,
    resume,
    reopenChanged,
    passGate,
    save,
    commit,
    settle,
    deleteOpen,
    isSaving: drafting.saving,
    isCommitting: committing.saving,
  }
}

export type Counting = ReturnType<typeof useCounting>
