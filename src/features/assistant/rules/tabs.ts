import type { AssistantTabId } from '../assistantTypes'

export interface AssistantTab {
  id: AssistantTabId
  title: string
  /** Its application in the cloud. */
  appId: string
  /** Its first question, as it is sent and as it is shown. */
  query: string
  beautifyQuery: string
}

const tab = (id: AssistantTabId, title: string, query: string): AssistantTab => ({
  id,
  title,
  query,
  beautifyQuery: query,
  appId: id,
})

/** In the order of their numbers, from 1 on. */
export const AI_ASSISTANT_PAGE_LIST = [
  tab('IMAssistant', '营销文案', '帮我写一条发朋友圈的文案'),
  tab('IMShortVideo', '短视频', '帮我写一条短视频脚本'),
  tab('IMMarketingPlan', '营销方案', '帮我做一份本周的营销方案'),
  tab('IMCustomer', '客户关怀', '帮我写一条给客户的问候'),
  tab('IMSellPoint', '商品卖点', '帮我写出这件商品的卖点'),
] as const
