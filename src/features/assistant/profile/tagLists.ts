import { TagType } from './profileTypes'

/** The lists to which a company can add, with the words of their name dialogs. */
export const TAG_LISTS = {
  firstCategory: {
    type: TagType.firstCategory,
    title: '请输入大类名称',
    taken: '存在同名的类目',
  },
  secondCategory: {
    type: TagType.secondCategory,
    title: '请输入小类名称',
    taken: '存在同名的类目',
  },
  clientFeature: {
    type: TagType.clientFeature,
    title: '请输入客群特点名称',
    taken: '存在同名的货品客群特点',
  },
  role: { type: TagType.role, title: '请输入角色名称', taken: '存在同名的角色' },
  applyAge: {
    type: TagType.applyAge,
    title: '请输入货品适合年龄段',
    taken: '存在同名的货品适合年龄段',
  },
} as const

export type TagListName = keyof typeof TAG_LISTS
