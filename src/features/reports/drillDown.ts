import { getUserAccResource } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { checkRight, goByName } from '@/foundation/platform'

/** The screen behind a figure. */
export interface DrillDownTarget {
  stateName: string
  /** Without one, whoever sees the figure may look behind it. */
  accResource?: Right
}

export const BusinessUtils = {
  /** Whether the user may look behind a figure. With `showToast` she is told why not. */
  toPageAccResource(toPageInfo?: DrillDownTarget, showToast = false): boolean {
    const right = toPageInfo?.accResource
    return showToast ? checkRight(right) : getUserAccResource(right)
  },
}

/** The tap that looks behind a figure. */
export function leadTo(target: DrillDownTarget, params: () => object | Promise<object>) {
  return async () =>
    BusinessUtils.toPageAccResource(target, true) && goByName(target.stateName, await params())
}
