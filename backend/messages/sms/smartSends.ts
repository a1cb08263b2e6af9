/*
 * Turns booked events into text messages. Each run joins the waiting events with their client,
 * category and template, leaves those whose hour has not come, and removes the others from the
 * table before deciding whether they are sent. What passes goes to `sendBatch` as a batch of one,
 * which also records it and charges the account.
 */
import type { SendCondition } from '@/features/messages/sms/types'
import type { Database } from '../../frame/database'
import { wallClock, momentOf } from '../../frame/days'
import { sendBatch } from './sending'

interface Occasion {
  id: number
  categoryId: number
  moduleId: number
  createTime: number
  isOpen: number
  sendCondition: string
  /**
   * Null when the category has no template that matches, which the LEFT JOIN lets through.
   */
  templateName: string | null
  content: string
  clientId: number
  clientName: string
  cellphone: string
  clientItem: number | null
  ordersSn: string | null
  amount: number | null
}

/**
 * The LEFT JOIN keeps events without a template in the result, so that the loop can clear them
 * away. `abs` gives the text a positive amount, whatever sign the document has.
 */
const SQL = `
  SELECT events.id, events.categoryId, smsCategories.moduleId, events.createTime, isOpen, sendCondition,
    smsTemplates.name AS templateName, content, clientId, clientName, cellphone, clientItem,
    events.ordersSn, abs((SELECT needAmount FROM documents WHERE ordersSn = events.ordersSn)) AS amount
  FROM smartSmsEvents AS events
    JOIN clients ON clients.id = clientId
    JOIN smsCategories USING (categoryId)
    LEFT JOIN smsTemplates ON smsTemplates.templateId = smsCategories.templateId
  ORDER BY events.id`

export function readCondition(text: string): SendCondition {
  return text ? (JSON.parse(text) as SendCondition) : {}
}

/** With an hour, a message waits for the next time that the clock shows it. */
function dueTimeOf(createTime: number, sendTime = ''): number {
  // Only the leading digits count: "09:30" gives 9, and an empty text gives NaN, which means no
  // waiting.
  const hour = Number.parseInt(sendTime, 10)
  if (Number.isNaN(hour)) return createTime
  const today = momentOf(wallClock(createTime).startOf('day').hour(hour))
  // With hour 9, an event of 8:00 is due at 9:00 the same day, and one of 10:00 at 9:00 the next.
  return today < createTime ? today + 24 * 3600_000 : today
}

/** Writes to the clients of what has been booked, revoked and added, where the company wants it. */
export function sendSmartSms(db: Database): void {
  for (const occasion of db.all<Occasion>(SQL)) {
    const { clientId, clientItem, clientName, cellphone, ordersSn, amount } = occasion
    const { clientItems, sendTime } = readCondition(occasion.sendCondition)
    if (dueTimeOf(occasion.createTime, sendTime) > Date.now()) continue
    // Deleted before the checks below, so an event that is switched off or out of range is
    // dropped, and does not go out later when the category is opened.
    db.run('DELETE FROM smartSmsEvents WHERE id = ?', occasion.id)
    // No list and "all" both mean everybody. List entries are compared as numbers, and a client
    // without an item counts as 0.
    const isInRange =
      clientItems === undefined ||
      clientItems === 'all' ||
      clientItems.map(Number).includes(clientItem ?? 0)
    if (!occasion.isOpen || !occasion.templateName || !isInRange || !cellphone) continue
    const { templateName, content, categoryId, moduleId } = occasion
    sendBatch(
      db,
      { templateName, content, categoryId, moduleId },
      [{ clientId, targetName: clientName, targetCellphone: cellphone }],
      { 单据编号: ordersSn ?? undefined, 单据金额: amount?.toFixed(2) },
    )
  }
}
