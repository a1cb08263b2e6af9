import { clientListQuery, keywordQuery } from '../searchApi'
import type { Client, ClientTag } from '../types'
import { getAllTags } from './api'

export type TagHolder = Pick<
  Client,
  'id' | 'clientName' | 'clientTagRelationVOList' | 'clientTagIds'
>

async function idsInList({ id, clientName }: TagHolder, page = 1): Promise<number[] | undefined> {
  const { rows, total } = await clientListQuery({ page, ...keywordQuery(clientName) })
  const row = rows.find((one) => one.id === id)
  if (row || page >= total) return row?.clientTagIds
  return idsInList({ id, clientName }, page + 1)
}

/**
 * The tags of a saved client. Her record need not tell them, and then her row of the client list does.
 * Nothing when neither knows.
 */
export async function getHeldTags(client: TagHolder): Promise<ClientTag[] | undefined> {
  const told = client.clientTagRelationVOList
  if (told) return told.map(({ tagId, name }) => ({ id: tagId, name }))
  const ids = client.clientTagIds ?? (await idsInList(client))
  if (!ids?.length) return ids && []
  return (await getAllTags()).filter(({ id }) => ids.includes(id))
}
