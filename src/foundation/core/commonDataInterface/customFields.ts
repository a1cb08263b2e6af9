import { accepted, diraServices, type Envelope } from '../http'
import { filled } from '../http/sent'

/** How the user wants one field of a list or a template: whether, where and under which name. */
export interface CustomField {
  /** These two come with a field that has been saved. */
  id?: number | null
  optimisticLockVersion?: number | null
  /** The list or template that it belongs to. */
  type: string
  fieldKey: string
  fieldName?: string | null
  displayName?: string | null
  selectedFlag?: number | null
  requiredFlag?: number | null
  exportFlag?: number | null
  exportRequiredFlag?: number | null
  enableFlag?: number | null
  showOrder?: number | null
  cid?: number
}

/** Those of all lists and templates, where the query names no type. */
export async function getCustomFields(
  query: { types?: string[]; type?: string },
  refusal = '查询模板设置失败',
) {
  const reply = await diraServices.post<Envelope<CustomField[]>>(
    '/admin/inner/config/customField/queryList.ac',
    query,
  )
  const blank = { type: query.type ?? '', fieldKey: '' }
  return (accepted(reply, refusal) ?? []).map((field) => filled<CustomField>(blank, field))
}

export async function saveCustomFields(
  fields: CustomField[],
  refusal = '保存模板配置失败',
): Promise<Pick<Envelope, 'content'>> {
  const reply = await diraServices.post<Envelope>(
    '/admin/inner/config/customField/saveOrUpdateBatch.ac',
    fields,
  )
  accepted(reply, refusal)
  return reply
}

/** Gives the company's other users the same fields. Nobody waits for it or hears of a failure. */
export function copyCustomFieldsToOthers(fields: CustomField[]): void {
  const path = '/admin/inner/config/customField/saveOrUpdateBatchInOtherUser.ac'
  diraServices.post(path, fields, { ignoreError: true }).catch(() => undefined)
}
