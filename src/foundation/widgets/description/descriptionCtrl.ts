import Squire from 'squire-rte'
import { onBeforeUnmount, onMounted, type Ref, ref } from 'vue'
import { cleanDescription } from './cleanDescription'

interface Format {
  text: string
  /** The element that the cursor is in while the format is on. */
  tag: string
  add: (editor: Squire) => unknown
  remove: (editor: Squire) => unknown
}

export const FORMATS: Format[] = [
  { text: '加粗', tag: 'B', add: (e) => e.bold(), remove: (e) => e.removeBold() },
  { text: '斜体', tag: 'I', add: (e) => e.italic(), remove: (e) => e.removeItalic() },
  { text: '下划线', tag: 'U', add: (e) => e.underline(), remove: (e) => e.removeUnderline() },
  { text: '列表', tag: 'UL', add: (e) => e.makeUnorderedList(), remove: (e) => e.removeList() },
]

/** A picture that was tapped carries a `tabindex` while it has its handles. That is no change. */
const htmlOf = (editor: Squire) => editor.getHTML().replace(/(<img [^>]*?) tabindex="-1"/g, '$1')

/** Makes `area` the editor of `html`. */
export function useDescription(area: Readonly<Ref<HTMLElement | null>>, html: string) {
  let editor: Squire | undefined
  /** What the editor made of `html`. */
  let asOpened = ''
  const formatsOn = ref<Format['tag'][]>([])
  const isEmpty = ref(false)

  function showState() {
    formatsOn.value = FORMATS.map(({ tag }) => tag).filter((tag) => editor?.hasFormat(tag))
    isEmpty.value = !area.value?.textContent?.trim() && !area.value?.querySelector('img')
  }

  onMounted(() => {
    if (!area.value) return
    editor = new Squire(area.value, { blockTag: 'P', sanitizeToDOMFragment: cleanDescription })
    editor.setHTML(html).moveCursorToEnd()
    asOpened = htmlOf(editor)
    for (const event of ['pathChange', 'input']) editor.addEventListener(event, showState)
    showState()
    if (isEmpty.value) editor.focus()
  })
  onBeforeUnmount(() => editor?.destroy())

  return {
    formatsOn,
    isEmpty,
    /** Cleaning must not rewrite what nobody has touched, so that comes back as it came. */
    content(): string {
      const edited = editor ? htmlOf(editor) : asOpened
      if (edited === asOpened) return html
      return isEmpty.value ? '' : edited
    },
    toggle({ tag, add, remove }: Format) {
      if (editor) (editor.hasFormat(tag) ? remove : add)(editor)
      showState()
    },
    undo: () => editor?.undo().focus(),
    /** The keyboard would cover the choice. Each picture gets a line of its own at the cursor. */
    async insertPictures(choose: () => Promise<string[]>) {
      editor?.blur()
      for (const url of await choose()) {
        editor?.saveUndoState().insertImage(url, { alt: '' })
        editor?.splitBlock(false)
      }
      showState()
    },
  }
}
