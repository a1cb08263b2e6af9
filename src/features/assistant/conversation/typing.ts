import { sleep } from '@/foundation/core/time/clock'

/** Nothing faster than this can be seen. */
const FRAME_MS = 16

/**
 * Hands over a text as if it were typed, until `add` answers false. The clock decides how much is
 * due, so that a slow phone shows more characters at a time, and not the same later.
 */
export async function typeOut(
  text: string,
  msPerCharacter: number,
  add: (characters: string) => boolean,
): Promise<void> {
  // An emoji must not be cut in two.
  const characters = Array.from(text)
  const startedAt = performance.now()
  for (let typed = 0; typed < characters.length;) {
    const due = 1 + Math.floor((performance.now() - startedAt) / msPerCharacter)
    if (due > typed) {
      if (!add(characters.slice(typed, due).join(''))) return
      typed = due
    }
    await sleep(Math.max(FRAME_MS, msPerCharacter))
  }
}

/**
 * The pieces of one reply in the order of their arrival. `type` gets the whole text so far, and
 * the next piece waits until it has ended.
 */
export function createTypingQueue(type: (text: string) => Promise<unknown>) {
  const pending: string[] = []
  let text = ''
  let work: Promise<void> | undefined

  async function typePending() {
    for (let piece = pending.shift(); piece !== undefined; piece = pending.shift()) {
      text += piece
      await type(text)
    }
    work = undefined
  }

  return {
    receiveTask(piece: string) {
      pending.push(piece)
      work ??= typePending()
    },
    typed: async () => work,
  }
}
