import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { getAiChatWindowInfo } from '../assistantApi'
import type {
  AiChatMessage,
  AiQuestion,
  AskedClient,
  AskedGoods,
  IndustryConfig,
} from '../assistantTypes'
import { BUSY_REPLY } from '../rules/replyText'
import type { AssistantTab } from '../rules/tabs'
import { askAssistant } from './askAssistant'
import { isRunning, messagesOf, showInOneGo, shownRows, withoutAsked } from './history'

const REREAD_AFTER_MS = 30_000
const MAX_WAITS = 3
const TYPED_BEFORE_SCROLL = 10

/** What a question is about: a client, or a goods item with its picture. */
type Subject = AskedClient & AskedGoods

/**
 * The questions to one of the assistant's applications and its replies. A reply goes on while
 * another tab or another screen is shown; the cloud finishes it even when the app is closed.
 */
export function useConversation(
  tab: AssistantTab,
  subjectOf: () => Subject & { title?: string },
  /** The company's. It may still be on its way. */
  trade: () => Promise<IndustryConfig>,
) {
  const isPlan = tab.id === 'IMMarketingPlan'
  const earlier = shallowRef<AiChatMessage[]>([])
  const asked = reactive<AiChatMessage[]>([])
  const isDisabled = ref(false)
  const showFollowUpTip = ref(false)
  /** Counts what the view should scroll for. */
  const growth = ref(0)

  const requestParam: AiQuestion = {
    appId: tab.appId,
    query: tab.query,
    beautifyQuery: tab.beautifyQuery,
  }

  let unseen = 0
  function onTyped() {
    if (++unseen % TYPED_BEFORE_SCROLL === 0) growth.value++
  }

  /** Sends the tab's question as it stands, unless one is being answered. */
  async function getList(): Promise<void> {
    if (isDisabled.value) return
    const { title, ...subject } = subjectOf()
    const question = reactive<AiChatMessage>({
      isQuery: true,
      text: requestParam.beautifyQuery,
      list: [],
    })
    const reply = reactive<AiChatMessage>({
      isQuery: false,
      text: '',
      isLoading: true,
      list: [],
      title,
      ...subject,
    })
    asked.push(question, reply)
    isDisabled.value = true
    showFollowUpTip.value = false
    growth.value++
    try {
      const onTask = (taskId: string) => (requestParam.taskId = taskId)
      const exchange = { question, reply, isPlan, onTyped }
      // Without it the reply would be for any shop.
      const known = await unlessFailed(trade())
      await askAssistant({ ...requestParam, ...known, ...subject }, exchange, onTask)
    } finally {
      isDisabled.value = false
      showFollowUpTip.value = true
      growth.value++
    }
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  let waits = 0
  /** A question that was asked since is shown already. */
  let newestId = Infinity
  onScopeDispose(() => clearTimeout(timer))

  const read = async () => {
    const rows = await getAiChatWindowInfo(tab.appId, tab.id)
    return rows && shownRows(rows).filter(({ id = 0 }) => id <= newestId)
  }

  function waitForNewest() {
    timer = setTimeout(async () => {
      const rows = ++waits < MAX_WAITS ? await read() : undefined
      if (rows && isRunning(rows)) return waitForNewest()
      const newest = earlier.value[earlier.value.length - 1]
      // Nobody will look again, so it must not seem to be on its way for ever.
      if (!rows) return newest && Object.assign(newest, { isLoading: false, text: BUSY_REPLY })
      earlier.value = messagesOf(rows, isPlan).map((message) => reactive(message))
      const ready = earlier.value[earlier.value.length - 1]
      if (ready && (rows[0]?.id ?? Infinity) === newestId) await showInOneGo(ready, onTyped)
    }, REREAD_AFTER_MS)
  }

  /** Reads what was said on earlier visits. Answers false when that was not possible. */
  async function getHistory(): Promise<boolean> {
    const found = await read()
    if (!found) return false
    const rows = withoutAsked(found, asked)
    newestId = rows[0] ? (rows[0].id ?? Infinity) : 0
    earlier.value = messagesOf(rows, isPlan).map((message) => reactive(message))
    growth.value++
    if (isRunning(rows)) waitForNewest()
    return true
  }

  /** The next question is about something else. */
  function startAnew() {
    Object.assign(requestParam, { query: '', beautifyQuery: '', taskId: undefined })
  }

  return {
    isPlan,
    messages: computed(() => [...earlier.value, ...asked]),
    /** What was said on this visit. */
    asked,
    isDisabled,
    showFollowUpTip,
    growth,
    requestParam,
    getList,
    getHistory,
    startAnew,
  }
}
