import { reactive, ref, shallowRef } from 'vue'
import type { TabTips } from '../assistantTypes'
import { useConversation } from '../conversation/conversation'
import type { AssistantTab } from '../rules/tabs'

/** One tab of the assistant: its conversation, what is being typed there, and its suggestions. */
export function useTalk(tab: AssistantTab, subjectOf: Parameters<typeof useConversation>[1]) {
  return reactive({
    ...tab,
    ...useConversation(tab, subjectOf),
    inputContent: ref(''),
    tips: shallowRef<TabTips>({ id: tab.id }),
    /** Its history has been asked for. */
    isInit: ref(false),
  })
}

export type Talk = ReturnType<typeof useTalk>
