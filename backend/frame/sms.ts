import { randomInt } from 'node:crypto'
import { html } from 'hono/html'
import type { Area, OutsideSection } from './area'
import type { Database } from './database'
import { wallClock } from './days'
import { refuse } from './replies'

const CODE_LIFE_MINUTES = 10
const MOST_TRIES = 5
const SHOWN_MESSAGES = 20

/** A code holds for one number and one purpose, which the message names: "提现", "找回密码". */
interface Addressee {
  phone: string
  purpose: string
}

/** Not in the database: a refusal takes back all that its request wrote, the count too. */
const wrongTries = new WeakMap<Database, Map<number, number>>()

export function sendSms(db: Database, phone: string, text: string): void {
  if (!/^\+?\d{5,20}$/.test(phone)) refuse('请输入正确的手机号码')
  db.insert('smsOutbox', { phone, text, createTime: Date.now() })
}

/** Puts a new code into the outbox. The one before it no longer works. */
export function sendSmsCode(
  db: Database,
  { phone, purpose, isSpoken }: Addressee & { isSpoken?: boolean },
  digits = 4,
): void {
  const code = String(randomInt(10 ** digits)).padStart(digits, '0')
  sendSms(
    db,
    phone,
    `${isSpoken ? '【语音来电】' : ''}您的${purpose}验证码是 ${code}，${CODE_LIFE_MINUTES}分钟内有效，请勿告诉他人。`,
  )
  db.run('DELETE FROM smsCodes WHERE phone = ? AND purpose = ?', phone, purpose)
  db.insert('smsCodes', {
    phone,
    purpose,
    code,
    expiresAt: Date.now() + CODE_LIFE_MINUTES * 60_000,
  })
}

/** Uses the code up, or refuses. When the request is refused for another reason, the code stays good. */
export function checkSmsCode(db: Database, { phone, purpose }: Addressee, typed: string): void {
  const sql = 'SELECT id, code FROM smsCodes WHERE phone = ? AND purpose = ? AND expiresAt > ?'
  const sent = db.get<{ id: number; code: string }>(sql, phone, purpose, Date.now())
  const tries = wrongTries.get(db) ?? new Map<number, number>()
  const wrong = tries.get(sent?.id ?? 0) ?? 0
  if (!sent || wrong >= MOST_TRIES) refuse('验证码已失效，请重新获取')
  if (sent.code !== typed) {
    wrongTries.set(db, tries.set(sent.id, wrong + 1))
    refuse('短信验证码不正确')
  }
  db.run('DELETE FROM smsCodes WHERE id = ?', sent.id)
}

const outbox: OutsideSection = {
  id: 'sms',
  title: '短信',
  render({ db, form }) {
    const messages = db.all<{ phone: string; text: string; createTime: number }>(
      'SELECT * FROM smsOutbox ORDER BY id DESC LIMIT ?',
      SHOWN_MESSAGES,
    )
    if (messages.length === 0)
      return html`<p>还没有短信。在应用里获取验证码后，短信会出现在这里。</p>`
    const rows = messages.map(({ phone, text, createTime }) => {
      const time = wallClock(createTime).format('YYYY-MM-DD HH:mm:ss')
      return html`<li><small>发给 ${phone} · ${time}</small>${text}</li>`
    })
    return html`<ul>
        ${rows}
      </ul>
      ${form('clear', '清空')}`
  },
  actions: {
    clear: ({ db }) => `已清空 ${db.run('DELETE FROM smsOutbox')} 条短信`,
  },
}

/** The carrier: no message leaves this machine. */
export const smsArea: Area = {
  schema: `
    CREATE TABLE smsOutbox (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      phone TEXT NOT NULL,
      text TEXT NOT NULL,
      createTime INTEGER NOT NULL
    );
    CREATE TABLE smsCodes (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      phone TEXT NOT NULL,
      purpose TEXT NOT NULL,
      code TEXT NOT NULL,
      expiresAt INTEGER NOT NULL,
      UNIQUE (phone, purpose)
    );
  `,
  outside: [outbox],
}
