import { checkRight, go, type Refusal, whileHere } from '@/foundation/platform'
import {
  getWechatPlatformAuthorizedInfo,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'

interface NoticedGoods {
  goodsSnArr: string[]
  spuIdsArr?: number[]
}

/** Tells customers of goods through the official account, which has to be authorised first. */
export async function openGoodsNotice(goods: NoticedGoods, refusal?: Refusal): Promise<void> {
  const isAuthorized = await whileHere(getWechatPlatformAuthorizedInfo())
  if (!checkRight('marketingManagementEdit', refusal)) return
  if (isAuthorized) await go('eventmenu.noticeSetting', { type: 'goods', ...goods })
  else await openAuthorizationPrompt()
}
