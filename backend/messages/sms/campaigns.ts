/*
 * Sends a template to chosen clients, at once or at a set time. A request without a time goes
 * straight to sendAsked, while one with a time becomes a row in smsPlans that holds the message
 * and its recipients. sendPlans later takes the due rows out of that table and hands them to
 * sendBatch. Waiting plans can be listed, and cancelled as long as their row exists.
 */
import type { Campaign, SmsPlan, SmsRecipient } from '@/features/messages/sms/types'
import { endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'
import { findTemplate } from './categories'
import { periodAsked } from './records'
import { checkBalance, costOf, sendAsked, sendBatch, wholeText } from './sending'

const RECIPIENT = { clientId: 'number', targetCellphone: 'text', targetName: 'text' } as const

interface PlanRow {
  id: number
  createTime: number
  scheduleTime: number
  templateName: string
  content: string
  categoryId: number
  moduleId: number
  recipients: string
}

/**
 * The recipients are stored as JSON text in one column, written by batchSendSms below.
 */
const recipientsOf = ({ recipients }: PlanRow) => JSON.parse(recipients) as SmsRecipient[]

/** Sends the campaigns whose time has come, and tells how many there were. */
export function sendPlans(db: Database, until = Date.now()): number {
  // A plan due exactly at the given moment is included. Plans go out by id, not by time: plan 4
  // for 10:00 goes before plan 5 for 9:00 if both are due.
  const due = db.all<PlanRow>('SELECT * FROM smsPlans WHERE scheduleTime <= ? ORDER BY id', until)
  for (const plan of due) {
    // The row goes before the sending starts, so a later run cannot find the plan and send it
    // again.
    db.run('DELETE FROM smsPlans WHERE id = ?', plan.id)
    sendBatch(db, plan, recipientsOf(plan))
  }
  return due.length
}

export const campaignEndpoints = [
  endpoint('/push/mss/sms/v2/zel/batchSendSms.ac', 'smConfigView', ({ db, input }) => {
    const sent = input.jsonWith<Campaign>(
      {
        templateId: 'number',
        categoryId: 'number',
        moduleId: 'number',
        clientList: [{ ...RECIPIENT, smsCategory: 'text', templateId: 'number' }],
        timingSendTime: 'number',
      },
      'templateId',
      'clientList',
    )
    const { categoryId, moduleId, timingSendTime } = sent
    const recipients = sent.clientList.map(({ clientId, targetCellphone, targetName }) => ({
      clientId,
      targetCellphone: targetCellphone ?? '',
      targetName: targetName ?? '',
    }))
    if (recipients.length === 0) refuse('请选择客户')
    const { name, content } = findTemplate(db, sent.templateId)
    const message = { templateName: name, content, categoryId, moduleId }
    // Only a missing time means now. A time of 0 is a time in the past and is refused below.
    if (timingSendTime === undefined || timingSendTime === null) {
      sendAsked(db, message, recipients)
      return ok()
    }
    if (timingSendTime < Date.now()) refuse('选择的时间不能小于当前时间')
    // Planning already asks whether the balance covers the cost, so that a plan beyond it is not
    // stored.
    checkBalance(db, costOf(message, recipients))
    // The plan keeps its own copy of the name and content, so changing or deleting the template
    // later does not alter what is sent.
    db.insert('smsPlans', {
      ...message,
      createTime: Date.now(),
      scheduleTime: timingSendTime,
      recipients: JSON.stringify(recipients),
    })
    return ok()
  }),

  endpoint('/push/mss/sms/v2/zel/getSchedulePlan.ac', 'smConfigView', (call) => {
    const { db, input } = call
    // An empty name matches all plans, because instr finds an empty text at position 1, and a NULL
    // category or module switches its filter off. The period applies to when the plan was made,
    // not to when it is due.
    const sql = `
      SELECT * FROM smsPlans
      WHERE instr(templateName, :name) AND (:categoryId IS NULL OR categoryId = :categoryId)
        AND (:moduleId IS NULL OR moduleId = :moduleId)
        AND createTime BETWEEN :begin AND :end
      ORDER BY id DESC`
    const page = readPage<PlanRow>(call, sql, {
      ...periodAsked(input),
      name: input.text('templateName'),
      categoryId: input.number('categoryId'),
      moduleId: input.number('moduleId'),
    })
    const toPlan = (row: PlanRow): SmsPlan => ({
      id: row.id,
      createTime: row.createTime,
      scheduleTime: row.scheduleTime,
      templateName: row.templateName,
      templateContent: wholeText(db, row.content),
      clientCount: recipientsOf(row).length,
    })
    return ok({ ...page, rows: page.rows.map(toPlan) })
  }),

  endpoint('/push/mss/sms/v2/zel/cancelSchedulePlan.ac', 'smConfigView', ({ db, input }) => {
    // sendPlans deletes what it sends, so a missing row is taken as already sent.
    if (!db.run('DELETE FROM smsPlans WHERE id = ?', input.number('id'))) refuse('该短信已发送')
    return ok(undefined, '取消成功')
  }),
]
