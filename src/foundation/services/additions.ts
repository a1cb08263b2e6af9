import type { ParserWords } from './address/parseAddress'
import type { PictureAttachment } from './attachments/types'
import type { ContactImport } from './contactImport/types'
import type { FrameActions } from './links/frameMessages'
import type { PushListener } from './push/types'
import type { OfficialAccountPopups } from './sharing/officialAccount'

export interface FramedPage {
  title?: string
  currentUrl: string
  /** What a share of the page shows beside its title. */
  description?: string
  shareImgUrl?: string
  /** What the page may ask of its opener, as long as the frame shows that page's own site. */
  actions?: FrameActions
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.scaner': Record<string, never>
    'eventmenu.saleUploadPicture': PictureAttachment
    'eventmenu.pickFromContact': { type?: ContactImport['type'] }
    'eventmenu.commonIFrame': FramedPage
    'eventmenu.subCommonIFrame': FramedPage
    'eventmenu.businessCommunity': FramedPage
  }
}

declare module '@/foundation/platform/events' {
  interface AppEvents {
    /** The list of conversations is out of date. */
    openIMReceivedMessageList: undefined
    /** A message for the conversation that is open. */
    openIMReceivedChartList: Record<string, unknown>
    /** A push has brought a new float for the home screen. */
    jpushActivityFloat: undefined
    /** The in-app browser was closed: the user may have authorised the waybill network in it. */
    REFRESHER_AUTH_CAI_NIAO_STATE: undefined
  }
}

declare module '@/foundation/core/serverConfig' {
  interface CommonConfig {
    businessCommunity?: { openType?: number; openLink?: string; title?: string }
    mainMenuConfig?: { value: string; isShow?: boolean; url?: string; title?: string }[]
    /** The latest version that the app stores named below have approved. */
    aiAssistantVersionVerify?: string
    aiAssistantChannelVerify?: string[]
    intelligenceClipBoardPaste?: ParserWords
    /** A published form of the micro-shop's link, with "zelCid" and perhaps "isSalerId" in it. */
    zsmLinkRule?: { isZsmLinkRule?: boolean; baseZsmUrl: string }
  }
}

declare module '@/foundation/platform/rooms' {
  interface Room {
    officialAccountPopups?: (() => Promise<OfficialAccountPopups>)[]
    pushListeners?: PushListener[]
    contactImports?: ContactImport[]
  }
}
