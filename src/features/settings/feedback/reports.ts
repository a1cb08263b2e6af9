/*
 * Holds the texts of the report types and the rules that depend on the type. `problemOf` returns
 * the first unmet rule as a message, or undefined when the report is complete, and `formOf` drops
 * the fields that the type does not use.
 */
import type { FeedbackType, Report } from './types'

const MIN_LENGTH = 10

// prettier-ignore
export const FEEDBACK_TYPES: Record<FeedbackType, { text: string; noun: string; placeholder: string }> = {
  ERROR: { text: '功能异常', noun: '描述！', placeholder: '在哪个页面、做了什么、出现了什么问题？' },
  SUGGEST: { text: '优化建议', noun: '建议！', placeholder: '您希望怎样改进？' },
  consultantEvaluate: { text: '顾问评价', noun: '评价', placeholder: '顾问的服务怎么样？' },
  consultantComplaint: { text: '顾问投诉', noun: '投诉！', placeholder: '请说明事情的经过' },
}

/**
 * A missing or unknown type reads as SUGGEST.
 */
export const typeText = (type?: string | null) =>
  (FEEDBACK_TYPES[type as FeedbackType] ?? FEEDBACK_TYPES.SUGGEST).text

export const isAboutConsultant = (type: FeedbackType) => type.startsWith('consultant')

/** What the report itself lacks. */
export function problemOf({ type, feedback, starRating, lstFeedbackUrl }: Report) {
  // Spaces count as well: 9 characters are refused and 10 pass.
  if (feedback.length < MIN_LENGTH) return `请输入不少于10个字的${FEEDBACK_TYPES[type].noun}`
  // Written as a negation so that a rating that is not a number is refused too.
  if (type === 'consultantEvaluate' && !(starRating > 0)) return '请对服务进行打分'
  if (type === 'consultantComplaint' && lstFeedbackUrl.length === 0) return '请上传图片'
}

/**
 * An ERROR report leaves without stars and name, a complaint with the name only, an evaluation
 * with both. Spreading `false` adds nothing.
 */
export function formOf({ starRating, counselorName, ...report }: Report) {
  return {
    ...report,
    ...(report.type === 'consultantEvaluate' && { starRating }),
    ...(isAboutConsultant(report.type) && { counselorName }),
  }
}
