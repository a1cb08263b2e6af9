/*
 * Gathers what the home page and its settings need: figures, search, the first sign-in, the user's
 * layout, the company's name and the choice of push messages. Choices are stored per user. Tables
 * keep only marks, so a missing row has a meaning: not yet welcomed, or a push that isn't muted.
 */
import type { UserConfig } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { endpoint, openEndpoint, type Area } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { companyOf } from '../../session/company'
import { renderHelpPage } from '../../session/helpPages'
import { rightsOf } from '../../session/rights'
import { figureEndpoints } from './figures'
import { scanLink, searchEndpoints } from './search'

/**
 * The page has no sections, only a title and an introduction, and opens without a session.
 */
const plainPage = (path: string, title: string, introduction: string) =>
  openEndpoint(path, () => renderHelpPage({ title, introduction, sections: {} }))

/** The sample shops have been in business for a while: their staff have chosen their figures. */
const figureChoice = (rights: readonly Right[]) => ({
  selectDateText: '今日数据',
  selectDateValue: 1,
  isShowRate: true,
  isShowData: true,
  isShowSaleStatistics: rights.includes('sale'),
  isShowClientStatistics: rights.includes('sale'),
  isShowGoodsStatistics: rights.includes('storehouse'),
})

/**
 * The first sign-in is found by inserting a mark that is ignored if present: one changed row means
 * first, none means seen before. Asking therefore uses the answer up.
 */
export const homeArea: Area = {
  schema: `
    CREATE TABLE welcomedStaff (userId INTEGER PRIMARY KEY REFERENCES staff ON DELETE CASCADE);`,

  seed(db) {
    // The staff and their rights must be in place before this runs. Each gets a mark, so no sample
    // user is greeted as new, and a choice of figures that fits her rights.
    for (const { id: userId } of db.all<{ id: number }>('SELECT id FROM staff')) {
      db.insert('welcomedStaff', { userId })
      const configValue = JSON.stringify(figureChoice(rightsOf(db, userId)))
      db.insert('userConfig', { userId, configKey: 'customHomePageData', configValue })
    }
  },

  sampleCodes: ({ origin }) => [{ label: '教程二维码（首页）', code: scanLink(origin) }],

  endpoints: [
    ...figureEndpoints,
    ...searchEndpoints,

    endpoint('/admin/firstLogin.ac', ({ db, user }) => ({
      firstLogin: db.run('INSERT OR IGNORE INTO welcomedStaff VALUES (?)', user.id) > 0,
    })),

    endpoint('/admin/pubuser/saveOrUpdateUserConfig.ac', ({ db, input, user }) => {
      // A request without a layout stores null and so clears the earlier one.
      const { mobileHomeCfg = null } = input.json<UserConfig>({ mobileHomeCfg: 'text' })
      db.update('staff', user.id, { mobileHomeCfg })
      return ok<UserConfig>({ userId: user.id, cid: companyOf(db).id, mobileHomeCfg })
    }),

    endpoint('/updateCompanyInfo.ac', 'companyConfig', ({ db, input, user }) => {
      const [comName, name] = [input.text('comName'), input.text('registrantName')]
      // Both names are checked before either is written, so a refusal leaves company and staff as
      // they were.
      if (comName.length < 2 || name.length < 2) refuse('请填写店铺名称和联系人')
      db.update('company', companyOf(db).id, { comName })
      // The contact's name goes to whoever is signed in.
      db.update('staff', user.id, { name })
      return ok()
    }),

    endpoint('/push/jpush/zel/updateJpushUserByResource.ac', ({ db, input, user }) => {
      // Switching a push on deletes its mark and switching it off adds one. Repeating either
      // changes nothing.
      const sql = input.flag('status')
        ? 'DELETE FROM mutedPushes WHERE userId = ? AND name = ?'
        : 'INSERT OR IGNORE INTO mutedPushes VALUES (?, ?)'
      // Both statements take the user and then the name, so one call serves them.
      db.run(sql, user.id, input.text('resourceEnName'))
      return ok()
    }),

    endpoint('/push/jpush/zel/getJpushUserByResource.ac', ({ db, input, user }) => {
      const sql = 'SELECT 1 FROM mutedPushes WHERE userId = ? AND name = ?'
      // A mark means muted, hence 0 when a row is found and 1 for a push never touched.
      return ok({ status: db.get(sql, user.id, input.text('resourceEnName')) ? 0 : 1 })
    }),

    ...['', '/cvo'].map((site) =>
      openEndpoint(`${site}/download/data/instructionData.json`, () => ({
        mainInstructionQ: '100000000',
        idKey: '',
        url: '',
      })),
    ),
    openEndpoint('/cvo/download/data/activityIconConfig.json', () => ({ isShow: false })),
    plainPage('/mms/sign/information.ac', '签约信息', '正式服务在这里显示商户的签约资料和费率。'),
    plainPage(
      '/cvo/divIvoHtml/m/businessSchool/tavrelCollege.html',
      '商学院',
      '正式服务在这里提供经营课程。',
    ),
  ],
}
