import { watch } from 'vue'
import { AppContext, onSessionEnd } from '@/foundation/core/appContext'
import { isDropped, RequestError, type SaveOutcome, settleTicket } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { keyFor } from '@/foundation/core/remembered'
import { lastingStore } from '@/foundation/core/lastingStore'
import { dateFormat } from '@/foundation/core/time/dates'
import { parseJson } from '@/foundation/core/text/texts'
import { markStale } from './events'
import { currentVisit } from './visits'
import { showAlert } from './windows/dialogs'

/** An attempt to save whose outcome has not reached the user. */
interface OpenSave {
  key: string
  /** The state of the screen from which it left, and the title that the user saw there. */
  state: string
  title: string
  startedAt: number
  /** What it is of a longer task. */
  part?: string
  /** The screen finds out by itself what became of this one: see `useSave`. */
  deviceKey?: string
}

const isOpenSave = (kept: unknown): kept is OpenSave =>
  isRecord(kept) &&
  [kept.key, kept.state, kept.title].every((text) => typeof text === 'string') &&
  typeof kept.startedAt === 'number'

/** Those of the signed-in user. The device keeps each from before its request leaves. */
const openSaves = new Map<string, OpenSave>()

/** The keys of tickets that are alive. What became of these the user learns on their screens. */
const followed = new Set<string>()

onSessionEnd(() => {
  openSaves.clear()
  followed.clear()
})

const prefix = () => `${keyFor('userInCompany', 'openSave_')}_`

/** What the user sees at the top of her screen, and of the windows over it. */
function shownTitle(): string {
  const titles = document.querySelectorAll('.screen--shown .title-bar__title')
  return [...titles].flatMap(({ textContent }) => textContent?.trim() || []).join(' · ')
}

/** Ends once the device keeps the attempt, and tells whether it could. */
export function noteSave(
  key: string,
  more: Pick<OpenSave, 'part' | 'deviceKey'>,
): Promise<boolean> {
  const state = currentVisit()?.name ?? ''
  const save: OpenSave = { key, state, title: shownTitle(), startedAt: Date.now(), ...more }
  followed.add(key)
  openSaves.set(key, save)
  return lastingStore.set(prefix() + key, JSON.stringify(save))
}

/** The user knows what became of it. */
export function crossOutSave(key: string): void {
  openSaves.delete(key)
  followed.delete(key)
  void lastingStore.remove(prefix() + key)
}

/** The ticket is gone, and with it whoever would have told the user. */
export const leaveSave = (key: string) => void followed.delete(key)

/** The attempt that its screen is to take up. */
export const findSaveOf = (deviceKey: string) =>
  [...openSaves.values()].find((save) => save.deviceKey === deviceKey)?.key

const leftSaves = (state?: string) =>
  [...openSaves.values()].filter(
    (save) => !save.deviceKey && !followed.has(save.key) && (!state || save.state === state),
  )

export const hasLeftSaves = (state?: string) => leftSaves(state).length > 0

function wordsFor(outcome: SaveOutcome | undefined): string {
  if (!outcome) return '无法确认是否成功，请先查看记录，再决定是否重做'
  return outcome.booked ? '已经成功，请不要重复操作' : '没有成功，如仍需要请重新操作'
}

const describe = ({ startedAt, title, part }: OpenSave) =>
  `${dateFormat(startedAt, 'MM-dd hh:mm')}「${title || '提交'}」${part ? `（${part}）` : ''}`

async function tellOf(left: OpenSave[], mayTell = () => true): Promise<void> {
  const outOfReach: OpenSave[] = []
  const told = new Map<OpenSave, string>()
  for (const save of left) {
    try {
      told.set(save, wordsFor(await settleTicket({ pendingKey: save.key })))
    } catch (error) {
      if (isDropped(error) || !(error instanceof RequestError)) throw error
      outOfReach.push(save)
    }
  }
  if (!mayTell()) return
  if (told.size > 0) {
    // Their screens may have been loaded before these were booked.
    for (const subject of ['documents', 'stock', 'balances'] as const) markStale(subject)
    const lines = [...told].map(([save, words]) => `${describe(save)}${words}`)
    await showAlert(lines.join('\n'), { title: '上次操作的结果' })
    for (const { key } of told.keys()) crossOutSave(key)
  }
  if (outOfReach[0]) {
    const message = `网络中断，还不能确认 ${describe(outOfReach[0])}是否已成功。恢复网络后请再试，会先核对`
    throw new RequestError('unknownOutcome', { message })
  }
}

/** The next look tries again. */
function ignoreOutOfReach(error: unknown): void {
  if (!(error instanceof RequestError)) throw error
}

let lastTelling = Promise.resolve()

/**
 * Finds out what became of the attempts that outlived their page or their screen, and tells the user
 * once. Fails while one cannot be asked about: it stays noted, and the next look tries again.
 */
export function tellOfLeftSaves(state?: string, mayTell?: () => boolean): Promise<void> {
  const telling = lastTelling.then(() => tellOf(leftSaves(state), mayTell))
  lastTelling = telling.catch(() => undefined)
  return telling
}

/** Tells in passing, when the user comes to the screen again. */
export function tellOnVisit(state?: string): void {
  if (hasLeftSaves(state)) tellOfLeftSaves(state).catch(ignoreOutOfReach)
}

async function loadOpenSaves(): Promise<void> {
  const kept = await lastingStore.find(prefix())
  for (const save of [...kept.values()].map(parseJson)) {
    if (isOpenSave(save) && !openSaves.has(save.key)) openSaves.set(save.key, save)
  }
}

/** An order that she has begun meanwhile is not interrupted. Before it leaves, `useSave` asks too. */
const isAtLeisure = () => !AppContext.isLocked && !currentVisit()?.guards.size

let isLooking = false

/** Tells of all that is left, wherever it came from, as soon as the user is free to read it. */
async function tellAtLeisure(): Promise<void> {
  if (isLooking || !isAtLeisure() || !hasLeftSaves()) return
  isLooking = true
  await tellOfLeftSaves(undefined, isAtLeisure)
    .catch(ignoreOutOfReach)
    .finally(() => (isLooking = false))
}

let stopLooking: (() => void) | undefined
onSessionEnd(() => {
  stopLooking?.()
  isLooking = false
})

/** After each sign-in: brings back what earlier runs of the app have left open, and tells of it. */
export async function settleEarlierRuns(): Promise<void> {
  await loadOpenSaves()
  // A database that was too slow for the start may still know of some.
  void lastingStore.endOfSilence()?.then(loadOpenSaves).then(tellAtLeisure)
  stopLooking?.()
  stopLooking = watch(() => [AppContext.isLocked, currentVisit()], tellAtLeisure, {
    immediate: true,
    // By then a screen that was left has let go of its attempt, and a new one has its guards.
    flush: 'post',
  })
}
