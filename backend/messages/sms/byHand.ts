/*
 * Serves the SMS account, the switchable messages of smsConfigs and the sending of a chosen
 * template to a list of clients. Requests are brought into one recipient shape and end in
 * sendAsked, which reports how many numbers succeeded and failed. Sending by type looks up a
 * switched-on row of smsConfigs, while batches take their text from smsTemplates through
 * findTemplate. Endpoints without a named right are open to narrower checks inside the handler, as
 * requireSender does for coupon senders.
 */
import type {
  OwnTemplate,
  SmsAccount,
  SmsConfig,
  SmsRecipient,
} from '@/features/messages/sms/types'
import { endpoint, requireRight, type User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { findTemplate } from './categories'
import { accountOf, sendAsked, wholeText } from './sending'

const MOST_PER_BATCH = 300
const RECIPIENT = { clientId: 'number', targetCellphone: 'text', targetName: 'text' } as const

/**
 * Fills the gaps so that sendAsked gets complete records: a missing client becomes 0, a missing
 * number or name an empty text.
 */
const toRecipient = (sent: Partial<SmsRecipient>): SmsRecipient => ({
  clientId: sent.clientId ?? 0,
  targetCellphone: sent.targetCellphone ?? '',
  targetName: sent.targetName ?? '',
})

/** Sends a template that is not tied to an occasion. */
function sendByHand(
  db: Database,
  templateId: number,
  sent: Partial<SmsRecipient>[],
  variables?: Record<string, string>,
) {
  // findTemplate refuses an unknown id, so nothing is sent without a template. The message is
  // passed on without categoryId and moduleId, unlike that of a campaign.
  const { name: templateName, content } = findTemplate(db, templateId)
  const { successPhones, failPhones } = sendAsked(
    db,
    { templateName, content },
    sent.map(toRecipient),
    variables,
  )
  // Failed numbers do not refuse the batch; they are told in the success message. With 3 sent and
  // 1 failed it ends in 成功3条，失败1条, and with none failed the second half is left out.
  const failures = failPhones ? `，失败${failPhones}条` : ''
  return ok({ successPhones, failPhones }, `短信已发送：成功${successPhones}条${failures}`)
}

/** Sends the message of a type that is switched on. */
function sendOfType(
  db: Database,
  type: string | undefined,
  recipient: SmsRecipient,
  variables?: Record<string, string | undefined>,
) {
  const sql = 'SELECT * FROM smsConfigs WHERE type = ? AND state = 1'
  const config = db.get<SmsConfig>(sql, type) ?? refuse('未开启该短信模块！')
  const message = { templateName: config.name, content: config.templateContent }
  const { failPhones } = sendAsked(db, message, [recipient], variables)
  // There is a single recipient here, so one failure means that the whole request failed and it is
  // refused, where sendByHand would report a count.
  if (failPhones) refuse('请输入正确的手机号码')
  return ok()
}

interface TypedRequest {
  type?: string
  targetName?: string
  cellphone?: string
  clientId?: number
  expName?: string
  expNo?: string
}

/** Who sends coupons by message sees what is left for it. */
function requireSender(user: User): void {
  // Either right is enough: the marketing right is demanded of users who lack smConfigView.
  if (!user.can('smConfigView')) requireRight(user, 'marketingManagementEdit')
}

const accountEndpoints = [
  endpoint('/push/mss/sms/zel/getSmsAccountInfo.ac', ({ db, user }) => {
    requireSender(user)
    return ok(accountOf(db))
  }),

  endpoint('/push/mss/sms/zel/saveSmsAccountInfo.ac', 'smConfigView', ({ db, input }) => {
    const signName = input.text('signName')
    // An empty signature skips the pattern and is accepted; any other needs 3 to 8 letters, digits
    // or Chinese characters.
    if (signName && !/^[A-Za-z\d\u4e00-\u9fa5]{3,8}$/.test(signName)) {
      refuse('签名请输入中文、字母、数字，长度为3到8个字')
    }
    // The balance is taken from the stored row, not from the request, and must be read before the
    // DELETE below removes that row. A company with 500 messages left still has 500 after changing
    // its signature, and a first save starts at 0.
    const account: SmsAccount = {
      signName,
      alertRemainTimes: input.requiredNumber('alertRemainTimes'),
      emergencyMobile: input.text('emergencyMobile'),
      remainTimes: accountOf(db)?.remainTimes ?? 0,
    }
    db.run('DELETE FROM smsAccount')
    db.insert('smsAccount', { ...account })
    return ok(account)
  }),
]

const configEndpoints = [
  endpoint('/push/mss/sms/zel/getSmConfigList.ac', ({ db }) =>
    ok(db.all<SmsConfig>('SELECT * FROM smsConfigs ORDER BY id')),
  ),
  endpoint('/push/mss/sms/zel/setSmConfig.ac', 'smConfigView', ({ db, input }) => {
    const sql = 'UPDATE smsConfigs SET state = ? WHERE id = ?'
    // The templateId of the request is the id of a row in smsConfigs here, not one in
    // smsTemplates.
    if (!db.run(sql, input.flag('state'), input.number('templateId'))) refuse('短信模板不存在')
    return ok()
  }),

  /** Tells a client that her goods have left the warehouse. */
  endpoint('/push/mss/sms/zel/sendSms.ac', 'storeOutOrderView', ({ db, input }) => {
    const shape = { type: 'text', targetName: 'text', cellphone: 'text' } as const
    const { type, targetName, cellphone } = input.json<TypedRequest>(shape, 'paramJson')
    // This request names no client, so the recipient carries clientId 0.
    return sendOfType(db, type, toRecipient({ targetName, targetCellphone: cellphone }))
  }),
  /** Tells a client who carries her goods. */
  endpoint('/push/mss/sms/zel/singleSendSms.ac', 'smConfigView', ({ db, input }) => {
    const { type, targetName, cellphone, clientId, expName, expNo } = input.json<TypedRequest>({
      type: 'text',
      targetName: 'text',
      cellphone: 'text',
      clientId: 'number',
      expName: 'text',
      expNo: 'text',
    })
    const recipient = toRecipient({ clientId, targetName, targetCellphone: cellphone })
    return sendOfType(db, type, recipient, { expName, expNo })
  }),
]

const batchEndpoints = [
  endpoint('/push/mss/sms/zel/checkAndGetUserTemplate.ac', ({ db }) =>
    ok(
      db
        .all<OwnTemplate>(
          `SELECT templateId, name, content AS templateContent FROM smsTemplates
           WHERE categoryId IS NULL ORDER BY templateId`,
        )
        .map((row) => ({ ...row, templateContent: wholeText(db, row.templateContent) })),
    ),
  ),
  endpoint('/push/mss/sms/zel/applyForSmTemplate.ac', 'smConfigView', ({ db, input }) => {
    const name = input.text('name') || refuse('请输入模板名称')
    const content = input.text('templateContent') || refuse('请填写短信模板')
    // No categoryId is given, so the column stays NULL, and that is what makes
    // checkAndGetUserTemplate list the new template.
    db.insert('smsTemplates', { name, content })
    return ok()
  }),
  endpoint('/push/mss/sms/zel/sendSmBatch.ac', 'smConfigView', ({ db, input }) => {
    const recipients = input.jsonList<Partial<SmsRecipient>>(RECIPIENT)
    // 300 recipients pass and 301 are refused, before the template is looked up.
    if (recipients.length > MOST_PER_BATCH) refuse(`每次最多发送${MOST_PER_BATCH}位客户`)
    return sendByHand(db, input.requiredNumber('templateId'), recipients)
  }),
  endpoint('/push/mss/sms/zel/sendSmBatchWithVariable.ac', ({ db, input, user }) => {
    requireSender(user)
    const { clientArr, variablesMap } = input.jsonWith<{
      clientArr: Partial<SmsRecipient>[]
      variablesMap: Record<string, string>
    }>({ clientArr: [RECIPIENT], variablesMap: {} }, 'clientArr')
    return sendByHand(db, input.requiredNumber('templateId'), clientArr, textsOf(variablesMap))
  }),
]

/**
 * Turns the values into text before they are used as variables: { a: 5, b: null } becomes { a:
 * '5', b: '' }, and a missing map becomes an empty one. The constant stands below the endpoint
 * that uses it, which works because the handler runs after the module has loaded.
 */
const textsOf = (variables?: Record<string, unknown> | null) =>
  Object.fromEntries(
    Object.entries(variables ?? {}).map(([name, value]) => [name, String(value ?? '')]),
  )

export const byHandEndpoints = [...accountEndpoints, ...configEndpoints, ...batchEndpoints]
