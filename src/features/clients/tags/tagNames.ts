import type { SaveTicket } from '@/foundation/core/http'
import { includeEmoji } from '@/foundation/core/text/texts'
import { checkRight, toastShow } from '@/foundation/platform'
import { promptName } from '@/foundation/widgets'
import { clientTagNameIsUnique, clientTagSave } from './api'
import type { ClientTag } from '../types'

export const MAX_TAG_LENGTH = 20

/** Tells whether the user may change tags, and tells her when she may not. */
export const mayEditTags = () =>
  checkRight('clientTagEdit', { toast: '无客户标签编辑权限,请联系管理员' })

type Naming = Pick<ClientTag, 'name'> & Partial<ClientTag>

async function findNameProblem(tag: Naming, ticket: SaveTicket) {
  if (!tag.name) return '请输入标签名称'
  if (includeEmoji(tag.name)) return '标签名称不能包含特殊字符'
  // The name may be taken by this very tag, saved by an attempt whose answer was lost.
  return ticket.pendingKey || (await clientTagNameIsUnique(tag)) ? undefined : '该标签已存在'
}

/** Tells whether the name will do, and tells the user when it will not. */
export async function checkTagName(tag: Naming, ticket: SaveTicket): Promise<boolean> {
  const problem = await findNameProblem(tag, ticket)
  if (problem) toastShow(problem)
  return !problem
}

/** Asks for a name and saves the tag. Tells whether there is a new one. */
export async function addTag(successText: string, firstName = ''): Promise<boolean> {
  if (!mayEditTags()) return false
  const isSaved = await promptName('新建标签', {
    name: firstName,
    maxlength: MAX_TAG_LENGTH,
    async save(name, ticket) {
      if (!(await checkTagName({ name }, ticket))) return undefined
      await clientTagSave(name, ticket)
      toastShow(successText)
      return true
    },
  })
  return isSaved ?? false
}
