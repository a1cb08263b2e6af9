import { readDocument } from '@/foundation/core/commonDataInterface/remoteDocuments'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RequestOptions,
  RequestError,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { SmsClient } from '@/features/clients/pickers/smsClients'
import type { ClientRowReply } from '@/features/clients/types'
import type {
  BatchOutcome,
  Campaign,
  CategorySettings,
  OwnTemplate,
  SmsAccount,
  SmsBill,
  SmsBillCount,
  SmsBillDetail,
  SmsConfig,
  SmsDocument,
  SmsPlan,
  SmsRecipient,
  SmsTemplate,
  SmsTemplateList,
  UserCategory,
} from './types'

const post = <Reply>(path: string, body?: object, options?: RequestOptions) =>
  diraServices.fullPathHttpPost<Reply>(ServerConfig.cloudServer + path, body, options)

const postEncode = <Reply>(path: string, form?: object, options?: RequestOptions) =>
  diraServices.fullPathPostEncode<Reply>(ServerConfig.cloudServer + path, form, options)

type Optional<Payload> = Envelope<Sent<Payload> | null | undefined>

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

// Campaigns and what became of them

const toClient = ({ id, clientId, clientName, cellphone }: Sent<ClientRowReply>): SmsClient => ({
  id: id ?? clientId ?? 0,
  clientName: clientName ?? '',
  cellphone: cellphone ?? '',
})

export interface RecipientQuery {
  clientName: string
  clientItem: number | ''
  isShopMember: number | ''
}

export async function getClientPage(page: number, query: RecipientQuery) {
  const reply = await diraServices.postEncode<Partial<RowsPage<Sent<ClientRowReply>>>>(
    '/admin/inner/client/clientListConfigPageSizeJSON.ac',
    { ...query, page, maxPageSize: 15, status: 1 },
  )
  return pageOf(unlessRefused(reply), toClient)
}

export async function getClientsOfItems(clientItemIds: number[]): Promise<SmsClient[]> {
  const reply = await diraServices.post<Optional<{ clients: ClientRowReply[] }>>(
    '/admin/inner/client/getClientByClientItems.ac',
    { clientItemIds },
  )
  return (accepted(reply)?.clients ?? []).map(toClient)
}

/** The numbers that had a message within so many days. */
export const getRecentPhones = (dayNum: number): Promise<string[]> =>
  allPages(async (page) => {
    type Recent = Optional<{ list: { targetCellphone: string }[] }> & { total?: number | null }
    const path = '/push/mss/sms/zel/getRecentSmClientPhone.ac'
    const reply = await post<Recent>(path, undefined, { params: { page, dayNum } })
    const rows = reply.object?.list?.map(({ targetCellphone }) => targetCellphone ?? '') ?? []
    return { rows, total: reply.total ?? 0 }
  })

export async function batchSendSms(campaign: Campaign, ticket: SaveTicket): Promise<void> {
  accepted(
    await post<Envelope>('/push/mss/sms/v2/zel/batchSendSms.ac', campaign, { ticket }),
    '发送失败',
  )
}

/** The ends are ISO texts until the user picks them, and then milliseconds. */
export interface BillQuery {
  templateName: string
  moduleId?: number | ''
  categoryId?: number | ''
  beginTime: string | number
  endTime: string | number
  clientItem?: number | ''
  clientId?: number | ''
  sendState?: number | ''
}

const isGiven = (value: unknown) => value !== undefined && value !== ''

const NO_COUNTS: SmsBillCount = { successCount: 0, failCount: 0, smsCount: 0 }

export async function getSmsSendBillCount(
  period: Pick<BillQuery, 'beginTime' | 'endTime'>,
): Promise<SmsBillCount> {
  const { object } = await post<Optional<SmsBillCount>>(
    '/push/mss/sms/v2/zel/getSmsSendBillCount.ac',
    {
      ...period,
      ...{ categoryId: '', clientId: '', clientItem: '', moduleId: '', nd: '', sendState: '' },
      ...{ sidx: '', targetCellphone: '', templateName: '' },
    },
  )
  return filled(NO_COUNTS, object)
}

export async function getSmsBill(page: number, query: BillQuery) {
  const isSearch = [query.clientItem, query.sendState, query.clientId].some(isGiven)
  const path = isSearch
    ? '/push/mss/sms/v2/zel/getSmsBillForSearch.ac'
    : '/push/mss/sms/v2/zel/getSmsBill.ac'
  const reply = await post<Optional<RowsPage<SmsBill>>>(path, query, { params: { page } })
  return pageOf(accepted(reply), (row) =>
    filled<SmsBill>(
      {
        ...{ batchId: 0, createTime: 0, templateName: '', templateContent: '', categoryId: null },
        ...NO_COUNTS,
      },
      row as Sent<SmsBill>,
    ),
  )
}

export async function getSchedulePlan(page: number, query: BillQuery) {
  const path = '/push/mss/sms/v2/zel/getSchedulePlan.ac'
  const reply = await post<Optional<RowsPage<SmsPlan>>>(path, query, { params: { page } })
  return pageOf(accepted(reply), (row) =>
    filled<SmsPlan>(
      {
        ...{ id: 0, createTime: 0, scheduleTime: 0, templateName: '', templateContent: '' },
        clientCount: 0,
      },
      row as Sent<SmsPlan>,
    ),
  )
}

export async function cancelSchedulePlan(id: number): Promise<string> {
  const reply = await post<Envelope>('/push/mss/sms/v2/zel/cancelSchedulePlan.ac', { id })
  accepted(reply, '取消失败')
  return reply.content || '取消成功'
}

/** `state` is 1 for what has arrived, 0 for what has not, and empty for both. */
export async function getSmsBillDetail(page: number, batchId: number, state: number | '') {
  const path = '/push/mss/sms/zel/getSmsBillDetail.ac'
  const reply = await postEncode<Optional<RowsPage<SmsBillDetail>>>(path, { batchId, state, page })
  return pageOf(accepted(reply), (row) =>
    filled<SmsBillDetail>(
      {
        ...{ id: 0, createTime: 0, targetName: '', targetCellphone: '' },
        ...{ content: '', state: 0, failReason: '' },
      },
      row as Sent<SmsBillDetail>,
    ),
  )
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
