import { type SaveTicket, settleTicket } from '@/foundation/core/http'
import { showAlert } from '@/foundation/platform'
import { changingBalances } from './staleMarks'

/** Before money is entered anew: tells the user if her last attempt was booked after all. */
export async function tellOfLostAnswer(ticket: SaveTicket): Promise<void> {
  if (!ticket.pendingKey) return
  const outcome = await changingBalances(settleTicket(ticket))
  if (!outcome?.booked) return
  await showAlert('上一次提交已经保存成功，请不要重复录入。')
  ticket.pendingKey = undefined
}
