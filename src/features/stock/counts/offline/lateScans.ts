import { showAlert } from '@/foundation/platform'
import { dropScans, findScans } from './scanBuffer'

const NAMED = 5

/**
 * A colleague may end a count while a user still scans offline. Nothing can take her scans then, so
 * she is told once what they were.
 */
export async function tellOfLateScans(orderNo: string): Promise<void> {
  const late = await findScans(orderNo)
  if (late.length === 0) return
  const names = late.slice(0, NAMED).map(({ goods }) => goods?.name ?? '')
  await showAlert(
    `该盘点单已结束，您在本机扫码的${late.length}种商品没有计入：${names.join('、')}${late.length > NAMED ? '等' : ''}`,
  )
  await dropScans(orderNo)
}
