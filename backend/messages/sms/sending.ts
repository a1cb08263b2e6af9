import type { BatchOutcome, SmsAccount, SmsRecipient } from '@/features/messages/sms/types'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { sendSms } from '../../frame/sms'
import { companyOf } from '../../session/company'

const ENDING = '回复TD退'
const CHARACTERS_PER_MESSAGE = 70

export interface Message {
  templateName: string
  /** Without signature and ending. A variable stands in angle brackets or as `${name}`. */
  content: string
  categoryId?: number | null
  moduleId?: number | null
}

/** What stands for a variable in one client's message. */
type Variables = Record<string, string | undefined>

export const accountOf = (db: Database) => db.get<SmsAccount>('SELECT * FROM smsAccount')

const signatureOf = (db: Database) => accountOf(db)?.signName || companyOf(db).comName

export const wholeText = (db: Database, content: string) =>
  `【${signatureOf(db)}】${content}${ENDING}`

/** A text as the app sends it for storing, without what every message has around it. */
export const contentOf = (whole: string) =>
  whole.slice(whole.startsWith('【') ? whole.indexOf('】') + 1 : 0).replace(ENDING, '')

/** Emoji are stored as references to their characters. */
const readable = (content: string) =>
  content.replace(/&#(\d{5,6});/g, (_, code) => String.fromCodePoint(Number(code)))

const messagesOf = (content: string) => Math.ceil(readable(content).length / CHARACTERS_PER_MESSAGE)

const isMobile = (number: string) => /^1[3-9]\d{9}$/.test(number)

const fill = (content: string, variables: Variables) =>
  readable(content).replace(
    /<([^<>]+)>|\$\{(\w*)\}/g,
    (whole, label: string | undefined, key: string | undefined) =>
      variables[label ?? key ?? ''] ?? whole,
  )

/** The sender's variables count as they read. What differs from client to client counts as written. */
export function costOf(
  { content }: Message,
  recipients: readonly SmsRecipient[],
  variables: Variables = {},
): number {
  const reached = recipients.filter((each) => isMobile(each.targetCellphone))
  return messagesOf(fill(content, variables)) * reached.length
}

export function checkBalance(db: Database, cost: number): void {
  if (cost > (accountOf(db)?.remainTimes ?? 0)) refuse('短信余额不足，请先充值')
}

/**
 * Sends one message to each, and records it. A number that cannot get one costs nothing; one that
 * the sender may not see is among them. When the balance does not reach, nobody gets any.
 */
export function sendBatch(
  db: Database,
  message: Message,
  recipients: readonly SmsRecipient[],
  variables: Variables = {},
): BatchOutcome & { batchId: number } {
  const { templateName, content, categoryId, moduleId } = message
  const cost = costOf(message, recipients, variables)
  const isShort = cost > (accountOf(db)?.remainTimes ?? 0)
  const batchId = db.insert('smsBatches', {
    templateName,
    categoryId,
    moduleId,
    templateContent: wholeText(db, content),
    createTime: Date.now(),
  })
  const company = companyOf(db).comName
  let successPhones = 0
  for (const { clientId, targetName, targetCellphone } of recipients) {
    const fixed = { 客户名称: targetName, 公司名称: company, name: targetName, company }
    const text = wholeText(db, fill(content, { ...fixed, ...variables }))
    const failReason = isMobile(targetCellphone)
      ? isShort
        ? '短信余额不足'
        : ''
      : '手机号码不支持'
    if (!failReason) {
      sendSms(db, targetCellphone, text)
      successPhones++
    }
    db.insert('smsBills', {
      clientId: db.value('SELECT id FROM clients WHERE id = ?', clientId),
      batchId,
      targetName,
      targetCellphone,
      content: text,
      failReason,
      state: Number(!failReason),
      smsCount: failReason ? 0 : messagesOf(fill(content, variables)),
    })
  }
  if (!isShort) db.run('UPDATE smsAccount SET remainTimes = remainTimes - ?', cost)
  return { batchId, successPhones, failPhones: recipients.length - successPhones }
}

/** As `sendBatch`, for a user who waits: too small a balance is refused before anything is sent. */
export function sendAsked(...[db, message, recipients, variables]: Parameters<typeof sendBatch>) {
  if (recipients.length === 0) refuse('请选择客户')
  checkBalance(db, costOf(message, recipients, variables))
  return sendBatch(db, message, recipients, variables)
}
