import { expect, it, vi } from 'vitest'
import { toastShow } from '@/foundation/platform'
import { finishBooking } from './booking'

vi.mock('@/foundation/platform', async (original) => ({
  ...(await original<typeof import('@/foundation/platform')>()),
  toastShow: vi.fn(),
}))

it('says that the money is booked though its pictures are not', async () => {
  const attach = () => Promise.reject(new Error('offline'))
  const stored = () => ({ list: async () => [], attach, remove: async () => {} })
  await finishBooking('JZ1', [{ imgId: 7, imgUrl: '' }], stored, '转账成功')
  expect(toastShow).toHaveBeenCalledWith('转账成功，但上传图片失败！')
})
