/*
 * Loads the shop's notice into a reactive form, has its content edited and saves it. `opened`
 * keeps the notice as it was read, as the base for merging with a colleague's changes. `copy`
 * keeps the form as text, to tell on leaving whether anything is unsaved.
 */
import { reactive, ref } from 'vue'
import { accepted, diraServices, type Envelope, ifAccepted } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import {
  keepBoth,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { getUserAccResource } from '@/foundation/core/appContext'
import { addPictures } from '@/foundation/services'
import { editDescription } from '@/foundation/widgets'
import type { ShopNotice } from '../settingsTypes'

const PATH = '/admin/shop/wechat/wechatShop/notice'
const NEW_NOTICE: ShopNotice = { id: 0, title: '', content: '', state: 2 }

async function readNotice(): Promise<ShopNotice | undefined> {
  const reply = await diraServices.post<Envelope<ShopNotice>>(`${PATH}/getNotice.ac`)
  const stored = ifAccepted(reply)
  return stored ? filled(NEW_NOTICE, stored) : undefined
}

const choosePictures = async () =>
  (await addPictures({ module: 'goodsDesc' })).map(({ url }) => url)

/** What buyers would read of it, without its formats. */
export function plainText(html: string): string {
  // Markup without text still counts as content: '<p><img></p>' gives '[图片]', while an empty
  // string stays empty.
  const text = new DOMParser().parseFromString(html, 'text/html').body.textContent?.trim()
  return text || (html ? '[图片]' : '')
}

export function useNotice() {
  const screen = useScreen()
  // Spread into a new object, because `Object.assign` in the load would otherwise write into the
  // shared `NEW_NOTICE`.
  const notice = reactive({ ...NEW_NOTICE })
  let opened = NEW_NOTICE
  const copy = ref(JSON.stringify(notice))
  const load = useLoad(async () => {
    opened = (await readNotice()) ?? NEW_NOTICE
    Object.assign(notice, opened)
    copy.value = JSON.stringify(notice)
    return true
  })

  const { saving, run } = useSave()
  const saveNotice = () =>
    run(async (ticket) => {
      if (!notice.title.trim()) return toastShow('请输入公告标题！', { duration: 'short' })
      if (!notice.content) return toastShow('请输入公告内容！', { duration: 'short' })
      // A colleague may have changed the notice since it was opened.
      const stored = await whileHere(readNotice())
      const whole = stored ? await keepBoth(stored, opened, notice) : notice
      const saved = diraServices.post<Envelope>(`${PATH}/saveNotice.ac`, whole, { ticket })
      accepted(await withSpinner(saved))
      // Must come before `screen.back()`, or the check on leaving would ask about changes that are
      // already stored.
      copy.value = JSON.stringify(notice)
      toastShow('保存成功！')
      await screen.back()
    })

  screen.beforeLeave(
    () =>
      JSON.stringify(notice) === copy.value ||
      !getUserAccResource('shopConfigEdit') ||
      showConfirm('公告还没有保存，确认要返回？', { buttons: ['取消', '继续返回'] }),
  )

  async function editContent() {
    const content = await editDescription({
      title: '公告内容',
      html: notice.content,
      choosePictures,
    })
    // `undefined` means that the editor gave no answer. An empty string is an answer, and clears
    // the content.
    if (content !== undefined) notice.content = content
  }

  return { load, notice, saving, saveNotice, editContent }
}
