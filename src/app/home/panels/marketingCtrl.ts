/*
 * Loads the rows of the marketing panel for the chosen tab and date, and caches them by view.
 * Changing the view or coming into sight runs `show`, which asks only where the cache has nothing
 * fresh enough. Coming back to the screen may first raise `freshSince`, which makes earlier rows
 * stale without removing them.
 */
import { computed, reactive, ref, watch, type Ref } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { useScreen } from '@/foundation/platform'
import { onNewDay } from '@/foundation/widgets'
import { updateClientCrowdRules } from '@/foundation/services/rememberedStates'
import { getDataIndicator, getFocusGroups } from '../api'

const FRESH_MS = 5 * 60_000

/** By `type`, counting from 1. */
const LABELS = {
  focusGroup: ['高价值客户', '活跃客户', '沉睡客户', '流失预警'],
  dataIndicator: ['触达客户', '访问客户', '领券客户', '成交客户'],
}

type View = 'focusGroup' | 'today' | 'thisMonth'

async function getValues(view: View) {
  if (view !== 'focusGroup') return getDataIndicator(view)
  return (await getFocusGroups()).map(({ type, clientCount }) => ({ type, value: clientCount }))
}

/** Nothing is asked for until the panel has been in sight. */
export function useMarketingCenter(wasSeen: Readonly<Ref<boolean>>) {
  const tab = ref<keyof typeof LABELS>('focusGroup')
  const date = ref<'today' | 'thisMonth'>('today')
  const view = computed(() => (tab.value === 'focusGroup' ? tab.value : date.value))
  const cache = reactive(
    new Map<View, { rows: { type?: number | null; value?: number | null }[]; time: number }>(),
  )

  /** What was loaded earlier stays in view until its successor has come. */
  let freshSince = 0

  async function show() {
    const asked = view.value
    // A view never loaded counts as -1, which is below even the initial `freshSince` of 0, so it
    // is fetched.
    if (!wasSeen.value || (cache.get(asked)?.time ?? -1) >= freshSince) return
    const rows = await unlessFailed(getValues(asked))
    // Filed under `asked`, as the view may have changed meanwhile. A failed or empty answer keeps
    // the old rows and their time.
    if (rows?.length) cache.set(asked, { rows, time: Date.now() })
  }

  watch([wasSeen, view], show, { immediate: true })

  function renew() {
    // Rows from 12:00 are old at 12:06. A view without rows gives an age of 0, but `show` fetches
    // it anyway.
    const isOld = Date.now() - (cache.get(view.value)?.time ?? Date.now()) > FRESH_MS
    if (isOld || updateClientCrowdRules.value === 'success') {
      freshSince = Date.now()
      updateClientCrowdRules.value = undefined
    }
    return show()
  }

  useScreen().onReturn(renew)
  onNewDay(() => {
    cache.clear()
    return show()
  })

  const figures = computed(() => {
    const rows = cache.get(view.value)?.rows
    return LABELS[tab.value].map((label, position) => ({
      label,
      text: rows?.find(({ type }) => Number(type) === position + 1)?.value,
    }))
  })

  return { tab, date, figures }
}
