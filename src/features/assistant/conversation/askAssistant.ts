import { reactive } from 'vue'
import { isRequestFailure } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { sleep } from '@/foundation/core/time/clock'
import { openReplyStream } from '../assistantApi'
import {
  type AiChatMessage,
  type AiQuestion,
  type ReplyCard,
  type ReplyEvent,
  ReplyStatus,
} from '../assistantTypes'
import { BUSY_REPLY, getCardContent } from '../rules/replyText'
import { createTypingQueue, typeOut } from './typing'

const MS_PER_CHARACTER = { plan: 10, title: 10, card: 20 }
const AFTER_LAST_PIECE_MS = 200
const AFTER_EMPTY_REPLY_MS = 1000

interface Exchange {
  question: AiChatMessage
  reply: AiChatMessage
  /** The reply is one text with marks, not a list of cards. */
  isPlan: boolean
  /** Hears of every few characters. */
  onTyped: () => void
}

const readEvent = (text: string) => {
  const event = parseJson(text)
  return isRecord(event) ? (event as Partial<ReplyEvent>) : undefined
}

const hasFailed = ({ status }: AiChatMessage) => status === 0

function typistOf({ reply, isPlan, onTyped }: Exchange) {
  const typings: Promise<void>[] = []
  let typedOfPlan = 0

  function append(characters: string) {
    if (hasFailed(reply)) return false
    reply.isLoading = false
    reply.text += characters
    onTyped()
    return true
  }

  function typePlan(text: string) {
    const news = text.slice(typedOfPlan)
    typedOfPlan = text.length
    return typeOut(news, MS_PER_CHARACTER.plan, append)
  }

  function typeCard(whole: string) {
    const card = reactive<ReplyCard>({ content_excerpt: '', tem_content_excerpt: whole })
    reply.list.push(card)
    reply.isLoading = false
    return typeOut(whole, MS_PER_CHARACTER.card, (characters) => {
      card.content_excerpt += characters
      onTyped()
      return true
    })
  }

  async function typeCards(text: string) {
    const news = getCardContent(text).slice(reply.list.length)
    if (news.length === 0) return
    if (!reply.text && reply.title) await typeOut(reply.title, MS_PER_CHARACTER.title, append)
    if (hasFailed(reply)) return
    const started = news.map(typeCard)
    typings.push(...started)
    // The next piece may begin its card while longer ones of this piece are still being typed.
    await Promise.race(started)
  }

  const queue = createTypingQueue(isPlan ? typePlan : typeCards)
  return {
    receiveTask: queue.receiveTask,
    typed: () => queue.typed().then(() => Promise.all(typings)),
  }
}

function showFailure({ question, reply }: Exchange, { statusCode, object }: Partial<ReplyEvent>) {
  const refusal = statusCode === 0 ? object : undefined
  if (refusal?.query) question.text = refusal.query
  reply.status = 0
  reply.isLoading = false
  reply.text = refusal?.error || refusal?.reply || BUSY_REPLY
}

/** Sends a question and types its reply out. It ends when the next one may be asked. */
export async function askAssistant(
  sent: AiQuestion,
  exchange: Exchange,
  onTask: (taskId: string) => void,
): Promise<void> {
  const { reply } = exchange
  const typist = typistOf(exchange)

  /** Gives the closing event. A stream that just ends has failed, as one that cannot be read. */
  async function hear(): Promise<Partial<ReplyEvent>> {
    for await (const text of await openReplyStream(sent)) {
      const event = readEvent(text)
      if (event?.statusCode !== 1) return event ?? {}
      const { reply: piece, status, taskId } = event.object ?? {}
      if (taskId) onTask(taskId)
      if (status === ReplyStatus.failed) return {}
      if (piece) typist.receiveTask(piece)
      if (status === ReplyStatus.done) return event
    }
    return {}
  }

  const last = await hear().catch((error: unknown): Partial<ReplyEvent> => {
    if (isRequestFailure(error)) return {}
    // Without a connection, even the part of the app that reads events may be missing.
    showFailure(exchange, {})
    throw error
  })
  if (last.statusCode !== 1) return showFailure(exchange, last)

  await typist.typed()
  await sleep(AFTER_LAST_PIECE_MS)
  if (reply.text || reply.list.length > 0) return
  await sleep(AFTER_EMPTY_REPLY_MS - AFTER_LAST_PIECE_MS)
  reply.text = last.object?.aiCallDtVO?.rawReply || '对话结束。'
  reply.isLoading = false
}
