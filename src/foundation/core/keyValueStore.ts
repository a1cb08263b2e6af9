/** A store of the web view that never throws: it may be switched off, full or damaged. */
function keyValueStore(storage: () => Storage) {
  function get(key: string): string | undefined {
    try {
      return storage().getItem(key) ?? undefined
    } catch {
      return undefined
    }
  }

  /** Tells whether the value was kept. */
  function set(key: string, text: string): boolean {
    try {
      storage().setItem(key, text)
      return true
    } catch {
      return false
    }
  }

  function remove(key: string): void {
    try {
      storage().removeItem(key)
    } catch {
      // A store that cannot be reached holds nothing.
    }
  }

  function keys(): string[] {
    try {
      return Object.keys(storage())
    } catch {
      return []
    }
  }

  return { get, set, remove, keys }
}

/** Kept across runs of the app. */
export const localStore = keyValueStore(() => localStorage)

/** Kept until the app's process, or the browser's tab, ends. */
export const sessionStore = keyValueStore(() => sessionStorage)

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
