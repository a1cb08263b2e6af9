import { ref, type Ref } from 'vue'
import { openDialog } from '@/foundation/platform'
import NoticeBox from './NoticeBox.vue'

export interface Notice {
  content?: string
  title?: string
  okText?: string
  cancelText?: string
}

const CANCEL = '取消'

/** A group of notices that the user did not ask for. Beyond `maxCount`, the oldest gives way. */
export function createConfirm(maxCount = 3) {
  const open: Ref<boolean>[] = []

  function withdraw(notice?: Ref<boolean>) {
    if (notice) notice.value = true
  }

  /** Answers true when confirmed, false when refused in words of its own, and otherwise nothing. */
  async function show(notice: Notice = {}): Promise<boolean | undefined> {
    const { content = '有新的通知', okText = '确认', cancelText = CANCEL } = notice
    if (open.length >= maxCount) withdraw(open.shift())
    const withdrawn = ref(false)
    open.push(withdrawn)
    const props = {
      title: notice.title || '提示',
      message: content,
      buttons: [cancelText, okText],
      isWithdrawn: () => withdrawn.value,
    }
    const button = await openDialog(NoticeBox, props, { isNotice: true })
    if (open.includes(withdrawn)) open.splice(open.indexOf(withdrawn), 1)
    if (button === 2) return true
    return button === 1 && cancelText !== CANCEL ? false : undefined
  }

  return { show, closeConfirm: () => withdraw(open.pop()) }
}
