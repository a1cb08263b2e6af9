import { shallowReactive, shallowRef, type Component, type InjectionKey, type Ref } from 'vue'

export type LeaveGuard = () => boolean | Promise<boolean>

export interface OpenWindow {
  id: number
  component: Component
  props: object
  /** What had the focus before it. */
  opener: Element | null
  guards: Set<LeaveGuard>
  /** It appears by itself, whatever the user is doing, so scanned codes pass it by. */
  isNotice?: boolean
  /** Closes the window and gives its opener the answer. */
  answer(result?: unknown): void
}

/** One live screen. The same state can be visited twice. */
export interface Visit {
  id: number
  name: string
  params: object
  /** For a page of another app, whose address is that app's. */
  address?: string
  component: Component
  guards: Set<LeaveGuard>
  windows: OpenWindow[]
  /** What had the focus in it when another screen took its place. */
  focused?: Element | null
}

/** The live screens, oldest first. Only the last is shown. */
export const visits = shallowReactive<Visit[]>([])

/** The last visit of a screen that `isKept` to have left the history. */
export const keptVisit = shallowRef<Visit>()

export const currentVisit = (): Visit | undefined => visits[visits.length - 1]

export const visitKey: InjectionKey<Visit> = Symbol('visit')

/** A page of another app has parameters of its own, besides those of its layout screen. */
export const paramsKey: InjectionKey<object> = Symbol('params')

/** Whether a part of a screen is shown, such as a tab that is hidden while another one is. */
export const partShownKey: InjectionKey<Readonly<Ref<boolean>>> = Symbol('partShown')

/** What has been typed in an editor or a window would go with it. */
export const mayHoldWork = () =>
  visits.some(({ guards, windows }) => guards.size + windows.length > 0)

export async function allowedBy(guards: Iterable<LeaveGuard>): Promise<boolean> {
  for (const guard of [...guards]) {
    if (!(await guard())) return false
  }
  return true
}
