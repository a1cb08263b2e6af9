import { AuthorityConstant } from '@/foundation/core/constants/authority'
import { aForAccResource } from '@/foundation/session/functionTaps'
import type { FormPage } from './rules/policy'

interface Goods {
  goodId: number
  spuId: number
}

/** Goods with specs open in their editor, others on their detail page. */
export function openGoods(
  { goodId, spuId }: Goods,
  hasSpecs: boolean,
  formPage: FormPage | 'AI_IMPORT' = 'SALE_EDIT',
) {
  return hasSpecs
    ? aForAccResource(AuthorityConstant.GOODMAN, 'eventmenu.goodEdit', { id: goodId, spuId })
    : aForAccResource(undefined, 'eventmenu.goodScanMain', { code: goodId, formPage })
}
