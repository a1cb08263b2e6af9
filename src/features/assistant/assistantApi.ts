/*
 * Makes the assistant's requests and turns the replies into the types that the rest of the feature
 * uses. Chat goes to the cloud server by full address, while settings, lists and selling points
 * use bare paths. How a failure ends depends on the call: published tips and pictures fall back to
 * something empty, history gives undefined, and an unusable list throws. The company's industry is
 * kept as JSON text under one key, which reading and saving share.
 */
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import {
  accepted,
  diraServices,
  type Envelope,
  ifAccepted,
  isRequestFailure,
  pageOf,
  RequestError,
  type RowsPage,
  unlessFailed,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { parseJson } from '@/foundation/core/text/texts'
import { getGoodsMedia } from '@/domain/goods/api/media'
import { picturesOf } from '@/domain/goods/rules/draft/mediaList'
import type { MediaItem } from '@/domain/goods/types'
import type {
  AiQuestion,
  AssistantDocument,
  AssistantTabId,
  ClientSubject,
  GoodsSubject,
  HistoryRow,
  IndustryConfig,
} from './assistantTypes'

const onCloud = (path: string) => ServerConfig.cloudServer + path

/** The assistant works on without what the maker publishes for it. */
export async function getDmsIMAssistantConfigs(): Promise<AssistantDocument> {
  // A failed read and an empty list both end as an empty object, whose optional fields can be read
  // without a further check.
  const documents = await unlessFailed(getDmsDocument<AssistantDocument[]>('aiAssistantTip'))
  return documents?.[0] ?? {}
}

/**
 * The caller awaits this and then loops over the texts of the events, parsing each one itself.
 */
export const openReplyStream = (question: AiQuestion) =>
  diraServices.fullPathEventStream(onCloud('/ths/zel/ai/aiChat.ac'), question)

/** The newest first; nothing when they could not be read. */
export async function getAiChatWindowInfo(
  appId: string,
  tabId: AssistantTabId,
): Promise<HistoryRow[] | undefined> {
  type Reply = Envelope<{ aiCallDtListContainer: { rows: HistoryRow[] } }>
  // The selling point tab asks for 10 rows, the other tabs for 50.
  const reply = await unlessFailed(
    diraServices.fullPathHttpPost<Reply>(
      onCloud('/ths/zel/ai/getAiChatWindowInfo.ac'),
      { pageSize: tabId === 'IMSellPoint' ? 10 : 50, appId },
      { ignoreError: true },
    ),
  )
  const sent = ifAccepted(reply)
  // Undefined says that the history could not be read, an empty list that there is none; callers
  // can tell the two apart.
  if (!sent) return undefined
  // Defaults for fields that HistoryRow requires; status 1 is ReplyStatus.done.
  const blank = { status: 1, beautifyQuery: '', rawReply: '' }
  return (sent.aiCallDtListContainer?.rows ?? []).map((row) => filled<HistoryRow>(blank, row))
}

const INDUSTRY_KEY = 'assistantIndustryConfig'

/** What the company has chosen. */
export async function getIndustryConfig(): Promise<IndustryConfig> {
  type Reply = Envelope<{ configValue: string }>
  const path = '/admin/system/companyConfig/getCompanyConfigByKey.ac'
  const reply = await diraServices.postEncode<Reply>(
    path,
    {},
    { params: { configKey: INDUSTRY_KEY } },
  )
  // The value is JSON text inside the envelope. A company without a stored choice gets an empty
  // object, which useIndustry takes as not having chosen yet.
  return (parseJson(accepted(reply)?.configValue) as IndustryConfig | null | undefined) ?? {}
}

export async function saveIndustryConfig(chosen: IndustryConfig): Promise<void> {
  // The path takes a list of settings, so the single one is wrapped. Its value must be text:
  // industry 1 with category 23 is sent as {"assistantIndustryId":1,"industryId":23} in a string.
  const item = { configKey: INDUSTRY_KEY, configValue: JSON.stringify(chosen) }
  const path = '/admin/system/companyConfig/saveCompanyConfigList.ac'
  accepted(await diraServices.post<Envelope>(path, [item]))
}

const NO_LIST = '获取列表失败'

async function readPage<Row extends object>(path: string, form: object, blank: Row) {
  const reply = await diraServices.postEncode<RowsPage<Row>>(path, withoutEmptyFields(form))
  // A reply that carries rows is already the page; one without them goes through the refusal
  // check, which may yield the page instead.
  const page = reply.rows ? reply : unlessRefused(reply, NO_LIST)
  // An empty array is truthy, so a search without hits is a normal page; only missing rows lead to
  // the error below.
  if (page.rows) return pageOf(page, (row) => filled(blank, row))
  throw new RequestError('refused', { body: reply, message: NO_LIST })
}

export function getClientList(page: number, searchKey: string, filters: object) {
  // One search word is sent under three fields, so the user need not say whether it is a name or a
  // number.
  const words = { clientName: searchKey, cellphone: searchKey, clientNamePy: searchKey }
  // Filters are spread last, so one with the same field name replaces the search word or the page.
  const form = { page, ...words, ...filters }
  return readPage<ClientSubject>('/admin/inner/client/clientListJSON.ac', form, { clientName: '' })
}

export function getGoodsList(page: number, searchKey: string, filters: object) {
  const names = { goodsSn: searchKey, name: searchKey }
  const codes = { barCode: searchKey, skuBarCode: searchKey, skuSn: searchKey }
  // The same word goes out under five fields here, and the filters again have the last say.
  const form = { page, ...names, ...codes, ...filters }
  const blank = { name: '', goodsSn: '' }
  return readPage<GoodsSubject>('/admin/inner/goods/goodsListJSON.ac', form, blank)
}

/** Goods whose pictures cannot be read count as goods without any. */
export async function getImgList(goodsId: number): Promise<MediaItem[]> {
  try {
    return picturesOf(await getGoodsMedia(goodsId))
  } catch (error) {
    // Errors other than failed requests are passed on, so that a programming mistake does not look
    // like goods without pictures.
    if (!isRequestFailure(error)) throw error
    return []
  }
}

export async function saveSellPoint(goodsSn: string, sellPoint: string): Promise<void> {
  const path = '/admin/inner/goods/updateGoodsExtra.ac'
  accepted(await diraServices.post<Envelope>(path, { goodsSn, sellPoint }))
}
