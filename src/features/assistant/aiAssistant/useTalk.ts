import { computed, reactive, ref } from 'vue'
import type { TabTips } from '../assistantTypes'
import { useConversation } from '../conversation/conversation'
import type { AssistantTab } from '../rules/tabs'
import type { useIndustry } from './useIndustry'

/** One tab of the assistant: its conversation, what is being typed there, and its suggestions. */
export function useTalk(
  tab: AssistantTab,
  { tips, trade }: Pick<ReturnType<typeof useIndustry>, 'tips' | 'trade'>,
  subjectOf: Parameters<typeof useConversation>[1],
) {
  return reactive({
    ...tab,
    ...useConversation(tab, subjectOf, trade),
    inputContent: ref(''),
    tips: computed<TabTips>(() => tips.value.find(({ id }) => id === tab.id) ?? { id: tab.id }),
    /** Its history has been asked for. */
    isInit: ref(false),
  })
}

export type Talk = ReturnType<typeof useTalk>
