/*
 * Reads and writes the top-up rules, and reads what the screen for them needs besides: the
 * receiving accounts and whether WeChat payment is on. The rules are read and saved as one whole
 * list, so a caller must send every rule it wants kept.
 */
import type { SettlementAccount } from '@/domain/accounts/types'
import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { withId } from '@/foundation/core/http/identified'
import { filled } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { getPayConfig } from '@/features/shop/payments/api'
import type { ChargeRule } from './chargeTypes'

const PATH = '/admin/inner/client/member/card/config'

export async function getChargeRules(): Promise<ChargeRule[]> {
  const reply = await diraServices.post<Envelope<ChargeRule[]>>(
    `${PATH}/getMemberCardChargeConfigList.ac`,
  )
  // A reply without a list counts as no rules, so callers can map over the result.
  return (accepted(reply) ?? []).map((rule) => filled<ChargeRule>({}, rule))
}

/** Answers what the back end says of it. */
export async function saveChargeRules(rules: ChargeRule[], ticket: SaveTicket): Promise<string> {
  const path = `${PATH}/saveMemberCardChargeConfig.ac`
  const reply = await diraServices.post<Envelope>(path, rules, { ticket })
  accepted(reply)
  // The text is shown to the user as it is; a plain success message stands in when the reply has
  // none.
  return reply.content ?? '保存成功'
}

export type ReceivingAccount = Pick<SettlementAccount, 'id' | 'name'>

/** As they are now, not as they were last read. */
export async function getReceivingAccounts(): Promise<ReceivingAccount[]> {
  const reply = await diraServices.get<RowsPage<SettlementAccount>>(HttpActionConstant.ALLACCOUNT)
  return pageOf(unlessRefused(reply), withId).rows
}

/** Whether the micro-shop takes payments by WeChat. Nothing when that cannot be read. */
export async function isWechatPayOn(): Promise<boolean | undefined> {
  // A failed read must end as undefined and not as off, hence the optional chain into isOn.
  const pay = await unlessFailed(getPayConfig())
  return isOn(pay?.config.wxpaySwitch)
}
