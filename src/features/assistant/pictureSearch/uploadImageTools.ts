import { createStepLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { checkGoodsImages, uploadGoodsImages } from './pictureApi'

/**
 * Puts the pictures of these goods into the index, and answers how many goods have none. When either
 * step is refused, nothing has been uploaded.
 */
export async function uploadImage(goodsSns: string[]): Promise<number> {
  const startedAt = dateFormat(Date.now(), 'yyyy-MM-dd hh:mm:ss')
  const log = createStepLog(`UPLOAD_IMAGE_FILE_ALI_LOG_KEY_${startedAt}`)
  log('检查商品图片', { count: goodsSns.length })
  const lacking = new Set(await checkGoodsImages(goodsSns))
  const pictured = goodsSns.filter((goodsSn) => !lacking.has(goodsSn))
  log('上传商品图片', { count: pictured.length, lacking: lacking.size })
  const lost = pictured.length > 0 ? await uploadGoodsImages(pictured) : []
  log('上传完成', { lost: lost.length })
  return lacking.size + lost.length
}
