/*
 * Checks a conversation from question to typed reply, its history, and the rendering of marks,
 * with the API module mocked and the clock faked. A test scripts the stream or the history first,
 * then starts a conversation and moves the clock by hand, since the typing pauses and later looks
 * at the history wait on timers. What it expects is read from the conversation's messages and
 * flags, or from the calls that the mocks recorded.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { RequestError } from '@/foundation/core/http'
import { sleep } from '@/foundation/core/time/clock'
import { getAiChatWindowInfo, openReplyStream } from '../assistantApi'
import type { AssistantTabId, HistoryRow, IndustryConfig, ReplyEvent } from '../assistantTypes'
import { BUSY_REPLY } from '../rules/replyText'
import { useConversation } from './conversation'
import { renderBlocks } from './markdown'

// Without a factory the exported functions become mocks that return undefined, so a test has to
// supply the stream or the history it relies on.
vi.mock('../assistantApi')

/**
 * Status 0 means that more follows, 1 closes the reply and -1 fails it.
 */
const piece = (reply: string, status = 0): ReplyEvent => ({
  statusCode: 1,
  object: { reply, status, taskId: 't1' },
})
const card = (text: string) => `{"content_excerpt":"${text}"}`

/** What the cloud sends. A text that is no event's goes out as it is, and an error breaks it off. */
function answerWith(...events: (ReplyEvent | string | Error)[]) {
  // Each call gets a new generator, so a second question would hear the same events from the
  // start.
  vi.mocked(openReplyStream).mockImplementation(async () =>
    (async function* () {
      for (const event of events) {
        if (event instanceof Error) throw event
        yield typeof event === 'string' ? event : JSON.stringify(event)
      }
    })(),
  )
}

/**
 * The scope owns the reactive effects that a component would otherwise own. It is not stopped, so
 * run gives a result, which the non-null assertion below relies on.
 */
const scope = effectScope()
const trade = vi.fn<() => Promise<IndustryConfig>>(async () => ({}))
const talk = (id: AssistantTabId = 'IMAssistant') =>
  scope.run(() => {
    const tab = { id, appId: id, title: '', query: '写', beautifyQuery: '写' }
    return useConversation(tab, () => ({}), trade)
  })!

async function lastReply(id?: AssistantTabId) {
  const conversation = talk(id)
  const asked = conversation.getList()
  // Checked before any time passes: asking must block the next question at once.
  expect(conversation.isDisabled.value).toBe(true)
  // The clock has to move before the question is awaited, or its pauses would never end. Ten
  // seconds cover the longest reply typed here.
  await vi.advanceTimersByTimeAsync(10_000)
  await asked
  expect(conversation.isDisabled.value).toBe(false)
  expect(conversation.showFollowUpTip.value).toBe(true)
  const [question, reply] = conversation.messages.value
  return { question: question?.text, text: reply?.text, cards: reply?.list, reply, conversation }
}

beforeEach(() => {
  // This clears the recorded calls but keeps the implementations, so trade still answers with an
  // empty choice.
  vi.clearAllMocks()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

it('types whole cards, also those that arrive in pieces', async () => {
  // The first card is 23 characters long, and the cut after 20 falls just behind the opening quote
  // of its value. The first piece thus holds no whole card; the second completes it and brings
  // another.
  answerWith(
    piece(card('一').slice(0, 20)),
    piece(card('一').slice(20) + card('二二')),
    piece('', 1),
  )
  const { cards, conversation } = await lastReply()
  expect(cards?.map((one) => one.content_excerpt)).toEqual(['一', '二二'])
  expect(conversation.requestParam.taskId).toBe('t1')
})

// Where the stream fails, the busy text replaces whatever had been typed. A reply that closes
// without a word shows its stored text, or the closing phrase if there is none.
it.each<[string, (ReplyEvent | string | Error)[], string]>([
  ['an event that cannot be read', [piece('好'), '<html>'], BUSY_REPLY],
  ['a stream that just ends', [piece('好')], BUSY_REPLY],
  ['a lost connection', [new RequestError('noReply')], BUSY_REPLY],
  ['a failed reply', [piece('好'), piece('', -1)], BUSY_REPLY],
  ['a reply without a word', [piece('', 1)], '对话结束。'],
  [
    'a reply that is only stored',
    [{ statusCode: 1, object: { status: 1, aiCallDtVO: { rawReply: '全文' } } }],
    '全文',
  ],
])('%s ends, and the next question may be asked', async (_what, events, text) => {
  answerWith(...events)
  expect((await lastReply()).text).toBe(text)
})

it.each<[string, () => Promise<IndustryConfig>, number?]>([
  ['waits for the trade of the company', () => sleep(500).then(() => ({ industryId: 23 })), 23],
  ['goes without one that cannot be read', () => Promise.reject(new RequestError('noReply'))],
])('a question %s', async (_what, read, industryId) => {
  // Replaces the answer for one call only. The second case leaves out the expected id, so the
  // question must go out with industryId undefined.
  trade.mockImplementationOnce(read)
  answerWith(piece('好', 1))
  await lastReply()
  expect(vi.mocked(openReplyStream).mock.lastCall?.[0].industryId).toBe(industryId)
})

it('tells why a question was refused, and shows it as the cloud has rewritten it', async () => {
  // Status code 0 is a refusal: its query replaces the question's text, and its reply is shown
  // because no error text comes with it.
  answerWith({ statusCode: 0, object: { reply: '换个说法', query: '写***' } })
  expect(await lastReply()).toMatchObject({ question: '写***', text: '换个说法' })
})

it('a plan that fails halfway stops being typed', async () => {
  // The plan has 5 × 50 = 250 characters at 10 ms each, so the failure arrives while it is still
  // being typed. Characters typed after that would spoil the busy text.
  answerWith(piece('很长的方案'.repeat(50)), piece('', -1))
  expect((await lastReply('IMMarketingPlan')).text).toBe(BUSY_REPLY)
})

const row = (id: number, status: number, rawReply = ''): HistoryRow => ({
  id,
  status,
  rawReply,
  beautifyQuery: `问${id}`,
})

it('a question that is asked before the history has come is shown once', async () => {
  answerWith(piece('好', 1))
  // The newest row has the same words as the question just asked, so it must not appear beside the
  // local one. The rows come newest first but are shown oldest first.
  vi.mocked(getAiChatWindowInfo).mockResolvedValue([
    { ...row(2, 0), beautifyQuery: '写' },
    row(1, 1, '答1'),
  ])
  const conversation = talk()
  const read = conversation.getHistory()
  // Not awaited, because the clock stands still here; the reply therefore stays empty in the
  // expected list.
  void conversation.getList()
  await read
  expect(conversation.messages.value.map(({ text }) => text)).toEqual(['问1', '答1', '写', ''])
})

it('looks twice more for a reply that was still being written', async () => {
  const history = vi.mocked(getAiChatWindowInfo)
  // Row 2 has failed and is left out, while row 3 is still running and shows its question with an
  // empty reply.
  history.mockResolvedValue([row(3, 0), row(2, -1), row(1, 1, '答1')])
  const conversation = talk()
  await conversation.getHistory()
  const texts = () => conversation.messages.value.map(({ text }) => text)
  expect(texts()).toEqual(['问1', '答1', '问3', ''])

  await vi.advanceTimersByTimeAsync(59_000)
  // Set after the second look, so only the third one sees it, between 59 and 61 seconds. Its rows
  // replace the list, and row 4, still running, is not shown.
  history.mockResolvedValue([row(4, 0), row(3, 1, '答3')])
  expect(history).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(2000)
  expect(texts()).toEqual(['问3', '答3'])
  // Although row 4 is unfinished, no fourth look may follow.
  await vi.advanceTimersByTimeAsync(120_000)
  expect(history).toHaveBeenCalledTimes(3)
})

it('renders marks, but neither raw HTML nor links that run a script', () => {
  const html = renderBlocks(
    '# 标题\n一\n二\n\n<img src=x onerror=alert(1)>\n\n[点](javascript:alert(1))',
  )
  // Heading, paragraph, raw HTML and link make four blocks; the single line break inside the
  // paragraph becomes a br tag.
  expect(html).toHaveLength(4)
  expect(html[1]).toContain('一<br>')
  expect(html.join('')).not.toMatch(/<img|href/)
})

it('ends a question when its reply cannot even be listened for, and asks one at a time', async () => {
  vi.mocked(openReplyStream).mockRejectedValue(new TypeError('no connection'))
  const conversation = talk()
  // A TypeError is no request failure, so it reaches the caller after the busy text has been
  // shown. The catch is attached at once, so that the rejection is handled while the second call
  // is awaited.
  const asked = conversation.getList().catch(() => 'failed')
  await conversation.getList()
  expect(await asked).toBe('failed')
  // One question and one reply: the second call, made while the first was running, added nothing.
  expect(conversation.messages.value).toHaveLength(2)
  expect(conversation.messages.value[1]).toMatchObject({ isLoading: false, text: BUSY_REPLY })
  expect(conversation.isDisabled.value).toBe(false)
})
