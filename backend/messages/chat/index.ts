/*
 * Plays the customer's side of the shop's chat, so that the shop has somebody to answer. The
 * outside section offers a form for text and one for pictures, goods or orders. Both actions look
 * up the member, build the content and hand it to `receiveMessage`. The seed lays down an earlier
 * conversation through the same builders.
 */
import { html } from 'hono/html'
import {
  type ChatCustomPayload,
  type ChatGoods,
  CONTENT_TYPE,
  MESSAGETYPE,
} from '@/features/messages/chat/types'
import { DAY } from '../../books/seed/fixed'
import { MEMBERS, readMember } from '../../clients/members'
import type { Area, OutsideSection } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { answerCustomer, receiveMessage } from '../../session/chat'

/**
 * Forms the identity under which a member writes. Forms and seed both use it, so their messages
 * carry the same `peerId` for the same member.
 */
const peerOf = ({ id, nickName }: { id: number; nickName: string }) => ({
  peerId: `member_${id}`,
  peerName: nickName,
})

const asText = (content: string) => ({ content, contentType: CONTENT_TYPE.text })

/**
 * The payload is JSON within JSON: `data` is turned into text before the whole is, so a reader has
 * to parse twice.
 */
const asCustom = (extension: string, data: object) => ({
  content: JSON.stringify({ extension, data: JSON.stringify(data) } satisfies ChatCustomPayload),
  contentType: CONTENT_TYPE.custom,
})

const PICTURE_SIZE = { width: 240, height: 240 }

/** A customer's photo. The shop's own pictures have to do. */
function asPicture(db: Database) {
  const url = db.value<string>("SELECT defaultPic FROM shopCommodities WHERE defaultPic <> ''")
  // One picture serves as source, large version and snapshot, all with the same nominal size.
  const picture = { url: url ?? refuse('店里还没有图片'), ...PICTURE_SIZE }
  return {
    content: '',
    contentType: CONTENT_TYPE.picture,
    pictureElem: { sourcePicture: picture, bigPicture: picture, snapshotPicture: picture },
  }
}

function goodsOnSale(db: Database) {
  const sql = `SELECT id AS goodsId, goodsSn, name, defaultPic AS imageUrl, price AS originalPrice
    FROM shopCommodities WHERE isOnSale = 1 ORDER BY id LIMIT 1`
  // Takes the goods on sale with the lowest id, and refuses when there are none, which would stop
  // the seed as well.
  const goods = db.get<Partial<ChatGoods>>(sql) ?? refuse('店里还没有在售的商品')
  return asCustom(MESSAGETYPE.COMMODITYDETAIL, { ...goods, isShowGoodsSn: true, specs: '' })
}

function latestOrder(db: Database, memberId: number) {
  // The highest id counts as the latest order.
  const sql = 'SELECT ordersSn FROM memberOrders WHERE memberId = ? ORDER BY id DESC LIMIT 1'
  const orderSn = db.value<string>(sql, memberId) ?? refuse('该顾客还没有订单')
  return asCustom(MESSAGETYPE.ORDERDETAIL, { orderSn })
}

/**
 * The keys are the values that the form's select sends as `way`, and `text` serves both as its
 * label and in the confirmation. Each builder may use the member's id, though only `latestOrder`
 * does.
 */
const WAYS: Record<string, { text: string; content: (db: Database, memberId: number) => Content }> =
  {
    picture: { text: '图片', content: asPicture },
    goods: { text: '商品', content: goodsOnSale },
    order: { text: '最近的订单', content: latestOrder },
  }

interface Content {
  content: string
  contentType: number
  pictureElem?: object
}

/**
 * A message is the customer's when its sender is the peer of the conversation; the comparison
 * gives 1 or 0. The newest comes first.
 */
const LATEST = `
  SELECT peerName, sendID = peerId AS isHers, content, contentType FROM chatMessages
  ORDER BY id DESC LIMIT 10`

const section: OutsideSection = {
  id: 'chat',
  title: '顾客咨询',
  render({ db, form }) {
    const members = db.all<{ id: number; nickName: string }>('SELECT id, nickName FROM shopMembers')
    const customer = html`<select name="memberId" aria-label="顾客">
      ${members.map(({ id, nickName }) => html`<option value="${id}">${nickName}</option>`)}
    </select>`
    type Line = { peerName: string; isHers: number; content: string; contentType: number }
    return html`<small>顾客在微商城里联系客服。应用打开客服消息时，会马上收到。</small>
      ${form(
        'send',
        '发送文字',
        html`${customer}<input name="content" value="请问还有货吗？[微笑]" aria-label="内容" />`,
      )}
      ${form(
        'show',
        '发送',
        html`${customer}<select name="way" aria-label="内容">
            ${Object.entries(WAYS).map(([way, { text }]) => html`<option value="${way}">${text}</option>`)}
          </select>`,
      )}
      <ul>
        ${db
          .all<Line>(LATEST)
          .map(
            ({ peerName, isHers, content, contentType }) =>
              html`<li>
                ${isHers ? peerName : `客服 → ${peerName}`}：${contentType === CONTENT_TYPE.text ? content : '（图片、商品或订单）'}
              </li>`,
          )}
      </ul>`
  },
  actions: {
    send({ db, input }) {
      const member = readMember(db, input.requiredNumber('memberId'))
      // Text of nothing but spaces is trimmed to an empty string and refused.
      const text = input.text('content').trim() || refuse('请填写内容')
      receiveMessage(db, { ...peerOf(member), ...asText(text) })
      return '消息已发送'
    },
    show({ db, input }) {
      const member = readMember(db, input.requiredNumber('memberId'))
      // An unknown or missing `way` finds no entry and is refused.
      const way = WAYS[input.text('way')] ?? refuse('请选择内容')
      receiveMessage(db, { ...peerOf(member), ...way.content(db, member.id) })
      return `${way.text}已发送`
    },
  },
}

/** Who wrote what: a line of the customer begins with "?". */
const TALK = `
?老板，羽绒服到货了吗？
到了，今天早上刚到的[微笑]
?有哪些颜色？
黑色、红色、米白，三种
?尺码呢
M 到 XXL 都有
?我想要黑色 L 的 10 件
可以的，现在下单明天就发
?批发价还是上次那个吗？
对，10 件以上再减 5 块
?太好了[呲牙]
您直接在小程序里下单就行
?好的，运费怎么算？
满 500 包邮
?明白了，我晚上下单
好的，有问题随时找我
?对了，能开发票吗？`

const TALK_BEGAN = DAY
const MINUTE = 60_000

/** The chat that a shop has with its customers. */
export const customerChatArea: Area = {
  seed(db) {
    // The text begins with a line break, which would make an empty first line without the trim.
    const lines = TALK.trim().split('\n')
    lines.forEach((line, index) => {
      const isHers = line.startsWith('?')
      // They pause in the middle.
      const pause = index > lines.length / 2 ? 40 * MINUTE : 0
      // Lines follow each other by a minute. With 17 lines the pause starts at index 9, so index 8
      // falls 8 minutes after the beginning and index 9 falls 49 minutes after it.
      const createTime = Date.now() - TALK_BEGAN + index * MINUTE + pause
      // Removes just the leading mark, as the question marks within the talk are full-width
      // characters.
      const said = { ...peerOf(MEMBERS.wang), ...asText(line.replace('?', '')), createTime }
      if (isHers) receiveMessage(db, said)
      else answerCustomer(db, said)
    })
    // Leaves the customer's last question out, so that it isn't marked as read. This has to run
    // before the neighbour's message arrives, which would otherwise be the last and let the
    // question be marked too.
    db.run('UPDATE chatMessages SET isRead = 1 WHERE id < (SELECT max(id) FROM chatMessages)')
    receiveMessage(db, { ...peerOf(MEMBERS.neighbour), ...goodsOnSale(db) })
  },
  outside: [section],
}
