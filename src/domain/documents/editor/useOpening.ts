import { nextTick, provide, ref, shallowRef, watch } from 'vue'
import { ifFound, isRefused } from '@/foundation/core/http'
import {
  markStale,
  reportFailure,
  showAlert,
  showChoice,
  toastShow,
  useLoad,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { useEarlyCodes } from '@/foundation/services'
import { ORDER_STATE } from '../types'
import { type Backup, type BackupPlace, leftBackupPlaces, newBackupPlace } from './backup'
import { findBooked, tellOfLastAttempt } from './findBooked'
import { asNewDocument, isDeleted, openAsNewKey } from './lostDraft'
import { isOffered, type Start } from './start'
import type { EditorKind, Opening } from './types'

const [IGNORE, RESTORE] = [1, 2]

interface Ways<Opened, Own extends object> {
  start: Start
  open(): Promise<Opened>
  /** Gives nothing for changes to a document that has moved on since. */
  restore(backup: Backup<Own>, opened: Opened): Promise<Opened | undefined>
}

/** A draft that has been deleted since is reported when it is restored. */
async function isPaidSince(kind: EditorKind, { isCharged, saved }: Partial<Backup> = {}) {
  if (!isCharged || !saved) return false
  return (await ifFound(kind.getStanding(saved.ordersSn)))?.state === ORDER_STATE.sold
}

/** The backup goes only once the user has read what became of it. */
async function settleLeftPlace(kind: EditorKind, place: BackupPlace) {
  const booked = await findBooked(kind, place.keys)
  const { name } = kind.document.texts
  const backup = place.read()
  if (await isPaidSince(kind, backup)) {
    await showAlert(`上次收款的${name} ${backup?.saved?.ordersSn} 已收款成功，请勿重复收款。`)
    return place.forget()
  }
  await tellOfLastAttempt(kind, place.keys, booked)
  if (!backup?.goodsGroup.length || (booked && !booked.isDraft)) return place.forget()
  // She may have gone on after the draft's answer was lost: what is kept is now changes to it.
  if (booked) place.renewKey()
  place.write({ ...backup, saved: booked?.saved ?? backup.saved })
}

/** Several documents may be waiting, so the question says which one it means. */
function askToRestore({ partyName, goodsGroup, isCharged }: Backup): Promise<number> {
  const title = [partyName, `${goodsGroup.length}行商品`].filter(Boolean).join('，')
  const question = isCharged
    ? '上次收款没有完成，客户可能已经付款。请恢复这张单据继续收款，不要重新开单。'
    : '检测到有未保存商品数据，是否恢复?'
  return showChoice(question, ['忽略', '恢复'], { title })
}

/** Loads all that an editor starts with, and offers what the device has kept of unsaved work. */
export function useOpening<Opened extends Opening, Own extends object>(
  kind: EditorKind,
  { start, open, restore }: Ways<Opened, Own>,
) {
  const screen = useScreen()
  /** A restored document goes on in its own place, under the key that it has there. */
  const place = shallowRef(newBackupPlace(kind.backupName))
  const leftPlaces = () => leftBackupPlaces(kind.backupName)

  /** What cannot be opened any more stands in the list as it was before a colleague dealt with it. */
  function noteRefusal(error: unknown): never {
    if (start.is === 'saved' && isRefused(error)) markStale('documents')
    throw error
  }

  const opening = useLoad(async () => {
    const settleAll = async () => {
      await Promise.all((await leftPlaces()).map((left) => settleLeftPlace(kind, left)))
    }
    const [opened] = await Promise.all([open().catch(noteRefusal), settleAll()])
    return opened
  })

  /** The next document takes the editor over, in a place of its own. */
  async function takeOver(next: Opened, itsPlace: BackupPlace) {
    const replaced = place.value
    opening.data.value = next
    place.value = itsPlace
    await nextTick()
    replaced.forget()
  }

  const openBackup = (backup: Backup, opened: Opened) =>
    withSpinner(restore(backup as Backup<Own>, opened))

  provide(openAsNewKey, async (backup) => {
    const opened = opening.data.value
    const next = opened && (await openBackup(asNewDocument(backup), opened))
    if (!next) return
    // A settlement window would go on selling the document that is replaced.
    screen.closeWindows()
    await takeOver(next, newBackupPlace(kind.backupName))
  })

  /** Changes to a draft that was deleted since are all that is left of it. */
  async function restoreWork(backup: Backup, opened: Opened) {
    const restored = await openBackup(backup, opened)
    const { ordersSn } = backup.saved ?? {}
    if (restored || !ordersSn || backup.isCharged) return restored
    if (!(await isDeleted(() => kind.getStanding(ordersSn)))) return undefined
    toastShow(`${kind.texts.draft}已被删除，已恢复为新单据`)
    return openBackup(asNewDocument(backup), opened)
  }

  async function dealBackUpGoodsData(left: BackupPlace, backup: Backup, opened: Opened) {
    const restored = await restoreWork(backup, opened)
    if (!restored) {
      left.forget()
      const { name } = kind.document.texts
      return showAlert(`${name} ${backup.saved?.ordersSn} 之后已有变动，未保存的修改无法恢复。`)
    }
    await takeOver(restored, left)
  }

  async function offer(left: BackupPlace, opened: Opened): Promise<void> {
    const backup = left.read()
    if (!backup || !screen.isAlive() || !isOffered(backup, start)) return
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

  async function getBackUpGoodsData(opened: Opened): Promise<void> {
    for (const left of await leftPlaces()) {
      await offer(left, opened)
      if (place.value === left) return
    }
  }

  // A code that came before a restored document would go with the one that it replaces.
  const isReady = ref(false)
  useEarlyCodes(() => isReady.value)

  async function begin(opened: Opened | undefined) {
    if (!opened) return
    await getBackUpGoodsData(opened).finally(() => (isReady.value = true))
    await nextTick()
    if (opening.data.value === opened && screen.isAlive()) await opened.begin?.()
  }
  watch(opening.data, begin, { once: true })

  return { opening, place }
}
