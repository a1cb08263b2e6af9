/*
 * Talks to the SMS service about the company's account, its categories and templates, and messages
 * sent by hand. Most functions post a request, check the reply's envelope and lay its object over
 * defaults, so that callers get whole values instead of nulls. The catalogue of modules and
 * variables is the exception: it is read as a document from the CDN. Nothing is kept here between
 * calls. Only saving the account reads first, to bring a colleague's changes together with the
 * user's.
 */
import { readDocument } from '@/foundation/core/commonDataInterface/remoteDocuments'
import {
  accepted,
  type Envelope,
  type RequestOptions,
  ifAccepted,
  objectOf,
  RequestError,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { keepBoth } from '@/foundation/platform'
import { post, postEncode } from './smsServer'
import type {
  CategorySettings,
  OwnTemplate,
  SmsAccount,
  SmsConfig,
  SmsDocument,
  SmsRecipient,
  SmsTemplate,
  SmsTemplateList,
  UserCategory,
} from './types'

// The account

const NO_ACCOUNT: SmsAccount = { signName: '', emergencyMobile: '' }

/**
 * Signature and balance come in the same reply, so getSmsAccountInfo and getRemainTimes share this
 * request and differ in how they treat a failure.
 */
const askForAccount = (options?: RequestOptions) =>
  postEncode<Envelope<SmsAccount>>('/push/mss/sms/zel/getSmsAccountInfo.ac', {}, options)

/** Blank for a company that has none yet. */
export const getSmsAccountInfo = async () =>
  filled(NO_ACCOUNT, unlessRefused(await askForAccount()).object)

/** Nothing when the reply does not tell. */
export async function getRemainTimes(): Promise<number | undefined> {
  const { object } = await askForAccount({ ignoreError: true })
  // A balance of 0 stays 0, and only null or a missing value becomes undefined. The difference
  // matters to smsTips, which warns of 0 but takes a missing balance as 1.
  return object?.remainTimes ?? undefined
}

/** A colleague may have changed the account since it was `opened`. */
export async function saveSmsAccount(
  opened: SmsAccount,
  edited: SmsAccount & { alertRemainTimes: number },
): Promise<SmsAccount> {
  // Read again right before the save, since `opened` may be old by now.
  const stored = await getSmsAccountInfo()
  // Where none is stored, the company's name was offered. That is no colleague's change.
  const known = { ...stored, signName: stored.signName || opened.signName }
  // Three versions go in: what is stored now, what the user started from, and what the user made
  // of it. With an empty stored name and "A" offered, `known` also says "A", so an edit to "B" is
  // the only change.
  const account = await keepBoth(known, opened, edited)
  // The stored account may lack the alert limit, and then the edited one is sent. A limit of 0 is
  // kept, as the default steps in for undefined only.
  const { alertRemainTimes = edited.alertRemainTimes, emergencyMobile, signName } = account
  const saved = accepted(
    await postEncode<Envelope<SmsAccount>>('/push/mss/sms/zel/saveSmsAccountInfo.ac', {
      alertRemainTimes,
      emergencyMobile,
      signName,
    }),
    '保存失败',
  )
  // Fields that the reply leaves out are taken from the account just sent.
  return filled<SmsAccount>(account, saved)
}

// Modules, categories and templates

/** The modules, categories and variables that the service has for all companies. */
export async function getVariateList(): Promise<SmsDocument> {
  const path = '/res/business/download/zel/smsConfig/smsConfigZel2_5_8.json'
  const sent = await readDocument<Sent<SmsDocument> | null>(ServerConfig.cdnServer + path)
  // A null document counts as an empty one, so its parts fall back to the empty lists and texts
  // below.
  const { keyWords, alert, module, variate } = sent ?? {}
  return {
    keyWords: filled<SmsDocument['keyWords']>({ sign: [], smsModule: [] }, keyWords),
    alert: filled({ sensitiveWords: '', varDes: '' }, alert),
    module: filled<SmsDocument['module']>(
      { smsModalList: [], smsCategoryList: [] },
      module as Sent<SmsDocument['module']>,
    ),
    variate: filled<SmsDocument['variate']>({ typeList: [], nameList: [] }, variate),
  }
}

/** Which categories the company has switched on. */
export async function getOpenStatusOfCategory(): Promise<UserCategory[]> {
  const { object } = await post<Envelope<UserCategory[]>>(
    '/push/mss/sms/v2/zel/userCategoryListJSON.ac',
    {},
  )
  return (object ?? []).map(toUserCategory)
}

/**
 * Gives no defaults, unlike toTemplate, so a category's fields may be missing and callers must
 * allow for that.
 */
const toUserCategory = (sent: Sent<UserCategory>) => filled<UserCategory>({}, sent)

const toTemplate = (sent: Sent<SmsTemplate>) =>
  filled<SmsTemplate>({ name: '', templateContent: '', accountId: '' }, sent)

export async function getUserCategory(
  category: { categoryId: number | string; moduleId: number | string },
  options?: RequestOptions,
): Promise<CategorySettings> {
  const { categoryId, moduleId } = category
  const reply = await post<Envelope<CategorySettings>>(
    '/push/mss/sms/v2/zel/getUserCategory.ac',
    { categoryId, moduleId },
    options,
  )
  // The two parts are looked at separately: a category may come without a template in use. Null
  // says that there is none, where a blank template would look like a real one.
  const settings = objectOf(reply)
  return {
    category: settings?.category ? toUserCategory(settings.category) : null,
    usingTemplate: settings?.usingTemplate ? toTemplate(settings.usingTemplate) : null,
  }
}

export async function saveUserCategory(category: Omit<UserCategory, 'templateId'>) {
  const { categoryId, moduleId, isOpen, sendCondition } = category
  // The fields are picked by name because a wider object, such as a whole UserCategory with its
  // templateId, also fits the parameter's type and would otherwise be sent along.
  const body = { categoryId, moduleId, isOpen, sendCondition }
  const reply = await post<Envelope<UserCategory>>('/push/mss/sms/v2/zel/saveUserCategory.ac', body)
  // The reply is laid over what was sent, so a sparse reply still gives a category with its ids
  // and its switch.
  return filled(toUserCategory(body), accepted(reply, '保存失败'))
}

export async function getTemplates(categoryId: number, moduleId: number) {
  const reply = await post<Envelope<SmsTemplateList>>(
    '/push/mss/sms/v2/zel/selectTemplateList.ac',
    {
      categoryId,
      moduleId,
    },
  )
  const list = reply.object?.templateList
  // Only a missing list is an error, with a text that asks for a new template. An empty list
  // passes and gives no templates.
  if (!list) throw new RequestError('refused', { message: '该分类下无模板信息，请新增' })
  return { templateList: list.map(toTemplate), sysAccountId: reply.object?.sysAccountId ?? '' }
}

type TemplateUse = Pick<SmsTemplate, 'templateId' | 'categoryId' | 'moduleId'>

/** Here `object` says whether it worked, whatever the status code. */
export async function changeUsingState({ templateId, categoryId, moduleId }: TemplateUse) {
  const reply = await post<Envelope<boolean>>('/push/mss/sms/v2/zel/changeUsingState.ac', {
    templateId,
    categoryId,
    moduleId,
  })
  if (reply.object) return
  // The service's own text comes first. The fallback also covers an empty text, as `||` passes
  // over it.
  throw new RequestError('refused', { message: reply.content || '更换失败' })
}

export async function templateNameExists(
  categoryId: number,
  moduleId: number,
  templateName: string,
): Promise<boolean> {
  const body = { categoryId, moduleId, templateName }
  const reply = await post<Envelope<boolean>>(
    '/push/mss/sms/v2/zel/getExistTemplateByName.ac',
    body,
  )
  // A null or missing answer counts as a name that is still free.
  return !!ifAccepted(reply)
}

/**
 * Takes the record's own `id` beside the templateId, which changeUsingState does without.
 */
export async function deleteTemplate(template: TemplateUse & Pick<SmsTemplate, 'id'>) {
  const { templateId, categoryId, moduleId, id } = template
  const reply = await post<Envelope>('/push/mss/sms/v2/zel/deleteCategoryTemplate.ac', {
    templateId,
    categoryId,
    moduleId,
    id,
  })
  // Must come before the return: the content of a refused reply would otherwise be shown as if the
  // template were gone.
  accepted(reply, '删除失败')
  return reply.content || '删除成功'
}

/**
 * A template that is not stored yet has no templateId, so it may be left out here.
 */
type SavedTemplate = Omit<TemplateUse, 'templateId'> &
  Pick<SmsTemplate, 'name' | 'templateContent'> & { templateId?: number }

export async function saveTemplate(template: SavedTemplate, ticket: SaveTicket) {
  const path = '/push/mss/sms/v2/zel/saveOrUpdateTemplate.ac'
  const saved = accepted(await post<Envelope<SmsTemplate>>(path, template, { ticket }), '保存失败')
  // The order matters: the reply's fields win, so a new template gets the id that the service gave
  // it. A null reply adds nothing, and the sent fields remain.
  return toTemplate({ ...template, ...saved })
}

// Messages by hand, and the messages of the older service

export async function getOwnTemplates(): Promise<OwnTemplate[]> {
  const path = '/push/mss/sms/zel/checkAndGetUserTemplate.ac'
  const sent = accepted(await postEncode<Envelope<OwnTemplate[]>>(path)) ?? []
  return sent.flatMap(({ templateId, name, templateContent }) =>
    // Nothing can be sent by a template that has no id.
    templateId ? { templateId, name: name ?? '', templateContent: templateContent ?? '' } : [],
  )
}

export async function applyForSmTemplate(
  template: Pick<SmsTemplate, 'name' | 'templateContent'>,
  ticket: SaveTicket,
): Promise<void> {
  // Only these two fields are sent, even if the caller passes a whole template.
  const { name, templateContent } = template
  const path = '/push/mss/sms/zel/applyForSmTemplate.ac'
  accepted(await postEncode<Envelope>(path, { name, templateContent }, { ticket }), '申请失败')
}

/** Gives what the service says to it. */
export async function sendSmBatch(
  templateId: number,
  recipients: SmsRecipient[],
  ticket: SaveTicket,
): Promise<string> {
  // The body is the bare list of recipients, so the templateId travels as a request parameter. The
  // list goes out in one request, as it comes. Nothing here splits it by MOST_PER_BATCH.
  const options = { params: { templateId }, ticket }
  const reply = await post<Envelope>('/push/mss/sms/zel/sendSmBatch.ac', recipients, options)
  accepted(reply, '发送失败')
  return reply.content ?? ''
}

export async function getSmConfigList(): Promise<SmsConfig[]> {
  const reply = await postEncode<Envelope<SmsConfig[]>>('/push/mss/sms/zel/getSmConfigList.ac')
  // No list means no messages. Texts that are missing from an entry become empty, so they can be
  // shown without a check.
  return (unlessRefused(reply).object ?? []).map((sent) =>
    filled<SmsConfig>({ category: '', type: '', name: '', templateContent: '' }, sent),
  )
}

/**
 * Gives nothing back, so a caller that holds the list from getSmConfigList has to update its own
 * copy.
 */
export async function setSmConfig(templateId: number, state: 0 | 1): Promise<void> {
  accepted(await postEncode<Envelope>('/push/mss/sms/zel/setSmConfig.ac', { templateId, state }))
}
