import { checkRight, showConfirm, toastShow, useSave, withSpinner } from '@/foundation/platform'
import { storeAtOnce } from '../documentApi'
import { markBooksStale } from '../staleMarks'
import type { ShownDocument } from './useShownDocument'

const WAYS = {
  out: { word: '出库', right: 'storeOutOrderApproval' },
  in: { word: '入库', right: 'storeInOrderApproval' },
} as const

/** Gives the action that stores out, or in, all goods of the document that still wait. */
export function useStoreAtOnce(
  { kind, ordersSn, detail }: ShownDocument,
  way: keyof typeof WAYS,
  path: string,
  /** What more the request says. */
  more: () => object = () => ({}),
  numberKey = kind.numberKey,
) {
  const { word, right } = WAYS[way]
  const { run } = useSave()

  return () =>
    run(async (ticket) => {
      if (!checkRight(right, { toast: `您的权限不足，无法进行${word}操作！` })) return
      if (!(await showConfirm(`您确定要进行全部${word}操作？`))) return
      const request = storeAtOnce(path, { [numberKey]: ordersSn, ...more() }, ticket)
      const warning = await withSpinner(request).catch((error: unknown) => {
        // A refusal may mean that somebody else has done it.
        void detail.reload()
        throw error
      })
      toastShow(warning ? `${word}成功！\n${warning}` : `${word}成功！`)
      markBooksStale()
      await withSpinner(detail.reload())
    })
}
