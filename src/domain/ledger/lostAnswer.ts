import { type SaveTicket, settleTicket } from '@/foundation/core/http'
import { showAlert } from '@/foundation/platform'
import { changingBalances } from './staleMarks'

const UNKNOWN = '无法确认上一次提交是否已保存成功，请先查看记录，以免重复录入。'

/** Before money is entered anew: tells the user what became of an attempt whose answer was lost. */
export async function tellOfLostAnswer(ticket: SaveTicket): Promise<void> {
  if (!ticket.pendingKey) return
  const outcome = await changingBalances(settleTicket(ticket))
  if (!outcome) await showAlert(UNKNOWN)
  else if (outcome.booked) await showAlert('上一次提交已经保存成功，请不要重复录入。')
  else await showAlert('上一次提交没有保存成功，请重新录入。')
  // What she enters now is another matter, for which that attempt's reply must not stand.
  ticket.pendingKey = undefined
}
