/*
 * Plays the part of the fans on a page outside the shop: following the account, writing to it and
 * accepting an invitation. Each form is drawn under the name of the action that handles it. What a
 * fan writes is stored as her message, and any automatic reply is sent back to her through
 * tellFan. The page then shows the latest messages from both sides.
 */
import { html } from 'hono/html'
import { addFan, type Fan, findFan, followAssistant, tellFan } from '../../clients/fans'
import type { Database } from '../../frame/database'
import type { OutsideSection } from '../../frame/area'
import { refuse } from '../../frame/replies'
import { isAccountAuthorized } from '../../session/officialAccount'
import { readMenu } from './menu'
import { automaticReply } from './replies'

/**
 * Newest first, so the fan who has just followed is the preselected one in the form for writing.
 */
const NAMED = 'SELECT id, nickname FROM fans ORDER BY subscribeTime DESC, id DESC'

/**
 * A client who is already among the followers drops out, so an invitation is offered until it has
 * been accepted.
 */
const INVITED = `
  SELECT clients.id, clientName FROM clientInvitations JOIN clients ON clients.id = clientId
  WHERE clientId NOT IN (SELECT clientId FROM assistantFollowers)`

/**
 * The 12 most recent messages of all fans together, newest at the top.
 */
const LATEST = `
  SELECT nickname, content, isHers FROM fanMessages JOIN fans ON fans.id = fanId
  ORDER BY fanMessages.id DESC LIMIT 12`

/** WeChat shows a reply's links and line breaks; this page shows the words. */
const wordsOf = (content: string) => content.replace(/<br\/>/g, '\n').replace(/<[^>]*>/g, '')

/**
 * Rows must come with id and name, which is why render renames nickname and clientName first.
 */
const options = (rows: { id: number; name: string }[]) =>
  rows.map(({ id, name }) => html`<option value="${id}">${name}</option>`)

/**
 * Writing needs an authorized account, while following works without one and just brings no reply.
 */
function requireAccount(db: Database): void {
  if (!isAccountAuthorized(db)) refuse('公众号尚未授权，不会自动回复')
}

/**
 * A button with entries shows them in brackets, as in 联系我们（门店地址）; one without entries shows its
 * name alone.
 */
function menuTexts(db: Database): string[] {
  return readMenu(db).map(({ name, children }) =>
    children?.length
      ? `${name}（${children.map((child) => child.name).join('、')}）`
      : String(name),
  )
}

/** A fan's side of WeChat. */
export const fanSection: OutsideSection = {
  id: 'wechatFan',
  title: '微信：公众号的粉丝',
  // The invitation form appears only when somebody is invited. Otherwise the expression is false,
  // which the html helper leaves out of the page.
  render({ db, form }) {
    const fans = db.all<Fan>(NAMED).map(({ id, nickname }) => ({ id, name: nickname }))
    const invited = db
      .all<{ id: number; clientName: string }>(INVITED)
      .map(({ id, clientName }) => ({ id, name: clientName }))
    const messages = db.all<{ nickname: string; content: string; isHers: number }>(LATEST)
    return html`${form(
        'follow',
        '关注公众号',
        html`<input name="nickname" value="新来的粉丝" aria-label="昵称" />`,
      )}
      ${form(
        'write',
        '发消息给公众号',
        html`<select name="fanId" aria-label="粉丝">
            ${options(fans)}
          </select>
          <input name="text" value="地址" aria-label="消息" />`,
      )}
      ${
        invited.length > 0 &&
        form(
          'accept',
          '接受店铺的邀请',
          html`<select name="clientId" aria-label="受邀客户">
            ${options(invited)}
          </select>`,
        )
      }
      <p>菜单：${menuTexts(db).join(' | ') || '未发布'}</p>
      <ul>
        ${messages.map(
          ({ nickname, content, isHers }) =>
            html`<li>
              ${isHers ? `${nickname}：` : `公众号 → ${nickname}：`}${wordsOf(content)}
            </li>`,
        )}
      </ul>`
  },
  actions: {
    follow({ db, input }) {
      const nickname = input.text('nickname').trim() || refuse('请填写昵称')
      const fanId = addFan(db, { nickname })
      // Following asks for the reply of type 1, while write asks for type 3 and passes the text.
      // Without an authorized account reply is false, so the fan is added but told nothing.
      const reply = isAccountAuthorized(db) && automaticReply(db, { type: 1 })
      if (reply) tellFan(db, fanId, reply)
      return `${nickname}已关注`
    },
    // All three refusals come before the insert, so a refused message leaves no trace. The message
    // is stored before the reply is worked out, which puts it ahead of the answer in the history.
    write({ db, input }) {
      const fan = findFan(db, input.requiredNumber('fanId')) ?? refuse('粉丝不存在')
      const text = input.text('text').trim() || refuse('请填写消息')
      requireAccount(db)
      db.insert('fanMessages', { fanId: fan.id, content: text, sendTime: Date.now(), isHers: 1 })
      const reply = automaticReply(db, { type: 3, text })
      if (reply) tellFan(db, fan.id, reply)
      // The sender sees the reply without its tags, as in the message list, though the full
      // content was what went to the fan.
      return reply ? `公众号回复：${wordsOf(reply)}` : '公众号没有回复'
    },
    accept({ db, input }) {
      const clientId = input.requiredNumber('clientId')
      const sql = 'SELECT 1 FROM clientInvitations WHERE clientId = ?'
      // The client id comes from the form, so the invitation is looked up again before she becomes
      // a follower.
      if (!db.value(sql, clientId)) refuse('店铺没有邀请该客户')
      followAssistant(db, clientId)
      return '已接受邀请，成为店铺的关注客户'
    },
  },
}
