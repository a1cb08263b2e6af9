import { computed, ref, shallowReactive, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { checkRight } from './accessControl'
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

async function mayDropFrom(position: number): Promise<boolean> {
  const leaving = visits.slice(position).reverse()
  return allowedBy(leaving.flatMap((visit) => [...visit.guards]))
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

async function returnTo(position: number): Promise<boolean> {
  const visit = visits[position]
  const screen = visit && findScreen(visit.name)
  if (!screen || !isPastSignIn(screen)) return false
  const move = ++moveNumber
  if (!(await mayDropFrom(position + 1)) || move !== moveNumber) return false
  dropFrom(position + 1)
  return true
}

/** The lock has been passed and has left, or the user has signed out at it. */
const isLockOver = () =>
  !AppContext.isSignedIn || (!AppContext.isLocked && !findScreen(currentState() ?? '')?.isOpen)

/**
 * A save may end while the gesture lock covers its screen. That screen still has to leave once the
 * user is back, or she would find it as if unsaved and save it again.
 */
async function afterLock(leave: () => Promise<boolean>): Promise<boolean> {
  if (!AppContext.isLocked) return leave()
  await new Promise((goOn) => watch(isLockOver, goOn, { once: true }))
  return AppContext.isSignedIn && leave()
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

/** Opens a fresh screen in place of the current one. */
export function replace<Name extends ScreenName>(name: Name, ...[params]: ParamsArgument<Name>) {
  return replaceByName(name, params)
}

export function replaceByName(name: string, params: object = {}) {
  return afterLock(() => enter({ name, params }, Math.max(0, visits.length - 1)))
}

/** Drops every screen without asking and starts a new history, as signing in and out do. */
export function restart<Name extends ScreenName>(name: Name, ...[params]: ParamsArgument<Name>) {
  return enter({ name, params: params ?? {} }, 0, { askGuards: false })
}

export const back = () => afterLock(() => returnTo(visits.length - 2))

/** Returns to the latest live visit of a state, if there is one. */
export const backTo = (name: ScreenName) =>
  afterLock(() => returnTo(liveStates().lastIndexOf(name)))

export const home = () => afterLock(() => returnTo(0))

export const currentState = () => currentVisit()?.name

/** The states of the live screens, oldest first. */
export const liveStates = () => visits.map((visit) => visit.name)
