import { ref, type Ref } from 'vue'
import { checkRight, findScreen, goByName, useScreen } from '@/foundation/platform'
import {
  getWechatPlatformAuthorizedInfo,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import type { MenuItem } from '@/foundation/widgets'
import type { BatchGoods } from '../types/list'

const EDITOR = 'eventmenu.noticeSetting'

/** The menu's entry that tells customers of the ticked goods. */
export function useNoticeEntry(selected: Readonly<Ref<BatchGoods[]>>) {
  const isAuthorized = ref(false)
  useScreen().onEnter(async () => {
    isAuthorized.value = await getWechatPlatformAuthorizedInfo()
  })

  function openNotice() {
    if (!checkRight('marketingManagementEdit')) return undefined
    if (!isAuthorized.value) return openAuthorizationPrompt()
    const goodsSnArr = selected.value.map(({ goodsSn }) => goodsSn)
    return goByName(EDITOR, { type: 'goods', goodsSnArr })
  }

  return (): MenuItem | false =>
    !!findScreen(EDITOR) && {
      text: '批量微信通知',
      note: isAuthorized.value ? undefined : '马上授权>',
      run: openNotice,
    }
}
