/*
 * Gives a scan button two modes, reading codes or goods numbers from labels. The mode lives in
 * `readsLabels` and starts from the persistent cache; `scan` picks the reader by it, and a long
 * press flips it.
 */
import { ref } from 'vue'
import { lruPersistCache } from '@/foundation/core/lruPersistCache'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { useLongPress } from '@/foundation/widgets'

const HOLD_MS = 2000
const COUNTING_FROM_MS = 500
const VIBRATION_MS = 300

/** A scan button that a long press switches between codes and the goods numbers on labels. */
export function useScanKind(input: {
  scan: () => unknown
  takeGoodsCode: (code: string) => unknown
}) {
  const readsLabels = ref(lruPersistCache.get('isScanRecognizeCharacter') ?? false)

  async function scanRecognizeCharacter() {
    // The recognizer is imported on demand, so it loads only when a label is scanned.
    const { runRecognizeCharacter } =
      await import('@/foundation/services/labels/recognizeCharacter')
    const label = await runRecognizeCharacter({
      key: ['goodsSn'],
      toast: '标签无货号信息，请手动输入！',
    })
    if (label) input.takeGoodsCode(label.goodsSn)
  }

  const scan = () => (readsLabels.value ? scanRecognizeCharacter() : input.scan())

  function switchKind() {
    // The flip comes first because the cache write and `scan` both read the new value; the press
    // then scans in the new mode at once.
    readsLabels.value = !readsLabels.value
    lruPersistCache.put('isScanRecognizeCharacter', readsLabels.value)
    void quietly(pluginProxy.alerts?.vibrate(VIBRATION_MS))
    return scan()
  }

  return { readsLabels, scan, ...useLongPress<true>(switchKind, HOLD_MS, COUNTING_FROM_MS) }
}
