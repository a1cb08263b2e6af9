import type { Ref } from 'vue'
import { pickOneGoods } from '@/domain/goods/pickers/goods'
import type { NamedGoods } from '@/domain/goods/types/list'
import { showMenu } from '@/foundation/widgets'

/** Narrows a list to one SKU. Once it is narrowed, the user is asked whether to change or end that. */
export function chooseGoods(tap: Event, goods: Ref<NamedGoods | undefined>) {
  async function pick() {
    goods.value = (await pickOneGoods({ selected: goods.value?.goodsSn })) ?? goods.value
  }
  if (!goods.value) return pick()
  return showMenu(tap, [
    { text: '更换商品', run: pick },
    { text: '全部商品', run: () => (goods.value = undefined) },
  ])
}
