import { onScopeDispose, watch } from 'vue'
import { toastShow } from '@/foundation/platform'
import { addReceiver, deliverCode, type ReadCode } from './codeReceivers'
import { useIsOnTop } from './useIsOnTop'

/**
 * While `isOn`, the calling screen's codes go to `take`: ahead of its parts and windows, and of a
 * screen that is being opened. While it is not `isFirst`, a window that takes codes itself has them.
 */
export function useCodesFirst(
  isOn: () => boolean,
  take: (code: string, readAt: number) => unknown,
  isFirst = () => true,
) {
  const { isShown } = useIsOnTop()
  const removeReceiver = addReceiver({
    isShown: () => isShown.value && isOn(),
    isOnTop: isFirst,
    isBusy: () => true,
    get comesFirst() {
      return isFirst()
    },
    take,
  })
  onScopeDispose(removeReceiver)
}

/** For a screen that has to load what takes its codes: they wait until it is ready. */
export function useEarlyCodes(isReady: () => boolean): void {
  const early: ReadCode[] = []
  useCodesFirst(
    () => !isReady(),
    (code, readAt) => early.push({ code, readAt }),
  )
  watch(isReady, () => early.splice(0).forEach(deliverCode), { flush: 'post' })
  onScopeDispose(() => early.length > 0 && toastShow('页面没有打开，刚才扫的码没有录入'))
}
