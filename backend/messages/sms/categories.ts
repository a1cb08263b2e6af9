/*
 * Manages the templates of each category and the settings that decide what is sent on an occasion.
 * A category points to the template it uses through templateId, and must have one before
 * saveUserCategory opens it. Lookups go through findTemplate and findCategory, which refuse an
 * unknown id, so the handlers go on with a row in hand. Changes and deletions pass ownTemplate as
 * well, which keeps system templates as they are. The invitation to try the service is a single
 * flag that is read, declined or accepted here.
 */
import type { SendCondition, SmsTemplate, UserCategory } from '@/features/messages/sms/types'
import { endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { OCCASIONS } from './schema'
import { accountOf, contentOf, wholeText } from './sending'

const SYSTEM = 'system'
const FORBIDDEN = /[${}[\]【】]/

interface TemplateRow {
  templateId: number
  categoryId: number
  moduleId: number
  isSystem: number
  name: string
  content: string
}

/**
 * The accountId tells system templates from the company's own. selectTemplateList sends the same
 * SYSTEM value as sysAccountId, so the receiver can compare the two.
 */
const toTemplate = (db: Database, row: TemplateRow): SmsTemplate => ({
  id: row.templateId,
  templateId: row.templateId,
  name: row.name,
  templateContent: wholeText(db, row.content),
  accountId: row.isSystem ? SYSTEM : 'company',
  categoryId: row.categoryId,
  moduleId: row.moduleId,
})

/**
 * Looks in all templates, whatever their category, because sending by hand and campaigns use it
 * too.
 */
export const findTemplate = (db: Database, templateId: number | undefined) =>
  db.get<TemplateRow>('SELECT * FROM smsTemplates WHERE templateId = ?', templateId) ??
  refuse('短信模板不存在')

function ownTemplate(db: Database, templateId: number) {
  const template = findTemplate(db, templateId)
  return template.isSystem ? refuse('该模板为系统模板') : template
}

type StoredCategory = Required<UserCategory>

const findCategory = (db: Database, categoryId: number | undefined) =>
  db.get<StoredCategory>('SELECT * FROM smsCategories WHERE categoryId = ?', categoryId) ??
  refuse('短信分类不存在')

/**
 * Names are unique within a category, not across them. When a template is edited, its own id is
 * passed as except so that it does not clash with itself; the default 0 excludes nothing, since
 * ids start at 1.
 */
const nameIsTaken = (db: Database, categoryId: number, name: string, except = 0) =>
  Boolean(
    db.value(
      'SELECT 1 FROM smsTemplates WHERE categoryId = ? AND name = ? AND templateId != ?',
      categoryId,
      name,
      except,
    ),
  )

function checkContent(db: Database, content: string): void {
  if (!content.trim()) refuse('请填写短信模板')
  if (FORBIDDEN.test(content)) refuse('模板内容不能含有特殊字符$[]{}【】')
  // The signature takes its length from the 128 characters: with a signature of 4 there are 124
  // left, and without an account all 128.
  const most = 128 - (accountOf(db)?.signName.length ?? 0)
  // A numeric entity counts as two characters, however many digits it has. &#128512; is 9
  // characters long but counts as 2, so 122 plain characters and one such entity just fit into
  // 124.
  if (content.replace(/&#\d+;/g, '**').length > most) refuse(`模板内容不能超过${most}个字`)
}

type SavedTemplate = Partial<
  Pick<SmsTemplate, 'templateId' | 'categoryId' | 'moduleId' | 'name' | 'templateContent'>
>

const templateEndpoints = [
  endpoint('/push/mss/sms/v2/zel/selectTemplateList.ac', 'smConfigView', ({ db, input }) => {
    const sql = 'SELECT * FROM smsTemplates WHERE categoryId = ? ORDER BY templateId'
    const rows = db.all<TemplateRow>(sql, input.number('categoryId'))
    return ok({ templateList: rows.map((row) => toTemplate(db, row)), sysAccountId: SYSTEM })
  }),

  endpoint('/push/mss/sms/v2/zel/changeUsingState.ac', 'smConfigView', ({ db, input }) => {
    const { categoryId } = findCategory(db, input.number('categoryId'))
    const { templateId } = findTemplate(db, input.number('templateId'))
    db.run('UPDATE smsCategories SET templateId = ? WHERE categoryId = ?', templateId, categoryId)
    return ok(true)
  }),

  endpoint('/push/mss/sms/v2/zel/getExistTemplateByName.ac', 'smConfigView', ({ db, input }) =>
    ok(nameIsTaken(db, input.requiredNumber('categoryId'), input.text('templateName'))),
  ),

  endpoint('/push/mss/sms/v2/zel/deleteCategoryTemplate.ac', 'smConfigView', ({ db, input }) => {
    // A system template is refused here, before the DELETE. A category that used the deleted
    // template has its reference set to NULL by the foreign key in the schema.
    const { templateId } = ownTemplate(db, input.requiredNumber('templateId'))
    db.run('DELETE FROM smsTemplates WHERE templateId = ?', templateId)
    return ok(undefined, '删除成功')
  }),

  endpoint('/push/mss/sms/v2/zel/saveOrUpdateTemplate.ac', 'smConfigView', ({ db, input }) => {
    const sent = input.json<SavedTemplate>({
      templateId: 'number',
      categoryId: 'number',
      moduleId: 'number',
      name: 'text',
      templateContent: 'text',
    })
    const { categoryId, moduleId } = findCategory(db, sent.categoryId)
    const name = sent.name?.trim() || refuse('请输入模板名称')
    // The check and the storing both use what contentOf returns, so the limits apply to the stored
    // form and not to the text as sent.
    const content = contentOf(sent.templateContent ?? '')
    checkContent(db, content)
    if (nameIsTaken(db, categoryId, name, sent.templateId)) refuse('该模板名称已存在')
    // Holds the id of an existing template of the company, or a falsy value for a new one.
    // ownTemplate refuses an unknown id and a system template, so the UPDATE has a row to change.
    const changed = sent.templateId && ownTemplate(db, sent.templateId).templateId
    if (changed) {
      // An edit changes name and content; the template keeps its category and module.
      const sql = 'UPDATE smsTemplates SET name = ?, content = ? WHERE templateId = ?'
      db.run(sql, name, content, changed)
    }
    // A new template takes its moduleId from the stored category, not from the request, so the two
    // agree.
    const templateId = changed || db.insert('smsTemplates', { categoryId, moduleId, name, content })
    return ok(toTemplate(db, findTemplate(db, templateId)))
  }),
]

/**
 * Kept as text because the sendCondition column holds JSON as a string.
 */
const OPEN = JSON.stringify({ clientItems: 'all' } satisfies SendCondition)

/** What the company sends by itself, and the invitation to try it for nothing. */
const settingEndpoints = [
  endpoint('/push/mss/sms/v2/zel/userCategoryListJSON.ac', 'smConfigView', ({ db }) =>
    ok(db.all<UserCategory>('SELECT categoryId, moduleId, isOpen FROM smsCategories')),
  ),

  endpoint('/push/mss/sms/v2/zel/getUserCategory.ac', ({ db, input }) => {
    const category = findCategory(db, input.number('categoryId'))
    // A category without a template is a normal state and gives null, while an unknown category is
    // refused above.
    const usingTemplate = category.templateId
      ? toTemplate(db, findTemplate(db, category.templateId))
      : null
    return ok({ category, usingTemplate })
  }),

  endpoint('/push/mss/sms/v2/zel/saveUserCategory.ac', 'smConfigView', ({ db, input }) => {
    const sent = input.json<Partial<UserCategory>>({
      categoryId: 'number',
      moduleId: 'number',
      isOpen: 'number',
      sendCondition: 'text',
    })
    const stored = findCategory(db, sent.categoryId)
    const { categoryId, templateId } = stored
    if (sent.isOpen && !templateId) refuse('请先选择短信模板')
    if (sent.sendCondition) {
      // The parsed value is not kept; the column gets the text as it was sent.
      input.json<SendCondition>({ sendTime: 'text' }, 'sendCondition')
    }
    const sql = 'UPDATE smsCategories SET isOpen = ?, sendCondition = ? WHERE categoryId = ?'
    // What the request leaves out keeps its stored value, so switching a category off alone does
    // not lose its condition.
    const { isOpen = stored.isOpen, sendCondition = stored.sendCondition } = sent
    // Only 1 opens a category. A sent 2 passes the check above but is stored as closed.
    db.run(sql, Number(isOpen) === 1, sendCondition, categoryId)
    return ok(findCategory(db, categoryId))
  }),

  endpoint('/push/mss/sms/v2/zel/judgeSmartSmsIsOpenForWholesale.ac', ({ db, input }) => {
    const sql = 'SELECT * FROM smsCategories WHERE moduleId = ?'
    const category = db.all<UserCategory>(sql, input.number('moduleId'))
    // One open category is enough, and the reply then lists the closed ones of the module too. A
    // module without categories is refused, since some gives false for an empty list.
    if (!category.some(({ isOpen }) => isOpen)) refuse('智能短信未开启')
    return ok({ category })
  }),

  endpoint('/push/mss/sms/v2/zel/v2/invitationToTry.ac', ({ db }) =>
    ok(db.value<number>('SELECT isInvited FROM smsInvitation') === 1),
  ),
  endpoint('/push/mss/sms/v2/zel/v2/outInvitationToTry.ac', ({ db }) => {
    db.run('UPDATE smsInvitation SET isInvited = 0')
    return ok()
  }),
  endpoint('/push/mss/sms/v2/zel/saveUserCategoryForAllFreeSms.ac', ({ db }) => {
    // Accepting the offer opens three occasions and overwrites their conditions; returned sales
    // are left as they are. The invitation is then withdrawn, as when it is declined.
    const occasions = [OCCASIONS.sale, OCCASIONS.saleRevoked, OCCASIONS.newClient]
    for (const categoryId of occasions) {
      const sql = 'UPDATE smsCategories SET isOpen = 1, sendCondition = ? WHERE categoryId = ?'
      db.run(sql, OPEN, categoryId)
    }
    db.run('UPDATE smsInvitation SET isInvited = 0')
    return ok()
  }),
]

export const categoryEndpoints = [...templateEndpoints, ...settingEndpoints]
