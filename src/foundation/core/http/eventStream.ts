import { createParser } from 'eventsource-parser'
import { headersFor, watchSession } from './httpClient'
import { RequestError } from './requestError'

/** A connection that is silent for so long has died without a word. */
const LONGEST_SILENCE_MS = 60_000

/** Gives the text of each event. Leaving the loop closes the connection. */
export async function* openEventStream(address: string, body: object): AsyncGenerator<string> {
  const checkSession = watchSession()
  const connection = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  /** What the connection gives next. The time does not run while an event is being worked on. */
  async function heard<Answer>(answer: Promise<Answer>): Promise<Answer> {
    timer = setTimeout(() => connection.abort(), LONGEST_SILENCE_MS)
    try {
      return await answer
    } catch {
      throw new RequestError('noReply')
    } finally {
      clearTimeout(timer)
      checkSession()
    }
  }

  const texts: string[] = []
  const parser = createParser({ onEvent: ({ data }) => texts.push(data) })
  const decoder = new TextDecoder()
  const headers = { 'Content-Type': 'application/json; charset=UTF-8', Accept: 'text/event-stream' }
  try {
    const {
      ok,
      status,
      body: stream,
    } = await heard(
      fetch(address, {
        method: 'POST',
        headers: headersFor({ method: 'POST', address, headers }),
        body: JSON.stringify(body),
        credentials: 'omit',
        signal: connection.signal,
      }),
    )
    if (!ok || !stream) throw new RequestError('failed', { status })
    const reader = stream.getReader()
    for (;;) {
      const { done, value } = await heard(reader.read())
      if (done) return
      parser.feed(decoder.decode(value, { stream: true }))
      yield* texts.splice(0)
    }
  } finally {
    connection.abort()
  }
}
