import { accepted, diraServices, type Envelope } from '../http'

/** How the user wants one field of a list or a template: whether, where and under which name. */
export interface CustomField {
  /** These two come with a field that has been saved. */
  id?: number
  optimisticLockVersion?: number
  /** The list or template that it belongs to. */
  type: string
  fieldKey: string
  displayName?: string | null
  selectedFlag?: number | null
  enableFlag?: number | null
  showOrder?: number | null
}

export async function getCustomFields(query: { types: string[] } | { type: string }) {
  type Reply = Envelope<CustomField[] | null | undefined>
  const reply = await diraServices.post<Reply>(
    '/admin/inner/config/customField/queryList.ac',
    query,
  )
  return accepted(reply, '查询模板设置失败') ?? []
}

export async function saveCustomFields(fields: CustomField[]): Promise<{ content?: string }> {
  const reply = await diraServices.post<Envelope>(
    '/admin/inner/config/customField/saveOrUpdateBatch.ac',
    fields,
  )
  accepted(reply, '保存模板配置失败')
  return reply
}

/** Gives the company's other users the same fields. Nobody waits for it or hears of a failure. */
export function copyCustomFieldsToOthers(fields: CustomField[]): void {
  const path = '/admin/inner/config/customField/saveOrUpdateBatchInOtherUser.ac'
  diraServices.post(path, fields, { ignoreError: true }).catch(() => undefined)
}
