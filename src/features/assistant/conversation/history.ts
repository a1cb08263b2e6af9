import { reactive } from 'vue'
import { sleep } from '@/foundation/core/time/clock'
import { type AiChatMessage, type HistoryRow, type ReplyCard, ReplyStatus } from '../assistantTypes'
import { handleReply } from '../rules/replyText'
import { typeOut } from './typing'

const MS_PER_CHARACTER = 20
const MS_PER_CARD = 800

const cardOf = (text: string): ReplyCard => ({ content_excerpt: text, tem_content_excerpt: text })

const contentOf = ({ rawReply }: HistoryRow, isPlan: boolean) =>
  isPlan ? { text: rawReply, cards: [] } : handleReply(rawReply)

/** The rows come newest first. Those that failed are not shown. */
export const shownRows = (rows: HistoryRow[]) =>
  rows.filter(({ status }) => status !== ReplyStatus.failed)

export const isRunning = ([newest]: HistoryRow[]) => newest?.status === ReplyStatus.running

/** Without the question that was asked while the rows were on their way, which is shown already. */
export const withoutAsked = (rows: HistoryRow[], asked: readonly AiChatMessage[]) =>
  isRunning(rows) && asked.some(({ isQuery, text }) => isQuery && text === rows[0]?.beautifyQuery)
    ? rows.slice(1)
    : rows

/** The messages of a conversation, oldest first. */
export function messagesOf(rows: HistoryRow[], isPlan: boolean): AiChatMessage[] {
  return [...rows].reverse().flatMap((row): AiChatMessage[] => {
    const { text, cards } = contentOf(row, isPlan)
    const { clientId, clientName, businessId, goodsSn, name, urlList } = row
    const reply = {
      clientId,
      clientName,
      businessId,
      goodsSn,
      name,
      urlList,
      isQuery: false,
      text,
      list: cards.map(cardOf),
      isLoading: row.status === ReplyStatus.running,
    }
    return [{ isQuery: true, text: row.beautifyQuery, list: [] }, reply]
  })
}

/** A reply that was waited for comes as a whole, and is shown as if it were being written. */
export async function showInOneGo(reply: AiChatMessage, onTyped: () => void): Promise<void> {
  const { text, list } = reply
  Object.assign(reply, { text: '', list: reactive([]) })
  await typeOut(text, MS_PER_CHARACTER, (characters) => {
    reply.text += characters
    onTyped()
    return true
  })
  for (const card of list) {
    reply.list.push(card)
    onTyped()
    await sleep(MS_PER_CARD)
  }
}
