/*
 * Translates the rows of two chat services, the present one and a former one, into one shape of
 * content and conversation that the rest of the chat can use. Each service has its own pair of
 * converters, and both pairs share the reading of custom payloads, the time labels and the unread
 * counts. Previews and copied texts then depend on the kind of content alone, not on the service.
 * Fields of unexpected type become empty values, so one bad row does not spoil a list.
 */
import { formerPictures } from '@/foundation/core/domains'
import { isOwnServer } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { getChartTime } from '@/foundation/core/time/timeLabels'
import {
  type ChatContent,
  type ChatCustomPayload,
  type ChatGoods,
  type ChatMessage,
  type ChatPicture,
  CONTENT_TYPE,
  type Conversation,
  type FormerMessage,
  MESSAGETYPE,
  type ServiceMessage,
} from '../chat/types'

/** Pictures come over HTTPS, except from a server of ours that does not speak it. */
export function securedAddress(url: string): string {
  if (url.startsWith('//')) return `https:${url}`
  return isOwnServer(url) ? url : url.replace('http://', 'https://')
}

/**
 * Null, booleans and objects become an empty text, so "null" or "[object Object]" is not shown to
 * a user.
 */
const textOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/**
 * The flag must be exactly true; 1 or "true" leaves the number hidden.
 */
const goodsOf = (data: Record<string, unknown>): ChatGoods => ({
  goodsId: textOf(data.goodsId),
  goodsSn: textOf(data.goodsSn),
  isShowGoodsSn: data.isShowGoodsSn === true,
  name: textOf(data.name),
  imageUrl: textOf(data.imageUrl),
  originalPrice: textOf(data.originalPrice),
  retailPriceFactory: textOf(data.retailPriceFactory),
  specs: textOf(data.specs),
})

/** An order or a goods item that a customer has sent. Nothing for what cannot be read. */
function customContent(payload: unknown): ChatContent | undefined {
  if (!isRecord(payload)) return undefined
  const { extension, data: text } = payload as Partial<ChatCustomPayload>
  // The payload is an object by now, but its data is still a JSON text and needs a parse of its
  // own.
  const data = parseJson(typeof text === 'string' ? text : undefined)
  // An empty object counts as unreadable. One with other fields passes, so an order may end up
  // with an empty number.
  if (!isRecord(data) || Object.keys(data).length === 0) return undefined
  if (extension === MESSAGETYPE.COMMODITYDETAIL) return { kind: 'goods', goods: goodsOf(data) }
  if (extension !== MESSAGETYPE.ORDERDETAIL) return undefined
  return { kind: 'order', orderSn: textOf(data.orderSn) }
}

const PICTURE = '[图片]'
/** One that came without an address. */
const LOST_PICTURE: ChatContent = { kind: 'text', text: PICTURE }

/** The service has a picture in several sizes: the smallest serves the bubble. */
function pictureContent(sizes: ServiceMessage['pictureElem']): ChatContent | undefined {
  // Sizes without an address are dropped before sorting. One without a width counts as 0 and so
  // comes first. The filter makes a new array, so the sort does not reorder the message's own
  // data.
  const pictures = Object.values(sizes ?? {})
    .filter((picture): picture is ChatPicture => !!picture?.url)
    .sort((a, b) => (a.width ?? 0) - (b.width ?? 0))
  const [bubble] = pictures
  // With widths 720 and 198 the bubble gets 198 and the enlarged view 720; a single size serves
  // both. With none left the result is undefined, and the caller puts the placeholder text in its
  // place.
  return bubble && { kind: 'picture', bubble, enlarged: pictures[pictures.length - 1] ?? bubble }
}

const BUBBLE_WIDTH = 160

/** A wide picture of the older service as a thumbnail, which its picture host makes on the way. */
export function bubblePicture(
  picture: ChatPicture,
  { storage, processing }: typeof formerPictures,
): ChatPicture {
  const { url = '', width = 0, height = 0 } = picture
  // A missing width counts as 0 and returns here, so the division below cannot be by zero.
  if (width <= BUBBLE_WIDTH) return picture
  // A picture of 800 × 600 becomes 160 × 120.
  const size = { width: BUBBLE_WIDTH, height: Math.trunc((height / width) * BUBBLE_WIDTH) }
  // An address without "://" leaves this part empty. Nothing can be moved then, and only the size
  // changes.
  const [scheme = '', address = ''] = url.split('://')
  // The bucket is the first label of the host, or the first part of the path.
  const moved = address.startsWith(`${storage}/`)
    ? address.replace(`${storage}/`, '').replace('/imfiles', `.${processing}/imfiles`)
    : address.replace(`.${storage}/`, `.${processing}/`)
  // A picture from another host keeps its address and is merely shown smaller. The check for an
  // empty storage host is needed because the replacement above would then look for a bare "./" in
  // the address.
  if (!storage || moved === address) return { ...picture, ...size }
  const query = `?imageView2/1/w/${size.width}/h/${size.height}`
  return { ...size, url: `${scheme}://${moved}${query}` }
}

/**
 * Types other than picture and custom are taken as text, so a new kind of message shows its raw
 * content. A custom message that cannot be read gives undefined, whereas a picture without an
 * address still gives a placeholder.
 */
export function contentOfService(message: ServiceMessage): ChatContent | undefined {
  const { contentType, pictureElem } = message
  const content = textOf(message.content)
  if (contentType === CONTENT_TYPE.picture) return pictureContent(pictureElem) ?? LOST_PICTURE
  if (contentType === CONTENT_TYPE.custom) return customContent(parseJson(content))
  return { kind: 'text', text: content }
}

export function contentOfFormer({ type, payload }: FormerMessage): ChatContent | undefined {
  // Here the payload is already an object, while the present service sends it as a JSON text.
  if (type === 'TIMCustomElem') return customContent(payload)
  if (type !== 'TIMImageElem') return { kind: 'text', text: textOf(payload?.text) }
  // The bubble is made from the first size and the enlarged view from the third, or from the first
  // again if there are fewer than three.
  const [first, , third] = payload?.imageInfoArray ?? []
  if (!first?.imageUrl) return LOST_PICTURE
  const asPicture = ({ imageUrl: url, width, height }: typeof first) => ({ url, width, height })
  const bubble = bubblePicture(asPicture(first), formerPictures)
  return { kind: 'picture', bubble, enlarged: asPicture(third ?? first) }
}

/** In the list of conversations; a text may hold emojis. */
export function previewOf(content: ChatContent | undefined): string {
  if (!content) return ''
  if (content.kind === 'text') return content.text
  if (content.kind === 'picture') return PICTURE
  if (content.kind === 'goods') return content.goods.name
  // An empty number is returned as it is, so the label does not stand alone.
  return content.orderSn && `订单编号：${content.orderSn}`
}

/**
 * Goods are copied by number, although their preview shows the name. A picture gives an empty
 * text, but the placeholder for a lost one is a text and is copied as such.
 */
export function copyTextOf(content: ChatContent | undefined): string {
  if (content?.kind === 'text') return content.text
  if (content?.kind === 'goods') return content.goods.goodsSn
  return content?.kind === 'order' ? content.orderSn : ''
}

const PAUSE_MS = 300_000

/** The label of a message that follows `before`. The first of a page always has one. */
export const timeLabel = (createTime: number, before: number | undefined) =>
  before === undefined || createTime - before > PAUSE_MS
    ? getChartTime(createTime / 1000)
    : undefined

/** A page of the history, oldest first. */
export function shownPage(page: readonly ServiceMessage[], ownId: string): ChatMessage[] {
  // The labels depend on the order: with the newest first the differences would be negative and
  // only the first message would get a label. A message whose predecessor has no time is labelled
  // too.
  return page.map((message, index) => ({
    clientMsgID: message.clientMsgID ?? '',
    flow: message.sendID === ownId ? 'out' : 'in',
    createTime: message.createTime ?? 0,
    content: contentOfService(message),
    chartTime: timeLabel(message.createTime ?? 0, page[index - 1]?.createTime),
    sendState: message.status,
  }))
}

/** Nothing for a conversation whose messages were all deleted. */
const shortLabel = (seconds: number) => (seconds ? getChartTime(seconds, true) : '')

/**
 * Counts may come as text: "3" gives 3, and a missing or unreadable one gives 0, which keeps NaN
 * out of the total.
 */
const countOf = (unread: unknown) => parseInt(String(unread)) || 0

export function conversationOfService(sent: unknown): Conversation {
  const row = isRecord(sent) ? sent : {}
  // The latest message is a JSON text inside the row. If it is empty or unreadable, the
  // conversation is still listed, without content.
  const last = parseJson(typeof row.latestMsg === 'string' ? row.latestMsg : undefined)
  return {
    userID: String(row.userID ?? ''),
    conversationID: String(row.conversationID ?? ''),
    nick: String(row.showName ?? ''),
    content: isRecord(last) ? contentOfService(last) : undefined,
    chartTime: shortLabel(Number(row.latestMsgSendTime ?? 0) / 1000),
    unreadCount: countOf(row.unreadCount),
  }
}

export function conversationOfFormer(sent: unknown): Conversation {
  const row = isRecord(sent) ? sent : {}
  // The last message is an object here and its time is already in seconds, so it is not divided by
  // 1000 as above. An absent message becomes an empty text, which previews like no content.
  const last = isRecord(row.lastMessage) ? row.lastMessage : {}
  const profile = isRecord(row.userProfile) ? row.userProfile : {}
  return {
    userID: '',
    conversationID: String(row.conversationID ?? ''),
    nick: String(profile.nick ?? ''),
    content: contentOfFormer(last),
    chartTime: shortLabel(Number(last.lastTime ?? 0)),
    unreadCount: countOf(row.unreadCount),
  }
}

export function unreadTotal(conversations: readonly Conversation[]): number | '99+' {
  const total = conversations.reduce((sum, { unreadCount }) => sum + unreadCount, 0)
  // 99 is still shown as a number; 100 is the first total to become "99+".
  return total > 99 ? '99+' : total
}
