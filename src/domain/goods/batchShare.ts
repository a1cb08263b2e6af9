import { checkRight, go, offered } from '@/foundation/platform'

/** Sharing goods in batches begins with the shop's goods, and needs the right to see them. */
export const hasBatchShareAuthority = () =>
  checkRight('commodityManView', { alert: '无商品查看权限，无法操作' })

export async function startBatchShare(params?: { sourcePage: string }): Promise<void> {
  if (hasBatchShareAuthority()) await go('eventmenu.wechatSelectGoodsList', params)
}

/** From the goods list, where most users meet it for the first time. */
export async function startBatchShareFromList(): Promise<void> {
  if (!hasBatchShareAuthority()) return
  const introduce = await offered('batchShareIntroduction')[0]?.()
  if (!(await introduce?.())) await startBatchShare({ sourcePage: 'goodsList' })
}
