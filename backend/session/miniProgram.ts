import { html } from 'hono/html'
import { qrCode } from '../files/qrCode'
import { toPng } from '../files/raster'
import { type Area, endpoint, type OutsideSection } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'

const CODE_WIDTH = 430

export const releasedVersion = (db: Database) =>
  db.value<string>('SELECT version FROM ownMiniProgram')

export const requireOwnMiniProgram = (db: Database) =>
  releasedVersion(db) ?? refuse('尚未开通专属小程序')

/**
 * Only WeChat can make a mini-program code. This is a QR code of the page's path, marked by a ring:
 * green for the public mini program, orange for the company's own. It survives being cut to a circle.
 */
export function miniProgramPicture(path: string, isOwn = false) {
  const code = qrCode(path, 0)
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
    <rect width="100" height="100" fill="#fff"/>
    <circle cx="50" cy="50" r="48" fill="none" stroke="${isOwn ? '#ff9f1a' : '#07c160'}" stroke-width="3"
      stroke-linecap="round" stroke-dasharray="30 45.4" stroke-dashoffset="15"/>
    <path transform="translate(13 13) scale(${74 / code.size})" shape-rendering="crispEdges" d="${code.path}"/>
  </svg>`
  return toPng(drawing, CODE_WIDTH)
}

/** The same as a data URL. */
export async function miniProgramCode(path: string, isOwn = false): Promise<string> {
  const picture = Buffer.from(await miniProgramPicture(path, isOwn))
  return `data:image/png;base64,${picture.toString('base64')}`
}

const section: OutsideSection = {
  id: 'miniProgram',
  title: '微信：专属小程序',
  render({ db, form }) {
    const version = releasedVersion(db)
    const field = html`<input name="version" aria-label="版本号" value="${version ?? '2.1.0'}" />`
    return html`<p>${version ? `已发布 ${version} 版` : '尚未发布，店铺使用公共小程序'}</p>
      ${form('release', '发布', field)} ${version && form('withdraw', '下线')}
      <small>试用环境的小程序码是带圆环的二维码，内容为页面路径：公共的绿色，专属的橙色。</small>`
  },
  actions: {
    release({ db, input }) {
      const version = input.text('version').trim()
      if (!/^\d+(\.\d+){0,3}$/.test(version)) refuse('版本号应形如 2.1.0')
      db.run('DELETE FROM ownMiniProgram')
      db.insert('ownMiniProgram', { version })
      return `已发布 ${version} 版`
    },
    withdraw({ db }) {
      db.run('DELETE FROM ownMiniProgram')
      return '已下线'
    },
  },
}

const ownUserName = (db: Database) => `gh_shop${db.value('SELECT id FROM company')}`

/** A company has a mini program of its own once WeChat has released it. */
export const miniProgramArea: Area = {
  schema: 'CREATE TABLE ownMiniProgram (version TEXT NOT NULL);',
  endpoints: [
    endpoint('/push/wxa/deposit/zel/getCompanyReleaseLastVersion.ac', ({ db }) =>
      ok(`vzel.${requireOwnMiniProgram(db)}`),
    ),
    endpoint('/push/wxa/deposit/zel/getAppBySys.ac', ({ db }) =>
      ok(
        releasedVersion(db) ? { userName: ownUserName(db), unauthorized: 0 } : { unauthorized: 1 },
      ),
    ),
    /** One that is released has passed WeChat's audit. */
    endpoint('/wxa/deposit/getWxaStatus.ac', ({ db }) =>
      ok({ auditStatus: releasedVersion(db) && 1 }),
    ),
    endpoint('/push/wxa/deposit/zel/getCompanyWxaInfo.ac', ({ db, input }) => {
      if (input.text('type') === 'common') return ok({ wxaAuthInfoVO: { userName: 'gh_corvio' } })
      requireOwnMiniProgram(db)
      const authorizerAppid = `wx${ownUserName(db)}`
      return ok({ wxaAuthInfoVO: { userName: ownUserName(db), authorizerAppid } })
    }),
  ],
  outside: [section],
}
