import type { AssistantDocument, AssistantTip, TabTips } from '../assistantTypes'

/** The suggested question that a typed text repeats. */
export const matchingTip = (tips: readonly AssistantTip[], typed: string) =>
  tips.find(
    ({ key, value, valueV2, defaultGuideType }) =>
      (key === typed && defaultGuideType) || value === typed || valueV2 === typed,
  )

const USUAL_INDUSTRY = 1

/** Without an industry of its own, a company gets the tips of the first. */
export function tipsOfIndustry(published: AssistantDocument, industryId?: number): TabTips[] {
  const wanted = industryId || USUAL_INDUSTRY
  const all = published.industryTips ?? []
  return (all.find((tips) => tips.assistantIndustryId === wanted) ?? all[0])?.tabs ?? []
}
