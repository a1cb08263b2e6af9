import { nextTick, shallowRef, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { type SaveTicket, settleTicket } from '@/foundation/core/http'
import {
  reportFailure,
  showAlert,
  showChoice,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { type SaveOrderReply, toSavedOrder } from '../api'
import type { SavedOrder } from '../types'
import { ORDER_STATE } from '@/domain/documents/types'
import { type Backup, type BackupPlace, leftBackupPlaces, newBackupPlace } from './backup'
import { openBackup, openOrder } from './opening'
import type { Opening } from './types'

const [IGNORE, RESTORE] = [1, 2]

/** The order that an attempt without an answer has booked after all, if any. */
export async function findBookedOrder(ticket: SaveTicket): Promise<SavedOrder | undefined> {
  const outcome = await settleTicket(ticket)
  return outcome?.booked ? toSavedOrder(outcome.reply as SaveOrderReply) : undefined
}

async function settleInterruptedSave(place: BackupPlace) {
  const booked = await findBookedOrder(useSave({ deviceKey: place.ticketKey }).ticket)
  const backup = place.read()
  if (!backup) place.forget()
  if (!booked) return
  const { state, ordersSn, optimisticLockVersion } = booked.order
  // She may have gone on after the draft's answer was lost: what is kept is now changes to it.
  if (backup && state === ORDER_STATE.draft) {
    place.write({ ...backup, saved: { ordersSn, optimisticLockVersion } })
  } else {
    place.forget()
  }
  await showAlert(`上次提交的销售单 ${ordersSn} 已保存成功，无需重新开单。`)
}

/** Several orders may be waiting, so the question says which one it means. */
function askToRestore({ saleClient, goodsGroup }: Backup): Promise<number> {
  const title = `${saleClient.text || AppContext.noClientName}，${goodsGroup.length}行商品`
  return showChoice('检测到有未保存商品数据，是否恢复?', ['忽略', '恢复'], { title })
}

/** Loads all that the editor starts with, and offers what the device has kept of unsaved orders. */
export function useOpening() {
  const screen = useScreen<'eventmenu.saleEdit'>()
  const { ordersSn } = screen.params
  /** A restored order goes on in its own place, with the save that may still be open there. */
  const place = shallowRef(newBackupPlace())

  const opening = useLoad(async () => {
    const settling = leftBackupPlaces().map(settleInterruptedSave)
    const [opened] = await Promise.all([openOrder(screen.params), ...settling])
    return opened
  })

  async function dealBackUpGoodsData(left: BackupPlace, backup: Backup, { lists }: Opening) {
    const restored = await withSpinner(openBackup(backup, lists))
    if (!restored) {
      left.forget()
      return showAlert(`销售单 ${backup.saved?.ordersSn} 之后已有变动，未保存的修改无法恢复。`)
    }
    const replaced = place.value
    opening.data.value = restored
    place.value = left
    await nextTick()
    replaced.forget()
  }

  async function offer(left: BackupPlace, opened: Opening): Promise<void> {
    const backup = left.read()
    if (!backup || !screen.isAlive() || (ordersSn && ordersSn !== backup.saved?.ordersSn)) return
    const choice = await askToRestore(backup)
    if (choice === IGNORE) left.forget()
    if (choice !== RESTORE) return
    try {
      await dealBackUpGoodsData(left, backup, opened)
    } catch (error) {
      reportFailure(error)
      await offer(left, opened)
    }
  }

  async function getBackUpGoodsData(opened: Opening): Promise<void> {
    for (const left of leftBackupPlaces()) {
      await offer(left, opened)
      if (place.value === left) return
    }
  }

  watch(opening.data, (opened) => opened && getBackUpGoodsData(opened), { once: true })

  return { opening, place }
}
