import { ref, watch } from 'vue'
import { type SaveTicket, settleTicket } from '@/core/http'
import {
  liveStates,
  reportFailure,
  showAlert,
  showChoice,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/platform'
import { type SaveOrderReply, toSavedOrder } from '../api'
import { ORDER_STATE, type SavedOrder } from '../types'
import { type Backup, backupPlace } from './backup'
import { openBackup, openOrder } from './opening'
import type { Opening } from './types'

const [IGNORE, RESTORE] = [1, 2]

/** The order that an attempt without an answer has booked after all, if any. */
export async function findBookedOrder(ticket: SaveTicket): Promise<SavedOrder | undefined> {
  const outcome = await settleTicket(ticket)
  return outcome?.booked ? toSavedOrder(outcome.reply as SaveOrderReply) : undefined
}

/** Loads all that the editor starts with, and offers what the device has kept of an unsaved order. */
export function useOpening() {
  const screen = useScreen<'eventmenu.saleEdit'>()
  const { params } = screen
  const place = backupPlace()
  const lock = useSave({ deviceKey: place.ticketKey })
  /** Rises when a restored order takes the place of the one that was opened. */
  const generation = ref(0)

  async function settleInterruptedSave() {
    const booked = await findBookedOrder(lock.ticket)
    if (!booked) return
    const { state, ordersSn, optimisticLockVersion } = booked.order
    const backup = place.read()
    // She may have gone on after the draft's answer was lost: what is kept is now changes to it.
    if (backup && state === ORDER_STATE.draft) {
      place.write({ ...backup, saved: { ordersSn, optimisticLockVersion } })
    } else {
      place.clear()
    }
    await showAlert(`上次提交的销售单 ${ordersSn} 已保存成功，无需重新开单。`)
  }

  const opening = useLoad(async () => {
    const [opened] = await Promise.all([openOrder(params), settleInterruptedSave()])
    return opened
  })

  async function dealBackUpGoodsData(backup: Backup, { lists }: Opening) {
    const restored = await withSpinner(openBackup(backup, lists))
    if (restored) {
      opening.data.value = restored
      generation.value++
    } else {
      place.clear()
      await showAlert(`销售单 ${backup.saved?.ordersSn} 之后已有变动，未保存的修改无法恢复。`)
    }
  }

  async function getBackUpGoodsData(opened: Opening): Promise<void> {
    const backup = place.read()
    // With another editor open below, the backup is the order that still stands there.
    const isOnlyEditor = liveStates().filter((state) => state === screen.name).length === 1
    if (!backup?.goodsGroup.length || !isOnlyEditor || !screen.isAlive()) return
    if (params.ordersSn && params.ordersSn !== backup.saved?.ordersSn) return
    const choice = await showChoice('检测到有未保存商品数据，是否恢复?', ['忽略', '恢复'])
    // An order that opened with lines takes the backup's place by itself.
    if (choice === IGNORE && !opened.isUnsaved) place.clear()
    if (choice !== RESTORE) return
    try {
      await dealBackUpGoodsData(backup, opened)
    } catch (error) {
      reportFailure(error)
      await getBackUpGoodsData(opened)
    }
  }

  watch(opening.data, (opened) => opened && getBackUpGoodsData(opened), { once: true })

  return { opening, generation, keeping: { place, lock } }
}

/** What keeps an order from being lost, and from being booked twice. */
export type Keeping = ReturnType<typeof useOpening>['keeping']
