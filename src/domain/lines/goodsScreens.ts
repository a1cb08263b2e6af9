import { getUserAccResource } from '@/foundation/core/appContext'
import { AuthorityConstant } from '@/foundation/core/constants/authority'
import { aForAccResource } from '@/foundation/session/functionTaps'
import type { FormPage } from './rules/policy'

interface Goods {
  goodId: number
  spuId: number
}

/**
 * Goods with specs open in their editor for a user who may change goods. All else opens on the detail
 * page.
 */
export function openGoods(
  { goodId, spuId }: Goods,
  hasSpecs: boolean,
  formPage: FormPage | 'AI_IMPORT' = 'SALE_EDIT',
) {
  const right = hasSpecs ? AuthorityConstant.GOODMAN : undefined
  return hasSpecs && getUserAccResource('goodsManEdit')
    ? aForAccResource(right, 'eventmenu.goodEdit', { id: goodId, spuId })
    : aForAccResource(right, 'eventmenu.goodScanMain', { code: goodId, formPage })
}
