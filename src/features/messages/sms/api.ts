import { readDocument } from '@/foundation/core/commonDataInterface/remoteDocuments'
import {
  accepted,
  type Envelope,
  type RequestOptions,
  RequestError,
  type SaveTicket,
  StatusCode,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { type Optional, post, postEncode } from './smsServer'
import type {
  BatchOutcome,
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

const NO_ACCOUNT: SmsAccount = {
  signName: '',
  alertRemainTimes: 0,
  emergencyMobile: '',
  remainTimes: 0,
}

const askForAccount = (options?: RequestOptions) =>
  postEncode<Optional<SmsAccount>>('/push/mss/sms/zel/getSmsAccountInfo.ac', {}, options)

/** Blank for a company that has none yet. */
export const getSmsAccountInfo = async () => filled(NO_ACCOUNT, (await askForAccount()).object)

/** Nothing when the reply does not tell. */
export async function getRemainTimes(): Promise<number | undefined> {
  const { object } = await askForAccount({ ignoreError: true })
  return object?.remainTimes ?? undefined
}

export async function saveSmsAccount(account: SmsAccount): Promise<SmsAccount> {
  const { alertRemainTimes, emergencyMobile, signName } = account
  const saved = accepted(
    await postEncode<Optional<SmsAccount>>('/push/mss/sms/zel/saveSmsAccountInfo.ac', {
      ...{ alertRemainTimes, emergencyMobile, signName },
    }),
    '保存失败',
  )
  return filled(account, saved)
}

// Modules, categories and templates

/** The modules, categories and variables that the service has for all companies. */
export async function getVariateList(): Promise<SmsDocument> {
  const path = '/res/business/download/zel/smsConfig/smsConfigZel2_5_8.json'
  const sent = await readDocument<Sent<SmsDocument> | null>(ServerConfig.cdnServer + path)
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
  const { object } = await post<Optional<UserCategory[]>>(
    '/push/mss/sms/v2/zel/userCategoryListJSON.ac',
    {},
  )
  return (object ?? []).map(toUserCategory)
}

const toUserCategory = (sent: Sent<UserCategory>) =>
  filled<UserCategory>(
    { categoryId: 0, moduleId: 0, isOpen: 0, sendCondition: '', templateId: null },
    sent,
  )

const toTemplate = (sent: Sent<SmsTemplate>) =>
  filled<SmsTemplate>(
    {
      ...{ id: 0, templateId: 0, name: '', templateContent: '' },
      ...{ accountId: '', categoryId: 0, moduleId: 0 },
    },
    sent,
  )

export async function getUserCategory(
  category: { categoryId: number | string; moduleId: number | string },
  options?: RequestOptions,
): Promise<CategorySettings> {
  const { categoryId, moduleId } = category
  const reply = await post<Optional<CategorySettings>>(
    '/push/mss/sms/v2/zel/getUserCategory.ac',
    { categoryId, moduleId },
    options,
  )
  const settings = accepted(reply)
  return {
    category: settings?.category ? toUserCategory(settings.category) : null,
    usingTemplate: settings?.usingTemplate ? toTemplate(settings.usingTemplate) : null,
  }
}

export async function saveUserCategory(category: Omit<UserCategory, 'templateId'>) {
  const { categoryId, moduleId, isOpen, sendCondition } = category
  const body = { categoryId, moduleId, isOpen, sendCondition }
  const reply = await post<Optional<UserCategory>>('/push/mss/sms/v2/zel/saveUserCategory.ac', body)
  return filled(toUserCategory(body), accepted(reply, '保存失败'))
}

export async function getTemplates(categoryId: number, moduleId: number) {
  const reply = await post<Optional<SmsTemplateList>>(
    '/push/mss/sms/v2/zel/selectTemplateList.ac',
    {
      categoryId,
      moduleId,
    },
  )
  const list = reply.object?.templateList
  if (!list) throw new RequestError('refused', { message: '该分类下无模板信息，请新增' })
  return { templateList: list.map(toTemplate), sysAccountId: reply.object?.sysAccountId ?? '' }
}

type TemplateUse = Pick<SmsTemplate, 'templateId' | 'categoryId' | 'moduleId'>

/** Here `object` says whether it worked, whatever the status code. */
export async function changeUsingState({ templateId, categoryId, moduleId }: TemplateUse) {
  const reply = await post<Envelope<boolean | null>>('/push/mss/sms/v2/zel/changeUsingState.ac', {
    ...{ templateId, categoryId, moduleId },
  })
  if (reply.object) return
  throw new RequestError('refused', { message: reply.content || '更换失败' })
}

export async function templateNameExists(
  categoryId: number,
  moduleId: number,
  templateName: string,
): Promise<boolean> {
  const body = { categoryId, moduleId, templateName }
  const reply = await post<Envelope<boolean | null>>(
    '/push/mss/sms/v2/zel/getExistTemplateByName.ac',
    body,
  )
  return reply.statusCode === StatusCode.success && !!reply.object
}

export async function deleteTemplate(template: TemplateUse & Pick<SmsTemplate, 'id'>) {
  const { templateId, categoryId, moduleId, id } = template
  const reply = await post<Envelope>('/push/mss/sms/v2/zel/deleteCategoryTemplate.ac', {
    ...{ templateId, categoryId, moduleId, id },
  })
  accepted(reply, '删除失败')
  return reply.content || '删除成功'
}

type SavedTemplate = Omit<TemplateUse, 'templateId'> &
  Pick<SmsTemplate, 'name' | 'templateContent'> & { templateId?: number }

export async function saveTemplate(template: SavedTemplate, ticket: SaveTicket) {
  const path = '/push/mss/sms/v2/zel/saveOrUpdateTemplate.ac'
  const saved = accepted(await post<Optional<SmsTemplate>>(path, template, { ticket }), '保存失败')
  return toTemplate({ ...template, ...saved })
}

// Messages by hand, and the messages of the older service

export async function getOwnTemplates(): Promise<OwnTemplate[]> {
  const path = '/push/mss/sms/zel/checkAndGetUserTemplate.ac'
  return (accepted(await postEncode<Optional<OwnTemplate[]>>(path)) ?? []).map((sent) =>
    filled<OwnTemplate>({ templateId: 0, name: '', templateContent: '' }, sent),
  )
}

export async function applyForSmTemplate(name: string, templateContent: string): Promise<void> {
  const path = '/push/mss/sms/zel/applyForSmTemplate.ac'
  accepted(await postEncode<Envelope>(path, { name, templateContent }), '申请失败')
}

export async function sendSmBatch(
  templateId: number,
  recipients: SmsRecipient[],
  ticket: SaveTicket,
): Promise<BatchOutcome & { content: string }> {
  const reply = await post<Optional<BatchOutcome>>('/push/mss/sms/zel/sendSmBatch.ac', recipients, {
    params: { templateId },
    ticket,
  })
  const outcome = filled({ successPhones: 0, failPhones: 0 }, accepted(reply, '发送失败'))
  return { ...outcome, content: reply.content ?? '' }
}

export async function getSmConfigList(): Promise<SmsConfig[]> {
  const { object } = await postEncode<Optional<SmsConfig[]>>('/push/mss/sms/zel/getSmConfigList.ac')
  return (object ?? []).map((sent) =>
    filled<SmsConfig>(
      { id: 0, category: '', type: '', name: '', state: 0, templateContent: '' },
      sent,
    ),
  )
}

export async function setSmConfig(templateId: number, state: 0 | 1): Promise<void> {
  accepted(await postEncode<Envelope>('/push/mss/sms/zel/setSmConfig.ac', { templateId, state }))
}
