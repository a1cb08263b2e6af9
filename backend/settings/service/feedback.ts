/*
 * Stores the feedback that users send and lists it back to them. The first endpoint inserts a row
 * without a reply; the second reads the caller's own rows, newest first, and shows the reply where
 * a row has one. Both work on the `feedback` table created by the schema here.
 */
import type { SentReport } from '@/features/settings/feedback/types'
import { endpoint, type Area } from '../../frame/area'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'

export const feedbackArea: Area = {
  schema: `
    CREATE TABLE feedback (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
      type TEXT NOT NULL,
      feedback TEXT NOT NULL,
      contact TEXT NOT NULL,
      starRating INTEGER,
      counselorName TEXT NOT NULL,
      pictureUrls TEXT NOT NULL,
      reply TEXT,
      createTime INTEGER NOT NULL
    );`,
  endpoints: [
    endpoint('/admin/feedback/feedbackSaveOrUpdate.ac', ({ db, input, user }) => {
      // `reply` is left out and so starts as null, which marks the report as unanswered. An empty
      // type or text is refused before anything is inserted.
      db.insert('feedback', {
        userId: user.id,
        type: input.text('type') || refuse('请选择问题类型'),
        feedback: input.text('feedback') || refuse('请输入反馈内容'),
        contact: input.text('contact'),
        starRating: input.number('starRating'),
        counselorName: input.text('counselorName'),
        pictureUrls: JSON.stringify(input.list('lstFeedbackUrl')),
        createTime: Date.now(),
      })
      return ok()
    }),

    endpoint('/admin/feedback/feedbackListJSON.ac', (call) => {
      const page = readPage<SentReport & { reply: string | null }>(
        call,
        `SELECT type, createTime, starRating, feedback, reply FROM feedback
         WHERE userId = :userId ORDER BY id DESC`,
        { userId: call.user.id },
      )
      // The plain `reply` column is taken out of the row and sent as a nested object instead; null
      // and empty text both become null.
      const rows = page.rows.map(({ reply, ...report }): SentReport => ({
        ...report,
        feedbackReplyVO: reply ? { message: reply } : null,
      }))
      return { ...page, rows }
    }),
  ],
}
