import { reactive } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { localStore } from '@/foundation/core/keyValueStore'
import { checkRight } from '@/foundation/platform'
import type { GoodsExtra } from '../saveTypes'

const SWITCHES = [
  { key: 'isPost', label: '发布到云相册', right: 'goodsManEdit' },
  { key: 'isWechatOnsale', label: '上架到微商城', right: 'commodityManEdit' },
] as const

type Switch = (typeof SWITCHES)[number]

/** What becomes of a purchase's goods. The switches start as the last completed one left them. */
export function useGoodsExtra() {
  const chosen = reactive<GoodsExtra>({ isPost: false, isWechatOnsale: false })
  for (const { key, right } of SWITCHES) {
    chosen[key] = localStore.get(key) === 'true' && getUserAccResource(right)
  }

  return {
    switches: SWITCHES,
    chosen,
    turn({ key, right }: Switch, isOn = false) {
      chosen[key] = isOn && checkRight(right, { toast: '无操作权限' })
    },
    remember: () => SWITCHES.forEach(({ key }) => localStore.set(key, String(chosen[key]))),
  }
}
