import type { SettlementAccount } from '@/domain/accounts/types'
import {
  accepted,
  diraServices,
  HttpActionConstant,
  unlessFailed,
  type Envelope,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { ChargeRule } from './chargeTypes'

const PATH = '/admin/inner/client/member/card/config'

export async function getChargeRules(): Promise<ChargeRule[]> {
  const reply = await diraServices.post<Envelope<Sent<ChargeRule>[] | null>>(
    `${PATH}/getMemberCardChargeConfigList.ac`,
  )
  const blank = { rechargeAmount: 0, giftAmount: 0, accountId: 0 }
  return (accepted(reply) ?? []).map((rule) => filled<ChargeRule>(blank, rule))
}

/** Answers what the back end says of it. */
export async function saveChargeRules(rules: ChargeRule[], ticket: SaveTicket): Promise<string> {
  const path = `${PATH}/saveMemberCardChargeConfig.ac`
  const reply = await diraServices.post<Envelope>(path, rules, { ticket })
  accepted(reply)
  return reply.content ?? '保存成功'
}

/** As they are now, not as they were last read. None when they cannot be read. */
export const getReceivingAccounts = async () =>
  (
    await unlessFailed(
      diraServices.get<{ rows?: SettlementAccount[] | null }>(HttpActionConstant.ALLACCOUNT),
    )
  )?.rows ?? []

/** Whether the micro-shop takes payments by WeChat. */
export async function isWechatPayOn(): Promise<boolean> {
  type Reply = Envelope<{ wechatShopPayConfigVO?: { wxpaySwitch?: number | null } | null } | null>
  const path = '/admin/shop/wechat/wechatShop/getWechatShopPayConfig.ac'
  const reply = await unlessFailed(diraServices.postEncode<Reply>(path, {}))
  return Number(reply?.object?.wechatShopPayConfigVO?.wxpaySwitch) === 1
}
