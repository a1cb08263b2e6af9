import type { ChargeRule } from '@/features/marketing/card/chargeTypes'
import { type Area, endpoint } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'

const PATH = '/admin/inner/client/member/card/config'

/** What a client gets on top when she pays this much into her stored value. */
export const chargeRulesArea: Area = {
  schema: `
    CREATE TABLE chargeRules (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      rechargeAmount REAL NOT NULL,
      giftAmount REAL NOT NULL,
      accountId INTEGER NOT NULL
    );`,
  endpoints: [
    endpoint(`${PATH}/getMemberCardChargeConfigList.ac`, 'marketingManagementView', ({ db }) =>
      ok(db.all<ChargeRule>('SELECT * FROM chargeRules ORDER BY id')),
    ),
    // The list is sent whole: a rule that is left out is gone.
    endpoint(
      `${PATH}/saveMemberCardChargeConfig.ac`,
      'marketingManagementEdit',
      ({ db, input }) => {
        const rules = input.jsonList<Required<ChargeRule>>({
          rechargeAmount: 'number',
          giftAmount: 'number',
          accountId: 'number',
        })
        db.run('DELETE FROM chargeRules')
        for (const { rechargeAmount, giftAmount, accountId } of rules) {
          if (!(rechargeAmount > 0) || !(giftAmount >= 0)) refuse('请填写正确的充值信息')
          if (!db.value('SELECT 1 FROM accounts WHERE id = ?', accountId)) refuse('收款账户不存在')
          db.insert('chargeRules', { rechargeAmount, giftAmount, accountId })
        }
        return ok(undefined, '保存成功')
      },
    ),
  ],
}
