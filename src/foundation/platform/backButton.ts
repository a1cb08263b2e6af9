import { currentVisit, type Visit } from './visits'

export const Priority = {
  app: 0,
  screen: 100,
  search: 150,
  saving: 175,
  /** Also for what takes the button inside a window: it is newer than its window. */
  window: 200,
  guide: 700,
  scanner: 1001,
  dialog: 2000,
} as const

interface BackHandler {
  priority: number
  handle: () => unknown
  /** The handler rests while this screen is hidden. */
  owner?: Visit
}

const handlers = new Set<BackHandler>()

/** Takes the back button until the returned function is called. */
export function onBackButton(priority: number, handle: () => unknown, owner?: Visit): () => void {
  const handler = { priority, handle, owner }
  handlers.add(handler)
  return () => void handlers.delete(handler)
}

/** The phone's and the browser's back button: the highest priority acts, the newest among equals. */
export async function pressBack(): Promise<void> {
  let acting: BackHandler | undefined
  for (const handler of handlers) {
    if (handler.owner && handler.owner !== currentVisit()) continue
    if (!acting || handler.priority >= acting.priority) acting = handler
  }
  await acting?.handle()
}
