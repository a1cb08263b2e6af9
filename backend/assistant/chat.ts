/*
 * Answers assistant questions with prepared replies, streamed in small pieces as server-sent
 * events, and lists a user's past questions. A question is checked, then stored in aiCalls with
 * its full reply, and only then streamed, so the history does not depend on a reader who stays
 * until the end. Both sides share one timing: readyTime estimates when the pieces will have been
 * sent, and until then the history shows the call as running.
 */
import { randomUUID } from 'node:crypto'
import {
  type AiQuestion,
  type HistoryRow,
  type ReplyEvent,
  ReplyStatus,
} from '@/features/assistant/assistantTypes'
import { sleep } from '@/foundation/core/time/clock'
import { type Area, type Call, endpoint, requireRight } from '../frame/area'
import { ok, paging, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'
import { FAILING_QUESTION, REFUSAL, REFUSED_QUESTION, replyTo } from './replies'

const PIECE_MS = 40

/** Each piece ends behind a backslash where there is one: the app must stand a cut escape. */
const cut = (text: string) => text.match(/[^\\]{1,9}\\?|[^]/g) ?? []

/**
 * Sends one event per PIECE_MS and closes once none is left. The events are copied first, since
 * shift empties the list.
 */
function streamOf(events: ReplyEvent[]): Response {
  const left = [...events]
  const stream = new ReadableStream<Uint8Array>({
    async pull(controller) {
      await sleep(PIECE_MS)
      const event = left.shift()
      if (event) controller.enqueue(Buffer.from(`data: ${JSON.stringify(event)}\n\n`))
      else controller.close()
    },
  })
  const headers = { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' }
  return new Response(stream, { headers })
}

const QUESTION_SHAPE: Shape<AiQuestion> = {
  appId: 'text',
  query: 'text',
  beautifyQuery: 'text',
  taskId: 'text',
  clientId: 'number',
  clientName: 'text',
  businessId: 'number',
  goodsSn: 'text',
  name: 'text',
  urlList: ['text'],
}

function answer(call: Call): Response {
  const { db, user } = call
  const question = call.input.jsonWith<AiQuestion>(QUESTION_SHAPE, 'appId', 'query')
  const { appId, query, taskId = randomUUID(), clientId, businessId } = question
  const rawReply = replyTo(question) ?? refuse('应用不存在')
  // Customer texts need the right to view clients, which is checked before a row is written.
  if (appId === 'IMCustomer') requireRight(user, 'clientView')
  if (query === REFUSED_QUESTION) return streamOf([{ statusCode: 0, object: REFUSAL }])

  // A piece holds at most nine characters besides a trailing backslash. The characters ab\ncd,
  // with the escape spelled out, are cut into ab\ and ncd.
  const pieces = cut(rawReply)
  const willFail = query === FAILING_QUESTION
  // With 25 pieces of 40 ms, the reply counts as ready 1000 ms from now.
  db.insert('aiCalls', {
    userId: user.id,
    appId,
    rawReply,
    willFail,
    beautifyQuery: question.beautifyQuery,
    clientId,
    clientName: question.clientName,
    businessId,
    goodsSn: question.goodsSn,
    name: question.name,
    url: question.urlList?.[0],
    readyTime: Date.now() + pieces.length * PIECE_MS,
  })

  const events = pieces.map((reply): ReplyEvent => {
    return { statusCode: 1, object: { reply, status: ReplyStatus.running, taskId } }
  })
  const last = willFail
    ? { status: ReplyStatus.failed, taskId }
    : { reply: '', status: ReplyStatus.done, taskId, aiCallDtVO: { rawReply } }
  // A failing reply breaks off halfway: of 5 pieces, slice(0, 2.5) keeps 2, and the failed status
  // follows in place of the done event.
  const heard = willFail ? events.slice(0, events.length / 2) : events
  return streamOf([...heard, { statusCode: 1, object: last }])
}

function listHistory({ db, input, user }: Call) {
  const { size } = paging(1, input.number('pageSize'))
  type Row = HistoryRow & { url: string | null; willFail: number; readyTime: number }
  const rows = db.all<Row>(
    'SELECT * FROM aiCalls WHERE userId = ? AND appId = ? ORDER BY id DESC LIMIT ?',
    ...[user.id, input.text('appId'), size],
  )
  return ok({
    aiCallDtListContainer: {
      rows: rows.map(({ url, willFail, readyTime, rawReply, ...row }) => {
        // The row is not updated when the stream ends, so the status is worked out from the clock,
        // and the text stays empty until that moment.
        const isReady = readyTime <= Date.now()
        const ended = willFail ? ReplyStatus.failed : ReplyStatus.done
        const status = isReady ? ended : ReplyStatus.running
        return { ...row, status, rawReply: isReady ? rawReply : '', urlList: url ? [url] : [] }
      }),
    },
  })
}

export const chatArea: Area = {
  schema: `
    -- A question of one member of staff, with the reply that is ready at readyTime.
    CREATE TABLE aiCalls (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
      appId TEXT NOT NULL,
      beautifyQuery TEXT NOT NULL DEFAULT '',
      rawReply TEXT NOT NULL,
      willFail INTEGER NOT NULL,
      readyTime INTEGER NOT NULL,
      clientId INTEGER,
      clientName TEXT,
      businessId INTEGER,
      goodsSn TEXT,
      name TEXT,
      url TEXT
    );`,
  resets: [{ businessRecord: ['aiCalls'] }],
  endpoints: [
    endpoint('/ths/zel/ai/aiChat.ac', answer),
    endpoint('/ths/zel/ai/getAiChatWindowInfo.ac', listHistory),
  ],
}
