/** A picture at the corner of one shortcut, while an activity runs. */
export interface ActivityIcon {
  isShow?: boolean
  beginTime?: string
  endTime?: string
  iconUrl?: string
  menuName?: string
}

/** The users' QQ group, to which the newcomer's guide invites. */
export interface Instruction {
  mainInstructionQ?: string
  idKey?: string
  url?: string
}

export interface MicroMallOverview {
  unConfirmedOrderNumber?: number | null
  unSaleOrderNumber?: number | null
  orderAmount?: number | null
  orderNumber?: number | null
}

export interface CrowdRow {
  type?: number | null
  clientCount?: number | null
}

export interface IndicatorRow {
  type?: number | null
  value?: number | null
}

export interface HotSaleRow {
  goodsId: number
  goodsSn: string
  goodsName?: string
  imgUrl?: string
  /** In main units. */
  quantity?: number
}

export interface HelpItem {
  id?: number | string
  title?: string
  summary?: string
  url?: string
}

/** A scan that gives exactly `keyValue` opens that link. */
export interface ScanEntry {
  keyValue: string
  linkType: string
  itemTitle?: string
}
