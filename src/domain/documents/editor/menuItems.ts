/*
 * Puts together the menu entries of an editor, from which its page picks. Some are ready items,
 * others are functions that take the page's own request and give an item or false. Printing and
 * sharing first make sure that nothing is unsaved; deleting asks the user and checks again before
 * it sends the request.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { fromHere, markStale, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import type { MenuItem } from '@/foundation/widgets'
import { openOrderNotes } from '../notes/openOrderNotes'
import { isCollected } from '../rules/payments'
import type { EditorWith } from './editor'
import type { LineList } from './useLineList'
import type { Payments } from './usePayments'
import type { Unsaved } from './useUnsaved'

type Item = MenuItem | false

/** The entries that an editor's menu is put together from. One that does not apply is `false`. */
export function editorMenuItems(
  editor: EditorWith<'save'> & { lines?: LineList; paying?: Payments },
  unsaved: Unsaved,
) {
  const { back, replaceByName } = fromHere()
  const { document } = editor.kind
  const ordersSn = editor.saved.value?.ordersSn
  // A function, as payments may come in while the menu exists; deleteDraft needs the state of the
  // moment.
  const isPartlyPaid = () => !editor.booked && editor.paying?.payments.value.some(isCollected)
  // Once the document is booked there is no draft number, which turns printing, sharing and
  // deleting here into false.
  const draftSn = editor.booked ? undefined : ordersSn

  /** Papers and links are made by the back end, so what is on the screen has to be there first. */
  async function isSavedFor(purpose: '打印' | '分享') {
    const buttons = ['取消', `保存并${purpose}`] as const
    if (unsaved.isUnsaved.value && (await showConfirm('单据有未保存的修改', { buttons }))) {
      await editor.save.saveDraft()
    }
    // Read anew after the save: if the user cancelled or changes are still unsaved, the answer is
    // false and nothing is printed or shared.
    return !unsaved.isUnsaved.value
  }

  async function deleteNow(request: () => Promise<void>) {
    // Marked on failure too, since a request that lost its answer may still have deleted the
    // draft.
    await withSpinner(request()).finally(() => markStale('documents'))
    unsaved.close()
    toastShow('删除成功')
    await back()
  }

  async function deleteDraft(request: () => Promise<void>, ownQuestion?: string) {
    const question = { title: '谨慎操作', buttons: ['取消', '继续删除'], danger: true } as const
    // The text the user last agreed to. Deletion needs a further round that comes to the same
    // text: if a payment arrives during the plain question, the next round finds the partly paid
    // text, which differs, and asks again. If nothing changes, the second round deletes without
    // another question. Each round begins with mayDelete, so a false from it ends the matter even
    // after the user has agreed.
    let answered: string | undefined
    // The client may also pay while the question stands open.
    while (await editor.save.mayDelete()) {
      const text = isPartlyPaid()
        ? '该单已部分支付，若删除请自行线下退款，您确定删除吗？'
        : (ownQuestion ?? `您确认要删除该${document.texts.name}？`)
      if (text === answered) return deleteNow(request)
      if (!(await showConfirm(text, question))) return
      answered = text
    }
  }

  const createNewOrder = () => replaceByName(document.states.editor())

  return {
    newDocument: { text: '新开一单', icon: 'add-o', run: createNewOrder },
    scanSettings: !isPartlyPaid() &&
      !!editor.lines && {
        text: '扫码设置',
        icon: 'scan',
        run: editor.lines.openScanSettings,
      },
    notes: ordersSn !== undefined && {
      text: '留言',
      icon: 'chat-o',
      run: () => openOrderNotes(ordersSn, document),
    },
    draftSn,
    printDraft: (print: (ordersSn: string) => Promise<void>, text = '单据打印'): Item =>
      draftSn !== undefined &&
      getUserAccResource(document.rights.print) && {
        text,
        icon: 'printer',
        run: async () => (await isSavedFor('打印')) && print(draftSn),
      },
    shareDraft: (share: (ordersSn: string) => Promise<unknown>, text = '微信分享'): Item =>
      draftSn !== undefined && {
        text,
        icon: 'share-o',
        run: async () => (await isSavedFor('分享')) && share(draftSn),
      },
    deleteDraft: (
      right: Right,
      request: (ordersSn: string) => Promise<void>,
      question?: string,
    ): Item =>
      draftSn !== undefined &&
      getUserAccResource(right) && {
        text: '删 除',
        icon: 'delete-o',
        danger: true,
        run: () => deleteDraft(() => request(draftSn), question),
      },
  }
}
