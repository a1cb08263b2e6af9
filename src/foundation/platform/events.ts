/** What several screens may want to hear of, with its payload. Each area adds its own by merging. */
export interface AppEvents {}

/**
 * The subjects that a change can make stale, with what their readers are told. These three move
 * with every kind of document; a room adds those of its own records by merging.
 */
export interface StaleMarks {
  /** A document was booked, changed, printed or revoked. */
  documents: undefined
  /** Goods have come, gone or been set aside. */
  stock: undefined
  /** What a client or a supplier owes, or what an account holds. */
  balances: undefined
}

type Payload<Value> = undefined extends Value ? [payload?: Value] : [payload: Value]

function createChannel<Messages>() {
  const listeners = new Set<{ name: keyof Messages; hear: (payload: never) => unknown }>()

  function listen<Name extends keyof Messages>(
    name: Name,
    hear: (payload: Messages[Name]) => unknown,
  ) {
    const listener = { name, hear }
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }

  function send<Name extends keyof Messages>(name: Name, ...[payload]: Payload<Messages[Name]>) {
    for (const listener of [...listeners]) {
      if (listener.name === name) listener.hear(payload as never)
    }
  }

  return { listen, send }
}

/** Screens listen through `useScreen`, which releases the listener with the screen. */
export const { send: broadcast, listen: onAppEvent } = createChannel<AppEvents>()

/** Every live reader of a mark notices it for itself, at once or on its next entry. */
export const { send: markStale, listen: onStaleMark } = createChannel<StaleMarks>()
