import { computed, ref, shallowReactive, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { RequestError } from '@/foundation/core/http'
import { checkRight } from './accessControl'
import { withSpinner } from './busy'
import { keyboardHide } from './keyboard/keyboard'
import { loadOnDemand } from './loadOnDemand'
import {
  findScreen,
  type ParamsArgument,
  rightOf,
  type ScreenDefinition,
  type ScreenName,
} from './screens'
import { allowedBy, currentVisit, keptVisit, visits, type Visit } from './visits'

export interface Target {
  name: string
  params: object
}

/** May send a visit elsewhere by answering another target, or stop it by answering false. */
export type Interceptor = (target: Target) => Promise<Target | false | undefined> | undefined

const interceptors: Interceptor[] = []

export function interceptNavigation(interceptor: Interceptor): void {
  interceptors.push(interceptor)
}

async function intercept(asked: Target): Promise<Target | false> {
  for (const interceptor of interceptors) {
    const answer = await interceptor(asked)
    if (answer !== undefined) return answer
  }
  return asked
}

const isPastSignIn = (screen: ScreenDefinition) =>
  screen.isOpen || (AppContext.isSignedIn && !AppContext.isLocked)

/** The one place where a visit is refused, for taps, links and notices alike. */
function admit({ name, params }: Target): ScreenDefinition | undefined {
  const screen = findScreen(name)
  if (!screen || !isPastSignIn(screen)) return undefined
  return checkRight(rightOf(name, params)) ? screen : undefined
}

/** Raised by every move, so that one which is still loading its screen sees that it was overtaken. */
let moveNumber = 0
let lastVisitId = 0

/** How often the user is just being asked whether she leaves. */
const leaveQuestions = ref(0)

async function mayDropFrom(position: number, end?: number): Promise<boolean> {
  const leaving = visits.slice(position, end).reverse()
  leaveQuestions.value++
  try {
    return await allowedBy(leaving.flatMap((visit) => [...visit.guards]))
  } finally {
    leaveQuestions.value--
  }
}

function dropFrom(position: number, ...added: Visit[]): void {
  const left = currentVisit()
  if (left) left.focused = document.activeElement
  keyboardHide()
  for (const visit of visits.splice(position, visits.length, ...added)) {
    for (const window of [...visit.windows]) window.answer()
    if (findScreen(visit.name)?.isKept) keptVisit.value = visit
  }
  // A new history may be another user's.
  if (position === 0) keptVisit.value = undefined
}

function takeKeptVisit({ name, params }: Target): Visit | undefined {
  const visit = keptVisit.value
  if (visit?.name !== name || JSON.stringify(visit.params) !== JSON.stringify(params)) return
  keptVisit.value = undefined
  return visit
}

async function open(asked: Target, kept: number, askGuards: boolean): Promise<boolean> {
  if (!admit(asked)) return false
  const move = ++moveNumber
  const target = await intercept(asked)
  const screen = target && admit(target)
  if (!target || !screen) return false

  const component = await loadOnDemand(screen.load)
  if (move !== moveNumber || (askGuards && !(await mayDropFrom(kept)))) return false
  if (move !== moveNumber || !isPastSignIn(screen)) return false

  const id = ++lastVisitId
  const fresh: Visit = { id, ...target, component, guards: new Set(), windows: shallowReactive([]) }
  dropFrom(kept, takeKeptVisit(target) ?? fresh)
  return true
}

const openings = ref(0)

/** A screen is on its way, and may still be refused. */
export const isOpeningScreen = computed(() => openings.value > 0)

async function enter(asked: Target, kept: number, { askGuards = true } = {}): Promise<boolean> {
  openings.value++
  try {
    return await open(asked, kept, askGuards)
  } finally {
    openings.value--
  }
}

async function returnTo(position: number, asksShown = true): Promise<boolean> {
  const visit = visits[position]
  const screen = visit && findScreen(visit.name)
  if (!screen || !isPastSignIn(screen)) return false
  moveNumber++
  const left = currentVisit()
  if (!(await mayDropFrom(position + 1, asksShown ? undefined : -1))) return false
  // The gesture lock may have come while she was asked. What she has given up must not stay open.
  return onceShown(left, async () => {
    dropFrom(position + 1)
    return true
  })
}

// Each move tells whether it took place. When the promise settles, the screen is the current one.

/** Opens a fresh screen over the current one, which stays alive. */
export function go<Name extends ScreenName>(name: Name, ...[params]: ParamsArgument<Name>) {
  return goByName(name, params)
}

/** `go` for a state that is named by data, such as a menu entry or a link. */
export function goByName(name: string, params: object = {}) {
  return enter({ name, params }, visits.length)
}

/** Drops every screen without asking and starts a new history, as signing in and out do. */
export function restart<Name extends ScreenName>(name: Name, ...[params]: ParamsArgument<Name>) {
  return enter({ name, params: params ?? {} }, 0, { askGuards: false })
}

export const currentState = () => currentVisit()?.name

/** The states of the live screens, oldest first. */
export const liveStates = () => visits.map((visit) => visit.name)

/** For what is not so yet. */
const becoming = (isSo: () => boolean) => new Promise((goOn) => watch(isSo, goOn, { once: true }))

/**
 * Work of a screen may end when the user is elsewhere. Has she left the screen, nothing moves. While
 * another covers it, such as the gesture lock, the move waits until she is back: she would find the
 * screen as if unsaved, and save it again.
 */
async function onceShown(visit: Visit | undefined, move: () => Promise<boolean>): Promise<boolean> {
  const isShown = () => currentVisit() === visit && !AppContext.isLocked
  const isSettled = () => isShown() || !visit || !visits.includes(visit)
  if (!isSettled()) await becoming(isSettled)
  return isShown() && move()
}

/** How a screen makes room for another. It moves nothing but itself, however long it has waited. */
export function movesOf(visit: Visit | undefined) {
  const replaceByName = (name: string, params: object = {}) =>
    onceShown(visit, () => enter({ name, params }, Math.max(0, visits.length - 1)))
  return {
    back: () => onceShown(visit, () => returnTo(visits.length - 2)),
    /** Returns to the latest live visit of a state, if there is one. */
    backTo: (name: ScreenName) => onceShown(visit, () => returnTo(liveStates().lastIndexOf(name))),
    /** With `asksItself` off, its own unsaved work is safe elsewhere. Those beneath are asked. */
    home: ({ asksItself = true } = {}) => onceShown(visit, () => returnTo(0, asksItself)),
    /** Opens a fresh screen in its place. */
    replace: <Name extends ScreenName>(name: Name, ...[params]: ParamsArgument<Name>) =>
      replaceByName(name, params),
    replaceByName,
  }
}

export type Moves = ReturnType<typeof movesOf>

/**
 * The moves of the screen that is shown now, for what belongs to no screen. Work that waits takes them
 * before it does.
 */
export const fromHere = () => movesOf(currentVisit())

/**
 * `withSpinner` for what a window or a share is made of. Like a move, it goes on only on the screen that
 * has asked: where that was left, nothing opens over the one beneath. Nor does anything come over the
 * question whether she leaves, where a tap that was meant for that would answer it.
 */
export async function whileHere<Result>(
  work: Promise<Result>,
  ...waiting: [patience?: number, text?: string]
): Promise<Result> {
  const visit = currentVisit()
  // The answer to such a question may itself be what is being prepared.
  const questions = leaveQuestions.value
  const result = await withSpinner(work, ...waiting)
  const isAnswered = () => leaveQuestions.value <= questions
  if (!isAnswered()) await becoming(isAnswered)
  if (await onceShown(visit, async () => true)) return result
  throw new RequestError('dropped')
}
