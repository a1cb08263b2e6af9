/*
 * Holds the two switches that say where purchased goods are to be published. They start from what
 * this device remembers, as far as the user has the right, and are written back only when remember
 * is called.
 */
import { reactive } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { remembered } from '@/foundation/core/remembered'
import { checkRight } from '@/foundation/platform'
import type { GoodsExtra } from '../saveTypes'

const SWITCHES = [
  { key: 'isPost', label: '发布到云相册', right: 'goodsManEdit' },
  { key: 'isWechatOnsale', label: '上架到微商城', right: 'commodityManEdit' },
] as const

type Switch = (typeof SWITCHES)[number]

const lastOf = ({ key }: Switch) => remembered(key, { for: 'device', as: ['true', 'false'] })

/** What becomes of a purchase's goods. The switches start as the last completed one left them. */
export function useGoodsExtra() {
  const chosen = reactive<GoodsExtra>({ isPost: false, isWechatOnsale: false })
  for (const each of SWITCHES) {
    // A remembered "on" counts only while the user still has the right.
    chosen[each.key] = lastOf(each).value && getUserAccResource(each.right)
  }

  return {
    switches: SWITCHES,
    chosen,
    // The right is checked only for turning on, so turning off never brings up the toast.
    turn({ key, right }: Switch, isOn = false) {
      chosen[key] = isOn && checkRight(right, { toast: '无操作权限' })
    },
    remember: () => SWITCHES.forEach((each) => (lastOf(each).value = chosen[each.key])),
  }
}
