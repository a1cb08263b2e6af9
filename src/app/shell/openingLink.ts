import { sessionStore } from '@/foundation/core/keyValueStore'

export const OPENING_LINK_KEY = 'OPENINAPPURL'

let listener: (() => unknown) | undefined

/** The link may arrive before the app has loaded, and waits in the session store. */
export function keepOpeningLink(url: string): void {
  setTimeout(() => {
    sessionStore.set(OPENING_LINK_KEY, url)
    listener?.()
  })
}

export function onOpeningLink(hear: () => unknown): void {
  listener = hear
}
