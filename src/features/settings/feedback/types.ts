/**
 * Describes a report as the user fills it in, and as the back end returns it, where any field may
 * be missing or null.
 */
export type FeedbackType = 'ERROR' | 'SUGGEST' | 'consultantEvaluate' | 'consultantComplaint'

export interface Report {
  type: FeedbackType
  feedback: string
  contact: string
  starRating: number
  counselorName: string
  lstFeedbackUrl: string[]
}

export interface SentReport {
  type?: string | null
  createTime?: number | null
  starRating?: number | null
  feedback?: string | null
  feedbackReplyVO?: { message?: string | null } | null
}
