export type AssistantTabId =
  'IMAssistant' | 'IMShortVideo' | 'IMMarketingPlan' | 'IMCustomer' | 'IMSellPoint'

/** A suggested question. */
export interface AssistantTip {
  /** The short name under which it is offered. */
  key: string
  value: string
  /** A newer wording, which is asked in place of `value`. */
  valueV2?: string
  defaultGuideType?: string
}

/** A help page or a video, offered above a tab's conversation. */
export interface TopTip {
  text: string
  link: string
  openLinkType?: string
  iframeTitle?: string
  /** The cover of a video. */
  phoneUrl?: string
}

export interface AssistantVideo {
  id: number
  name: string
  videoLink: string
  phoneUrl?: string
}

export interface TabTips {
  id: AssistantTabId
  /** False: the tab is shown, but not open yet. */
  canClick?: boolean
  topTip?: TopTip
  beforeIMTips?: AssistantTip[]
  afterIMTips?: AssistantTip[]
  videos?: AssistantVideo[]
}

export interface AssistantIndustry {
  id: number
  name: string
  /** Its categories. */
  industryList: { id: number; name: string }[]
}

/** What the maker publishes for the assistant, as the first item of a list. */
export interface AssistantDocument {
  assistantIndustryConfig?: AssistantIndustry[]
  industryTips?: { assistantIndustryId: number; tabs: TabTips[] }[]
}

/** The ids of the industry and the category that the company has chosen. */
export interface IndustryConfig {
  assistantIndustryId?: number
  industryId?: number
}

/** The goods item and its picture that a selling point is about. */
export interface AskedGoods {
  businessId?: number
  goodsSn?: string
  name?: string
  /** The first one counts. */
  urlList?: string[]
}

export interface AskedClient {
  clientId?: number
  clientName?: string
}

export interface AiQuestion extends AskedGoods, AskedClient, IndustryConfig {
  /** The tab's application in the cloud. */
  appId: string
  query: string
  /** The question as the conversation shows it. */
  beautifyQuery: string
  defaultGuideType?: string
  /** The conversation that it continues. */
  taskId?: string
}

export const ReplyStatus = { failed: -1, running: 0, done: 1 } as const

/** One event of a reply's stream. */
export interface ReplyEvent {
  statusCode: number
  object?: {
    /** The next piece, or why the question was refused. */
    reply?: string | null
    status?: number | null
    taskId?: string | null
    /** The question as the cloud has rewritten it. */
    query?: string | null
    error?: string | null
    aiCallDtVO?: { rawReply?: string | null } | null
  } | null
}

export interface HistoryRow extends AskedGoods, AskedClient {
  id?: number
  status: number
  beautifyQuery: string
  rawReply: string
}

export interface ReplyCard {
  /** What has been typed of it so far. */
  content_excerpt: string
  /** All of it. */
  tem_content_excerpt: string
}

export interface AiChatMessage extends AskedGoods, AskedClient {
  isQuery: boolean
  text: string
  /** 0: it failed. */
  status?: number
  /** Nothing of the reply has arrived yet. */
  isLoading?: boolean
  /** Says before the cards what they are about. */
  title?: string
  list: ReplyCard[]
}

/** A client to write to, as the picker lists her. */
export interface ClientSubject {
  clientId?: number
  clientName: string
  /** Milliseconds, as text where the back end likes. */
  lastBusinessTime?: number | string
}

/** A goods item to write about. */
export interface GoodsSubject {
  goodId?: number
  name: string
  goodsSn: string
  /** Its main picture. */
  imagine?: string
}
