import { anyRight } from '@/foundation/core/appContext'
import type { DocumentKind } from '@/domain/documents/kinds'
import type { Room } from '@/foundation/platform'

const edit = 'storeOrderEdit'

/** Like a count, it corrects the stock without a party, and so takes the count's rights. */
const right = () => anyRight(edit, 'storeOrderConfirm')

export const assemblyScreens = {
  'eventmenu.assemblyList': { load: () => import('./assemblyList/AssemblyList.vue'), right },
  'eventmenu.assemblyEdit': { load: () => import('./assemblyEdit/AssemblyEdit.vue'), right },
} satisfies Room['screens']

/** It has no paper, and its editor's screen also shows the booked ones. */
export const ASSEMBLY: DocumentKind = {
  prefix: 'ZZ',
  numberKey: 'ordersSn',
  orderType: 0,
  states: {
    list: 'eventmenu.assemblyList',
    detail: 'eventmenu.assemblyEdit',
    editor: () => 'eventmenu.assemblyEdit',
  },
  rights: { view: edit, edit, print: edit },
  paths: { list: '/admin/inner/goods/assembly/assemblyOrdersListJSON.ac' },
  texts: { name: '组装拆卸单', list: '组装拆卸', booked: '已完成' },
}
