import { anyRight } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { checkRight, fromHere } from '@/foundation/platform'
import { groupedItems, type MenuItem } from '@/foundation/widgets'

interface CopyTarget {
  /** The kind that is made, such as "采购单". */
  name: string
  /** The state of its editor, which may belong to any room. */
  editor: string
  /** One of them is enough. */
  rights: Right[]
  /** What the editor is given. Nothing when no copy is made, and the user knows why. */
  params: () => object | undefined | Promise<object | undefined>
}

function itemOf({ name, editor, rights, params }: CopyTarget): MenuItem {
  async function run() {
    if (!checkRight(anyRight(...rights), { toast: '权限不足，请联系贵公司负责人进行授权！' }))
      return
    const { replaceByName } = fromHere()
    const given = await params()
    return given && replaceByName(editor, given)
  }
  return { text: `复制为${name}`, icon: 'description-o', run }
}

/** The menu's entry that starts a new document from the shown one, in the detail's place. */
export const copyItem = (...targets: CopyTarget[]) =>
  groupedItems('复制单据', 'description-o', targets.map(itemOf))
