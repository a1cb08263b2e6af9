import { toSpecValue } from './records'
import {
  accepted,
  diraServices,
  listOf,
  RequestError,
  StatusCode,
  type Envelope,
  type RequestOptions,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { stableSort } from '@/foundation/core/collections/sorting'
import type { Spec, SpecGroup, SpecValue } from '../types'
import { toastShow } from '@/foundation/platform'
import { groupValues, MAX_SPECS } from '../rules/specDictionary'
import type { SpecDetail, SpecTemplate, SpecValueDraft, ValueGroup } from '../types/specs'

interface AskOptions extends RequestOptions {
  /** The message of a refusal that gives no reason. */
  fallback?: string
  /** The back end's word of success is shown to the user, or this one where it has none. */
  announce?: boolean | string
  /** An answer without the new record is a failure, whatever its status. */
  creates?: boolean
}

/** Some of these actions give the reason for a refusal in `object`, the others in `content`. */
async function ask<Payload>(
  path: string,
  body?: object,
  { fallback, announce, creates, ...options }: AskOptions = {},
) {
  const reply = await diraServices.post<Envelope<Payload>>(path, body, options)
  const isRefused = reply.statusCode !== StatusCode.success
  const content = isRefused && typeof reply.object === 'string' ? reply.object : reply.content
  const payload = accepted({ ...reply, content }, fallback) ?? undefined
  if (creates && !payload) throw new RequestError('refused', { status: 200, message: fallback })
  if (announce) toastShow(content || (announce === true ? '保存成功' : announce))
  return payload
}

/** The company's specs, default ones first. */
export async function getPropertyList(): Promise<Spec[]> {
  const reply = await ask<{ rows: Spec[] }>(
    '/admin/inner/goods/property/getPropertyList.ac',
    { page: 1, pageSize: MAX_SPECS },
    { fallback: '查询规格出错' },
  )
  const rows = (reply?.rows ?? []).map((sent) => filled<Spec>({ id: 0, name: '' }, sent))
  return stableSort(rows, (a, b) => Number(b.defaultType === 1) - Number(a.defaultType === 1))
}

/** As the back end has it: a spec may have values without any group. */
export async function getSpecDetail(id: number): Promise<SpecDetail> {
  const path = '/admin/inner/goods/property/getPropertyDetailById.ac'
  const detail = await ask<SpecDetail>(path, { id }, { fallback: '查询规格出错' })
  return {
    propertyValueGroupVOList: (detail?.propertyValueGroupVOList ?? []).map((sent) =>
      filled<SpecGroup>({ id: 0, propertyId: id, name: '' }, sent),
    ),
    propertyValueVOList: (detail?.propertyValueVOList ?? []).map(toSpecValue),
  }
}

export const getPropertyDetailById = async (id: number): Promise<ValueGroup[]> =>
  groupValues(await getSpecDetail(id))

/** A name passes unless it is known to be taken: the save refuses one that is. */
const isFree = async (path: string, question: object) =>
  (await ask<boolean>(path, question)) !== false

export const isSpecNameFree = (name: string) =>
  isFree('/admin/inner/goods/property/propertyNameIsUnique.ac', { name })

export async function createSpec(name: string, ticket: SaveTicket): Promise<Spec> {
  const saved = await ask<Spec>(
    '/admin/inner/goods/property/propertysSave.ac',
    { name },
    { ticket, announce: true, creates: true, fallback: '新增规格失败!' },
  )
  return filled<Spec>({ id: 0, name }, saved)
}

export const updateSpec = ({ id, name, defaultType }: Spec, ticket?: SaveTicket) =>
  ask(
    '/admin/inner/goods/property/propertyUpdate.ac',
    { id, name, defaultType },
    { ticket, announce: true },
  )

export const deleteSpecs = (ids: number[]) =>
  ask('/admin/inner/goods/property/propertyBatchDelete.ac', { ids }, { announce: '删除成功' })

/** Each with the `entry` that an import sends back as it came: it may hold more than is shown. */
export async function getSpecTemplates() {
  const address = `${ServerConfig.cdnServer}/res/business/download/zel/data/specImport.json`
  const blank = { name: '', groups: [] }
  const entries = listOf(await diraServices.fullPathHttpGet<SpecTemplate[]>(address))
  return entries.map((entry) => ({ ...filled<SpecTemplate>(blank, entry), entry }))
}

export const importProperty = (entry: Sent<SpecTemplate>, ticket: SaveTicket) =>
  ask('/admin/inner/goods/property/importProperty.ac', entry, { ticket })

/** Fails with the reason when these specs may not leave the stored goods item. */
export const propertyBatchCheckApi = (spuId: number, ids: number[]) =>
  ask('/admin/inner/goods/property/propertyBatchCheck.ac', { spuId, ids })

/** Fails with the reason when these values may not leave the stored goods item. */
export const propertyValueCheckApi = (spuId: number, idList: number[]) =>
  ask('/admin/inner/goods/property-value/propertyValueCheckIds.ac', { spuId, idList })

export const isGroupNameFree = (propertyId: number, name: string) =>
  isFree('/admin/inner/goods/property-value-group/propertyValueGroupNameIsUnique.ac', {
    name,
    propertyId,
  })

/** One that comes by itself, with its first value, has no ticket and is not told of. */
export async function createGroup(propertyId: number, name: string, ticket?: SaveTicket) {
  const saved = await ask<SpecGroup>(
    '/admin/inner/goods/property-value-group/propertyValueGroupSave.ac',
    { propertyId, name },
    { ticket, announce: !!ticket, creates: true, fallback: '新增规格分组失败' },
  )
  return filled<SpecGroup>({ id: 0, propertyId, name }, saved)
}

export const updateGroup = ({ id, propertyId, name }: SpecGroup) =>
  ask('/admin/inner/goods/property-value-group/propertyValueGroupUpdate.ac', {
    id,
    propertyId,
    name,
  })

export const deleteGroup = (id: number) =>
  ask('/admin/inner/goods/property-value-group/propertyValueGroupDelete.ac', undefined, {
    params: { id },
    announce: '删除成功',
  })

export const isValueNameFree = (propertyId: number, name: string) =>
  isFree('/admin/inner/goods/property-value/propertyValueNameIsUnique.ac', {
    name,
    propertyId,
  })

export async function saveValue(value: SpecValueDraft, ticket: SaveTicket): Promise<SpecValue> {
  const saved = value.id
    ? await ask<SpecValue>('/admin/inner/goods/property-value/propertyValueUpdate.ac', value, {
        ticket,
        announce: true,
      })
    : await ask<SpecValue>('/admin/inner/goods/property-value/propertyValueSave.ac', value, {
        ticket,
        announce: '新增规格值成功',
        creates: true,
        fallback: '新增规格值失败',
      })
  return filled(toSpecValue(value), saved)
}

type NewValue = Pick<SpecValue, 'propertyId' | 'name'>

/** Whether none of the names is taken within its spec. */
export const areValueNamesFree = (values: readonly NewValue[]) =>
  isFree(
    '/admin/inner/goods/property-value/batchPropertyValueNameIsUnique.ac',
    values.map(({ name, propertyId }) => ({ name, propertyId })),
  )

export async function saveValues(values: readonly NewValue[], ticket: SaveTicket) {
  const saved = await ask<SpecValue[]>(
    '/admin/inner/goods/property-value/batchPropertyValueSave.ac',
    values.map(({ name, propertyId }) => ({ defaultType: 0, status: 1, propertyId, name })),
    { ticket, creates: true, announce: '新增规格值成功', fallback: '新增规格值失败' },
  )
  return (saved ?? []).map(toSpecValue)
}

export const deleteValue = (id: number) =>
  ask('/admin/inner/goods/property-value/propertyValueDelete.ac', undefined, { params: { id } })

export const saveValueOrder = ({ id, propertyId, values }: ValueGroup) =>
  ask('/admin/inner/goods/property-value/propertyValueMove.ac', {
    propertyId,
    groupId: id,
    propertyValueVOList: values,
  })
