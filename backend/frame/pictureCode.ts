import { randomInt } from 'node:crypto'
import { type Area, openEndpoint } from './area'
import type { Database } from './database'
import { ok } from './replies'

/** None that could be taken for another. */
const CHARACTERS = '23456789ABCDEFGHJKMNPQRSTUVWXY'

/** Not in the database: a wrong try uses the code up, though its request is taken back. */
const latestCodes = new WeakMap<Database, string>()

/** Only the shop's latest code holds, for one try and in either case of letters. */
export function passesPictureCode(
  db: Database,
  typed: string,
  { staysWhenWrong = false } = {},
): boolean {
  const passes = latestCodes.get(db) === typed.trim().toUpperCase()
  if (passes || !staysWhenWrong) latestCodes.delete(db)
  return passes
}

function drawNewCode(db: Database): string {
  const code = Array.from({ length: 4 }, () => CHARACTERS[randomInt(CHARACTERS.length)]).join('')
  latestCodes.set(db, code)
  const tilts = Array.from(code, () => randomInt(-14, 15)).join(' ')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 36">
    <rect width="96" height="36" fill="#eef3f4"/>
    <path d="M0 26Q30 2 52 20T96 9" fill="none" stroke="#9fb6ba"/>
    <text x="9 29 49 69" y="26" rotate="${tilts}" font-family="serif" font-size="23" fill="#24474d">${code}</text>
  </svg>`
}

export const pictureCodeArea: Area = {
  endpoints: [
    openEndpoint('/captchaImage.ac', ({ db, input }) => {
      const drawing = drawNewCode(db)
      return input.text('type') === 'base64'
        ? ok(`data:image/svg+xml;base64,${btoa(drawing)}`)
        : new Response(drawing, { headers: { 'Content-Type': 'image/svg+xml' } })
    }),
  ],
}

/** For tests, which cannot look at the picture. */
export const codeInPicture = (dataUrl: string) =>
  /(\w+)<\/text>/.exec(atob(dataUrl.split(',')[1] ?? ''))?.[1] ?? ''
