import { reactive, readonly, ref, shallowReactive, watch } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import type { SaveKeys, SaveTicket } from '@/foundation/core/http'
import { localStore } from '@/foundation/core/keyValueStore'
import { onBackButton, Priority } from './backButton'
import { showAlert, showConfirm } from './windows/dialogs'
import { reportFailure } from './failures'
import { toastShow } from './toast'
import { currentVisit, type Visit } from './visits'

interface SaveOptions {
  /** The place on the device that keeps an open attempt, for `settleTicket` on the next start. */
  deviceKey?: string
  /** Reactive keys that the caller keeps on the device herself, together with their record. */
  keys?: SaveKeys
}

function createTicket({ deviceKey, keys: givenKeys }: SaveOptions): SaveTicket {
  const keys: SaveKeys =
    givenKeys ?? reactive({ pendingKey: deviceKey && localStore.get(deviceKey) })
  return {
    get ownKey() {
      return keys.ownKey
    },
    get pendingKey() {
      return keys.pendingKey
    },
    set pendingKey(key) {
      keys.pendingKey = key
      if (deviceKey && key) localStore.set(deviceKey, key)
      else if (deviceKey) localStore.remove(deviceKey)
    },
    confirmSend: async () =>
      !deviceKey ||
      localStore.get(deviceKey) === keys.pendingKey ||
      showConfirm('本机存储空间不足。如果提交时应用被关闭，请先查看记录，以免重复录入。', {
        buttons: ['取消', '继续提交'],
      }),
    confirmResend: () =>
      showConfirm('无法确认上一次是否已成功。请先查看记录，确认没有成功再重新提交。', {
        buttons: ['先去查看', '重新提交'],
      }),
    reportBookedEarlier: () =>
      showAlert('上一次提交已经成功，这次没有重复提交。如果之后又改过内容，请核对。'),
  }
}

/**
 * Keeps the user on her screen while the ticket's request is under way. Had she left, she would not
 * learn whether it was booked, and the step back that follows a save would close another screen.
 */
function holdBackButton(ticket: SaveTicket): () => void {
  const owner = currentVisit()
  const askToWait = () => toastShow('正在保存，请稍候', { duration: 'short' })
  return watch(
    () => ticket.pendingKey,
    (key, _before, onCleanup) => key && onCleanup(onBackButton(Priority.saving, askToWait, owner)),
    { immediate: true, flush: 'sync' },
  )
}

const savingVisits = shallowReactive<(Visit | undefined)[]>([])

/** Nothing may lead away from the shown screen now, for the same reason. */
export const isScreenSaving = () => savingVisits.includes(currentVisit())

const ticketsByName = new Map<string, SaveTicket>()
onSessionEnd(() => ticketsByName.clear())

/**
 * The ticket of something that several places act on, or many in turn, such as a trade's refund. Its
 * name tells it from all others, and it outlives the screen that asked for it first.
 */
export function ticketOf(name: string): SaveTicket {
  const ticket = ticketsByName.get(name) ?? createTicket({})
  ticketsByName.set(name, ticket)
  return ticket
}

/**
 * One lock from the tap to the answer. The task hands its ticket to the request that books.
 * A ticket follows one thing, so saving and deleting on the same screen each take their own.
 */
export function useSave(options: SaveOptions = {}) {
  const saving = ref(false)
  const ownTicket = createTicket(options)

  /** Gives the task's result; nothing when it failed (the user is told) or one is under way. */
  async function run<Result>(
    task: (ticket: SaveTicket) => Promise<Result>,
    ticket: SaveTicket = ownTicket,
  ) {
    if (saving.value) return undefined
    saving.value = true
    const owner = currentVisit()
    savingVisits.push(owner)
    const releaseBackButton = holdBackButton(ticket)
    try {
      return await task(ticket)
    } catch (error) {
      reportFailure(error)
      return undefined
    } finally {
      releaseBackButton()
      savingVisits.splice(savingVisits.indexOf(owner), 1)
      saving.value = false
    }
  }

  return { saving: readonly(saving), ticket: ownTicket, run }
}
