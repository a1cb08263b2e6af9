import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { go } from '@/foundation/platform'
import type { MenuItem } from '@/foundation/widgets'
import { verifyAiAssistant } from '@/foundation/services/aiAssistantGate'

interface Activity {
  /** What kind of activity it is, such as "限时折扣". */
  kind: string
  name: string
  beginTime?: number | null
  endTime?: number | null
}

/** The menu entry that has the AI assistant plan how an activity gets known. */
export function planActivity({ kind, name, beginTime, endTime }: Activity): MenuItem | false {
  if (verifyAiAssistant()) return false
  const days = [beginTime, endTime].flatMap((time) => (time ? dateFormat(time, DATE) : []))
  const when = days.length > 0 ? `（${days.join('至')}）` : ''
  return {
    text: 'AI推广方案',
    run: () =>
      go('eventmenu.aiAssistant', {
        tabId: 3,
        inputContent: `为${kind}“${name}”${when}写一份推广方案`,
      }),
  }
}
