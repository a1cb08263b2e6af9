import {
  type EffectScope,
  getCurrentScope,
  onScopeDispose,
  readonly,
  ref,
  shallowReactive,
  watch,
} from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { forgetListsIfRefused, type SaveKeys, type SaveTicket } from '@/foundation/core/http'
import { onBackButton, Priority } from './backButton'
import { showAlert, showConfirm } from './windows/dialogs'
import { reportFailure } from './failures'
import {
  crossOutSave,
  findSaveOf,
  hasLeftSaves,
  leaveSave,
  noteSave,
  tellOfLeftSaves,
  tellOnVisit,
} from './openSaves'
import { forgetDone, toastShow } from './toast'
import { currentVisit, type Visit } from './visits'

interface KeptKeys {
  /** Reactive. */
  keys: SaveKeys
  /** Ends when the device has the keys as they stand, and tells whether the request may leave. */
  whenKept(): Promise<boolean>
}

interface SaveOptions {
  /**
   * A name for an attempt that its own screen takes up on the next visit or start: the ticket then
   * begins with it. Of all others the user is told without the screen's doing.
   */
  deviceKey?: string
  /**
   * For a task that sends several requests in turn: what the next one is of the whole, so that the
   * user is not told that all is done where only this part is.
   */
  part?(): string | undefined
  /** The caller keeps the keys herself, together with their record. */
  kept?: KeptKeys
}

let isStorageFullKnown = false

/** Asked once: it may be full for days, and the shop has to go on. */
async function maySendUnkept(): Promise<boolean> {
  isStorageFullKnown ||= await showConfirm(
    '本机存储空间不足。如果提交时应用被关闭，请先查看记录，以免重复录入。',
    { buttons: ['取消', '继续提交'] },
  )
  return isStorageFullKnown
}

/** Each attempt is on the device before its request may leave. */
function notedKeys({ deviceKey, part }: SaveOptions): KeptKeys {
  const open = ref(deviceKey && findSaveOf(deviceKey))
  let noting = Promise.resolve(true)
  const keys: SaveKeys = {
    get pendingKey() {
      return open.value
    },
    set pendingKey(key) {
      if (open.value) crossOutSave(open.value)
      if (key) noting = noteSave(key, { deviceKey, part: part?.() })
      open.value = key
    },
  }
  return { keys, whenKept: async () => (await noting) || maySendUnkept() }
}

function createTicket(options: SaveOptions = {}, isWanted = async () => true): SaveTicket {
  const { keys, whenKept } = options.kept ?? notedKeys(options)
  return {
    get ownKey() {
      return keys.ownKey
    },
    set ownKey(key) {
      keys.ownKey = key
    },
    get pendingKey() {
      return keys.pendingKey
    },
    set pendingKey(key) {
      keys.pendingKey = key
    },
    confirmSend: async () => (await isWanted()) && whenKept(),
    confirmResend: () =>
      showConfirm('无法确认上一次是否已成功。请先查看记录，确认没有成功再重新提交。', {
        buttons: ['先去查看', '重新提交'],
      }),
    reportBookedEarlier: () =>
      showAlert('上一次提交已经成功，这次没有重复提交。如果之后又改过内容，请核对。'),
  }
}

/** For a form that may have been changed since the attempt, so that no change is lost unnoticed. */
async function confirmChanged({ pendingKey }: SaveKeys): Promise<boolean> {
  const question =
    '上一次提交已经成功，但不包含之后的改动。如果是新增记录，再次提交会多出一条，请先核对。'
  const goesOn = await showConfirm(question, { buttons: ['先去核对', '再次提交'] })
  // She knows what became of it. The ticket still asks before anything more is sent.
  if (!goesOn && pendingKey) crossOutSave(pendingKey)
  return goesOn
}

/**
 * Keeps the user on her screen while the ticket's request is under way. Had she left, she would not
 * learn whether it was booked.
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
  const ticket = ticketsByName.get(name) ?? createTicket()
  ticketsByName.set(name, ticket)
  return ticket
}

/** What is under way, wherever it was asked for. */
const heldTickets = new Set<SaveTicket>()

/** By form: whether she throws away what she has changed there, as she was last asked. */
const givenUp = new WeakMap<EffectScope, Promise<boolean>>()

/**
 * The user is being asked whether she throws away what she has changed in this form. A save that is still
 * being prepared, such as while the record is read again, waits for her answer, and may not leave any more.
 */
export const mayGiveUp = (form: EffectScope | undefined, answer: Promise<boolean>) =>
  void (form && givenUp.set(form, answer))

/**
 * One lock from the tap to the answer, for this form and for what the ticket follows. The task hands its
 * ticket to the request that books. A ticket follows one thing, so saving and deleting on the same screen
 * each take their own.
 *
 * When the page or the screen goes before the outcome is known, the user is told of it after the next
 * start, on the next visit, or at the latest before anything new leaves from the same screen.
 */
export function useSave(options: SaveOptions = {}) {
  const saving = ref(false)
  const form = getCurrentScope()
  let isGone = false
  const ownTicket = createTicket(options, async () => !(form && (await givenUp.get(form))))
  if (!options.kept) ownTicket.confirmChanged = () => confirmChanged(ownTicket)

  function leaveOpenAttempt() {
    if (isGone && !saving.value && ownTicket.pendingKey) leaveSave(ownTicket.pendingKey)
  }
  onScopeDispose(() => {
    isGone = true
    leaveOpenAttempt()
  }, true)
  tellOnVisit(currentVisit()?.name)

  /** Gives the task's result; nothing when it failed (the user is told) or one is under way. */
  async function run<Result>(
    task: (ticket: SaveTicket) => Promise<Result>,
    ticket: SaveTicket = ownTicket,
  ) {
    if (saving.value) return undefined
    if (heldTickets.has(ticket)) return void toastShow('上一次操作还没有结束，请稍候')
    saving.value = true
    if (form) givenUp.delete(form)
    heldTickets.add(ticket)
    forgetDone()
    const owner = currentVisit()
    savingVisits.push(owner)
    const releaseBackButton = holdBackButton(ticket)
    try {
      // She may have entered the same again. Having read what became of it, she decides anew.
      if (hasLeftSaves(owner?.name)) return void (await tellOfLeftSaves(owner?.name))
      return await task(ticket)
    } catch (error) {
      forgetListsIfRefused(error)
      reportFailure(error)
      return undefined
    } finally {
      releaseBackButton()
      savingVisits.splice(savingVisits.indexOf(owner), 1)
      saving.value = false
      heldTickets.delete(ticket)
      leaveOpenAttempt()
    }
  }

  return { saving: readonly(saving), ticket: ownTicket, run }
}
