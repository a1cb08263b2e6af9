import { showConfirm, toastShow, useSave, withSpinner } from '@/foundation/platform'
import type { MenuItem } from '@/foundation/widgets'
import { revokeDocument } from '../documentApi'
import { markBooksStale } from '../staleMarks'
import { ORDER_STATE } from '../types'
import type { ShownDocument } from './useShownDocument'

const WARNING = '单据撤销将撤销相应的库存、账务，且撤销后不可恢复，是否确认撤销该单据？'

export const confirmRevoke = (message: string) =>
  showConfirm(message, { buttons: ['取消', '确认'], danger: true })

/**
 * Gives the menu's entry that revokes a booked document. `askFurther` puts the kind's own
 * questions: it answers what more the request says, or nothing when the user backs out.
 */
export function useRevoke(
  { kind, ordersSn, detail, isBooked, change }: ShownDocument,
  askFurther: () => Promise<object | undefined> = async () => ({}),
  warning = WARNING,
) {
  const { run } = useSave()

  const revoke = () =>
    run(async (ticket) => {
      // Somebody else may have changed or collected it since. The question stands over what is revoked.
      await withSpinner(detail.reload())
      const more = (await confirmRevoke(warning)) && (await askFurther())
      if (!more) return
      try {
        const updateTime = await withSpinner(revokeDocument(kind, ordersSn, ticket, more))
        change({ state: ORDER_STATE.revoked, updateTime })
        toastShow('撤销成功！')
      } catch (error) {
        // A refusal may mean that somebody else has revoked or changed it.
        void detail.reload()
        throw error
      } finally {
        markBooksStale()
      }
    })

  return (): MenuItem | false =>
    isBooked.value && { text: '撤销单据', icon: 'revoke', danger: true, run: revoke }
}
