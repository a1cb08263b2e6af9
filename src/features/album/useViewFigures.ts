import { computed } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { useLoad } from '@/foundation/platform'
import type { ViewSummary } from './types'

/** Without the right they are masked, and not asked for. */
export function useViewFigures(
  periodName: string,
  read: () => Promise<ViewSummary>,
  open: Record<keyof ViewSummary, () => unknown>,
) {
  const mayView = getUserAccResource('shopPostReportView')
  const { data, reload } = useLoad(async () => (mayView ? unlessFailed(read()) : undefined))
  const textOf = (key: keyof ViewSummary) => (mayView ? String(data.value?.[key] ?? '') : '***')
  const figures = computed(() => [
    { label: `${periodName}浏览量`, text: textOf('postViewCount'), onTap: open.postViewCount },
    {
      label: `${periodName}浏览客户`,
      text: textOf('viewClientCount'),
      onTap: open.viewClientCount,
    },
  ])
  return { figures, reload }
}
