/*
 * Drives the window that shows a card with its mini-program code and lets it be saved or shared as
 * a picture. The code is requested as soon as the window is set up; saving and sharing both take a
 * fresh snapshot of the box and differ only in what they do with it.
 */
import { type Ref, ref } from 'vue'
import { device } from '@/foundation/core/device'
import { unlessFailed } from '@/foundation/core/http'
import { showAlert, toastShow, useSave, withSpinner } from '@/foundation/platform'
import { pluginProxy, quietly, whilePatient } from '@/foundation/plugins'
import { checkPermission, socialsharing } from '@/foundation/services'
import { getBase64InHtml2canvas } from '@/foundation/services/pictures/snapshot'
import { getCardCode } from './api'
import type { MiniProgramKind, UserCard } from './types'

const SCALE = 5

/**
 * A picture still loading has `complete` false and is not counted as broken; one that failed is
 * complete with a natural width of 0.
 */
const isBroken = (picture: HTMLImageElement) => picture.complete && picture.naturalWidth === 0

async function download(picture: string) {
  // Without an album plugin the chain gives undefined, which is reported like a failed save.
  const isSaved = await quietly(pluginProxy.album?.saveImage(picture).then(() => true))
  if (!isSaved) toastShow('保存图片失败！')
  else if (device.isPhone) await showAlert('已成功保存图片', { title: '保存成功', button: '好的' })
  else toastShow('保存图片成功', { duration: 'short' })
}

export function useCardWindow(
  box: Readonly<Ref<HTMLElement | null>>,
  card: UserCard,
  kind: MiniProgramKind,
) {
  const code = ref<string>()
  const isLoading = ref(true)
  void unlessFailed(getCardCode(card, kind)).then((picture) => {
    code.value = picture
    isLoading.value = false
  })

  const { run } = useSave()
  const withPicture = (use: (picture: string) => Promise<unknown>) =>
    run(async () => {
      if (!(await checkPermission('BASE64_TO_GALLERY')) || !box.value) return
      if (Array.from(box.value.querySelectorAll('img')).some(isBroken)) {
        return toastShow('图片加载失败，请稍后重试')
      }
      // The spinner covers the snapshot alone and is gone before the picture is handed to the
      // album or the share sheet.
      await whilePatient(use(await withSpinner(getBase64InHtml2canvas(box.value, SCALE, 1))))
    })

  return {
    code,
    isLoading,
    save: () => withPicture(download),
    share: () => withPicture((picture) => quietly(socialsharing({ files: [picture] }))),
  }
}
