import { type GoodsDraft, type SkuDraft, skusOf } from './goodsDraft'
import { toGoodsSpuInfo } from './goodsRecord'

const MAX_NAMED = 3

/** What an update of posts tells of the goods that have none. */
export function refreshedText(nofindGoodsSn: string[]): string {
  const count = nofindGoodsSn.length
  if (count === 0) return '批量更新相册成功'
  const named =
    count > MAX_NAMED
      ? `${nofindGoodsSn.slice(0, MAX_NAMED).join('、')}等${count}个商品`
      : nofindGoodsSn.join(',')
  return `批量更新相册成功,其中 ${named}从未发布过相册,无法更新。`
}

export const takenOffText = (inFlashSale: string[]) =>
  inFlashSale.length > 0
    ? `批量下架微商城成功,其中【${inFlashSale.join('、')}】等商品正在参与秒杀,不能下架`
    : '批量下架微商城成功'

const withoutVersions = (draft: GoodsDraft) =>
  JSON.stringify(toGoodsSpuInfo(draft, []), (key, value: unknown) =>
    key === 'optimisticLockVersion' ? undefined : value,
  )

/**
 * What an editor holds as stored, after the goods were published or listed from beside it. It takes
 * the new lock versions only if nothing else has changed: another user's save must still be noticed.
 */
export function withPublishingOf(stored: GoodsDraft, latest: GoodsDraft): GoodsDraft {
  const follow = (sku: SkuDraft): SkuDraft => {
    const { wechatShopOnsaleStatus } = skusOf(latest).find(({ id }) => id === sku.id) ?? sku
    return { ...sku, wechatShopOnsaleStatus }
  }
  const { postStatus, postContent } = latest.goodsExtra
  const followed = {
    ...stored,
    goodsExtra: { ...stored.goodsExtra, postStatus, postContent },
    single: follow(stored.single),
    selectedSpecList: stored.selectedSpecList.map(follow),
  }
  return withoutVersions(followed) === withoutVersions(latest) ? latest : followed
}
