/*
 * Serves the company's record, its settings and the general credit period. Handlers that write
 * require the right 'systemConfigEdit'; the checks and the question about orders name none. The
 * record is guarded by a lock version. The two handlers that store settings or the credit rule
 * call keepSettlementDates before they write.
 */
import type { CreditPeriodRule } from '@/features/clients/types'
import type { Company } from '@/foundation/core/appContext'
import type { ConfigItem } from '@/foundation/core/serverConfig'
import { creditPeriodColumns, keepSettlementDates } from '../../clients/records/creditPeriods'
import { type Area, endpoint } from '../../frame/area'
import { checkLockVersion, ok, refuse } from '../../frame/replies'
import { checkSettings, companyConfigListOf, companyOf, storeSettings } from '../../session/company'
import { isPassword } from '../../session/passwords'

/**
 * Names the fields read from a request and their types; others are not taken over.
 */
const COMPANY = {
  comName: 'text',
  phone: 'text',
  address: 'text',
  logo: 'text',
  optimisticLockVersion: 'number',
} as const

/**
 * Returns the text, or an empty string if it is missing. With a limit of 20, a text of 21 is
 * refused.
 */
const atMost = (length: number, text: string | undefined, name: string) =>
  (text ?? '').length > length ? refuse(`${name}不能超过${length}个字`) : (text ?? '')

export const companyArea: Area = {
  settings: { isSaleShowCustomPictureEnable: 1 },
  endpoints: [
    endpoint('/updateCompany.ac', 'systemConfigEdit', ({ db, input }) => {
      const sent = input.json<Company>(COMPANY)
      const { id, optimisticLockVersion = 0 } = companyOf(db)
      // The stored version is compared with the sent one before the update, which then raises it
      // by one, for example 4 to 5. That is how a page still holding version 4 can be told apart.
      checkLockVersion(optimisticLockVersion, sent.optimisticLockVersion)
      // The length is measured before trimming, so surrounding spaces count. A name of spaces
      // alone becomes empty and is refused. Fields that were not sent are stored empty, so the
      // page has to send the whole record.
      db.update('company', id, {
        comName: atMost(20, sent.comName, '公司名称').trim() || refuse('请输入公司名称'),
        phone: atMost(20, sent.phone, '电话'),
        address: atMost(90, sent.address, '地址'),
        logo: sent.logo ?? '',
        optimisticLockVersion: optimisticLockVersion + 1,
      })
      return ok(companyOf(db))
    }),

    // The page that sends this changes nothing of the company's record.
    endpoint(
      '/admin/system/companyConfig/saveCompanyConfig.ac',
      'systemConfigEdit',
      ({ db, input }) => {
        input.json<Company>(COMPANY, 'company')
        keepSettlementDates(db)
        storeSettings(
          db,
          input.jsonList<ConfigItem>({ configKey: 'text', configValue: 'text' }, 'companyConfig'),
        )
        return ok({ companyConfigList: companyConfigListOf(db) })
      },
    ),

    endpoint('/admin/system/companyConfig/checkCompanyConfigParam.ac', ({ db, input }) => {
      // Only checks the proposed settings and stores nothing.
      checkSettings(db, input.jsonList<ConfigItem>({ configKey: 'text', configValue: 'value' }))
      return ok()
    }),

    endpoint('/admin/system/companyConfig/checkPassword.ac', ({ db, input, user }) => {
      // The hash is that of the signed-in user, so she confirms with her own password.
      const hash = db.value<string>('SELECT passwordHash FROM staff WHERE id = ?', user.id)
      return isPassword(input.text('password'), hash ?? null) ? ok() : refuse('密码错误')
    }),

    endpoint(
      '/admin/inner/client/creditPeriod/saveGeneralRule.ac',
      'systemConfigEdit',
      ({ db, input }) => {
        // The rule is converted before the old one is deleted, so input refused here leaves the
        // old rule in place.
        const rule = creditPeriodColumns(
          input.jsonWith<CreditPeriodRule>({ creditPeriodMode: 'number' }, 'creditPeriodMode'),
        )
        // Must run while the old rule is still stored. Sales already booked keep the settlement
        // date it gave them; after the swap they would be judged by the new one.
        keepSettlementDates(db)
        // Delete and insert together keep a single general rule. Its clientId is 0 whatever the
        // request sent.
        db.run('DELETE FROM generalCreditPeriod')
        db.insert('generalCreditPeriod', { json: JSON.stringify({ ...rule, clientId: 0 }) })
        return ok()
      },
    ),

    endpoint('/admin/inner/sale/existDebtWholesaleOrder.ac', ({ db }) => {
      // Only existence matters, so one matching row is enough for the answer.
      const sql = `
        SELECT 1 FROM openOrders JOIN documentAmounts USING (id)
        WHERE kind = 'sale' AND receiptFinished > 0 AND asked > 0`
      return ok(db.get(sql) !== undefined)
    }),
  ],
}
