import { randomUUID } from 'node:crypto'
import type { ServerCall } from '../../frame/area'
import type { Database } from '../../frame/database'
import { Refusal, refuse } from '../../frame/replies'
import { checkSmsCode, sendSmsCode } from '../../frame/sms'

// Before sign-in no company is known, so all of this is kept in the server's first shop.

export const proofsSchema = `
  -- A stranger's way of showing that a number is hers. The token is her session before sign-in.
  CREATE TABLE numberProofs (
    token TEXT PRIMARY KEY,
    phone TEXT NOT NULL,
    purpose TEXT NOT NULL,
    isPassed INTEGER NOT NULL,
    expiresAt INTEGER NOT NULL
  );
`

/** The last is the carrier's word for a SIM card, which is traded for a passed "注册". */
type Purpose = '注册' | '找回密码' | '本机号码'

interface Proof {
  phone: string
  purpose: Purpose
  isPassed: boolean
}

const LIFE_MS = 30 * 60_000
const WRONG_CODE = 2

export function issueProof(db: Database, proof: Proof): string {
  const token = randomUUID()
  db.insert('numberProofs', { ...proof, token, expiresAt: Date.now() + LIFE_MS })
  return token
}

export function findProof(db: Database, token: string, purpose: Purpose) {
  const sql = 'SELECT * FROM numberProofs WHERE token = ? AND purpose = ? AND expiresAt > ?'
  return db.get<{ phone: string; isPassed: number }>(sql, token, purpose, Date.now())
}

export function useUpProof(db: Database, token: string): void {
  db.run('DELETE FROM numberProofs WHERE token = ?', token)
}

/** Each code comes with a new session, so nobody can plant one and wait for it to be passed. */
export function sendCode(call: ServerCall, phone: string, purpose: Purpose, isSpoken = false) {
  const { web } = call.shops
  sendSmsCode(web, { phone, purpose, isSpoken })
  call.headers.set('ZELSessionSID', issueProof(web, { phone, purpose, isPassed: false }))
}

/** The code counts for the number that this session asked with. */
export function passCode({ shops: { web }, session, input }: ServerCall, purpose: Purpose): void {
  try {
    const { phone } = findProof(web, session, purpose) ?? refuse('验证码已失效，请重新获取')
    checkSmsCode(web, { phone, purpose }, input.text('smsCode'))
  } catch (error) {
    throw error instanceof Refusal ? new Refusal(error.message, { statusCode: WRONG_CODE }) : error
  }
  web.run('UPDATE numberProofs SET isPassed = 1 WHERE token = ?', session)
}

export function provenNumber({ shops, session }: ServerCall, purpose: Purpose): string {
  const proof = findProof(shops.web, session, purpose)
  return proof?.isPassed ? proof.phone : refuse('手机号验证已失效，请返回重新验证')
}
