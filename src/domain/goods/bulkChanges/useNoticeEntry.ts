/*
 * Builds the menu entry that opens the goods notice for the current selection. Whether the WeChat
 * account is authorized is asked when the screen is entered, and the returned function builds the
 * entry from the latest answer.
 */
import { ref, type Ref } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { useScreen } from '@/foundation/platform'
import { getWechatPlatformAuthorizedInfo } from '@/foundation/services/sharing/officialAccount'
import type { MenuItem } from '@/foundation/widgets'
import { openGoodsNotice } from '../goodsNotice'
import type { BatchGoods } from '../types/list'

/** The menu's entry that tells customers of the ticked goods. */
export function useNoticeEntry(selected: Readonly<Ref<BatchGoods[]>>) {
  /** Nothing before that is known. */
  const isAuthorized = ref<boolean>()
  useScreen().onEnter(async () => {
    // A failed request leaves undefined, and only a plain false brings the note.
    isAuthorized.value = await unlessFailed(getWechatPlatformAuthorizedInfo())
  })

  return (): MenuItem => ({
    text: '批量微信通知',
    note: isAuthorized.value === false ? '马上授权>' : undefined,
    // The selection is read at the tap, not when the menu is built.
    run: () => openGoodsNotice({ goodsSnArr: selected.value.map(({ goodsSn }) => goodsSn) }),
  })
}
