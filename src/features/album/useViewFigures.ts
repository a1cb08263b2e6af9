/*
 * Prepares the two view figures of one period, views and viewing clients, as labelled texts that
 * can be tapped. The right is read once at set-up and decides whether `read` runs, whether numbers
 * or asterisks show, and whether a tap is logged. The tap itself goes to the caller's `open` in
 * either case.
 */
import { computed } from 'vue'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { useLoad, useScreen } from '@/foundation/platform'
import type { ViewSummary } from './types'

/** Without the right they are masked, and not asked for. */
export function useViewFigures(
  periodName: string,
  read: () => Promise<ViewSummary>,
  open: Record<keyof ViewSummary, () => unknown>,
  postId?: number,
) {
  const { name } = useScreen()
  const mayView = getUserAccResource('shopPostReportView')
  const { data, reload } = useLoad(async () => (mayView ? unlessFailed(read()) : undefined))
  // Empty text means that there is no number, whereas a count of 0 shows as 0, since `??` passes
  // over null and undefined only.
  const textOf = (key: keyof ViewSummary) => (mayView ? String(data.value?.[key] ?? '') : '***')
  function openReport(key: keyof ViewSummary) {
    const ofPost = postId ? `postId=${postId}_` : ''
    const cid = AppContext.mainUserConfig?.cid
    if (mayView) setAliLog(name, `AblumReport_cid=${cid}_${ofPost}${dateFormat(Date.now())}`)
    return open[key]()
  }
  const figures = computed(() => [
    {
      label: `${periodName}浏览量`,
      text: textOf('postViewCount'),
      onTap: () => openReport('postViewCount'),
    },
    {
      label: `${periodName}浏览客户`,
      text: textOf('viewClientCount'),
      onTap: () => openReport('viewClientCount'),
    },
  ])
  return { figures, reload }
}
