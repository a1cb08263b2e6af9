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
  type?: string
  createTime?: number
  starRating?: number | null
  feedback?: string
  feedbackReplyVO?: { message?: string } | null
}
