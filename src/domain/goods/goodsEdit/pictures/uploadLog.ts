/*
 * Turns the events of a picture upload into entries of the step log. A single picture and a batch
 * are logged in different words, and the end of a batch adds its totals.
 */
import type { UploadObserver } from '@/foundation/services/pictures/types'
import type { StepLog } from '@/foundation/core/log'

const FILE_OPTIONS = { mimeType: 'image/jpeg', chunkedMode: false }

/** Support searches the step log for these words when a picture has not arrived. */
export function uploadLog(logStep: StepLog): UploadObserver {
  return {
    onStart({ addresses, done, fileName }) {
      const total = addresses.length
      const file = { imageURI: addresses[done], fileKey: 'file', fileName, ...FILE_OPTIONS }
      if (total === 1) return logStep('上传商品图片 uploadPhoto', file)
      // `done` counts the finished pictures and is also the index of the current one. With 1 of 3
      // done, the last two addresses are logged, then "2/3".
      const imageURIs = JSON.stringify(addresses.slice(done))
      logStep('uploadPhotoBatch 商品管理批量上传相片', { imageURIs })
      logStep(`商品管理批量上传相片 uploadPhotoBatch 正在上传中${done + 1}/${total}`, file)
    },
    onTooLarge: () => logStep('resolveLocalFileSystemURL,图片大小不能大于10M'),
    onFormRequest: (ossUrl) => logStep('resolveLocalFileSystemURL', { ossUrl }),
    onBatchEnd: ({ uploaded, failed, large }) =>
      logStep(
        `uploadPhotoBatch 图片全部上传完成,图片上传成功:${uploaded},上传失败:${failed},其中${large}张图片大于10M `,
      ),
  }
}
