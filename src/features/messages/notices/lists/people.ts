/*
 * Builds two paged lists of people, one of fans and one of clients, in the common shape of an
 * `EntryList`. In both, the keyword and the filter values feed the `query` of the paged list, and
 * `load` hands that query with a page number to the service. The reply is then mapped to entries
 * with an id, a title and a note, and the id serves as the key of a row. Each call makes its own
 * keyword, filters and list, and the fan list also brings a tip that is filled in later.
 */
import { ref } from 'vue'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { shownNumber } from '@/foundation/core/text/phoneNumbers'
import {
  type ListPage,
  type OpenPeriod,
  refuseReversed,
  useFilters,
  usePagedList,
} from '@/foundation/widgets'
import type { ClientItem } from '@/domain/goods/types'
import { clientTagsFilter } from '@/features/clients/pickers/clientFields'
import { clientItemFilter } from '@/features/clients/pickers/clientFilter'
import type { ClientTag } from '@/features/clients/types'
import { getCouponClients } from '@/features/marketing/coupons/api'
import { getFansManagmentText } from '../api'
import { getUsers } from '../../officialAccount/api'
import type { Entry, EntryList } from './entryList'

const BUILT_IN_TIP =
  '如需获取公众号粉丝昵称和头像，请在客户关注公众号后提醒客户查看自动回复消息或主动发送“授权”，点击<b>【授权您的微信昵称和头像】</b>，即可获取'

/**
 * Every field may be missing, since the filters start as an empty object. A 0 is a choice of its
 * own here, so test for undefined and not for a falsy value.
 */
interface FansFilters {
  subscribe?: number
  relatedClient?: number
  followed?: OpenPeriod
}

/** Followers of the official account, by their `openid`. */
export function useFansList(): EntryList {
  const keyword = ref('')
  const tip = ref('')
  const filters = useFilters<FansFilters>(
    () => ({}),
    () => [
      {
        kind: 'chips',
        key: 'subscribe',
        label: '关注状态',
        options: [
          { value: 1, text: '已关注' },
          { value: 0, text: '已取消关注' },
        ],
      },
      {
        kind: 'chips',
        key: 'relatedClient',
        label: '关联客户',
        options: [
          { value: 1, text: '已关联' },
          { value: 0, text: '未关联' },
        ],
      },
      {
        kind: 'period',
        key: 'followed',
        label: '关注时间',
        optional: true,
        openEnded: true,
        maxDays: Infinity,
        check: refuseReversed('开始时间不得大于结束时间！'),
      },
    ],
  )
  const list = usePagedList({
    // The period is split into two flat times, while the chips go out under their own keys. With
    // `subscribe` 1 and a period that has only a begin, the query holds `subscribe` 1, that
    // `startTime` and an undefined `endTime`. An empty keyword becomes undefined.
    query: () => {
      const { followed, ...states } = filters.values.value
      const nickname = keyword.value || undefined
      return { ...states, nickname, startTime: followed?.begin, endTime: followed?.end }
    },
    async load(page, query): Promise<ListPage<Entry>> {
      // The query comes first here, but `getCouponClients` below takes the page first.
      const { rows, total } = await getUsers(query, page)
      return {
        total,
        rows: rows.map(({ openid, nickname, clientName, subscribeTime }) => ({
          id: openid,
          title: nickname,
          note: clientName ? `客户：${clientName}` : `${dateFormat(subscribeTime, DATE)} 关注`,
        })),
      }
    },
    key: ({ id }) => id,
  })
  // This is not awaited, so the list is returned while the tip is still empty. A failed request is
  // turned into an empty text, which then gets the built-in tip just as an empty reply does.
  void getFansManagmentText()
    .catch(() => '')
    .then((text) => (tip.value = text || BUILT_IN_TIP))
  return {
    list,
    keyword,
    placeholder: '粉丝昵称',
    filters,
    tip,
    emptyText: '没有找到粉丝',
    emptyHint: '邀请客户关注公众号后，会出现在这里',
  }
}

/**
 * `tags` is required because the query maps over it without a check; the start value supplies the
 * empty array.
 */
interface ClientFilters {
  clientItem?: Pick<ClientItem, 'id' | 'name'>
  tags: ClientTag[]
}

export function useClientList(): EntryList {
  const keyword = ref('')
  const filters = useFilters<ClientFilters>(
    () => ({ tags: [] }),
    () => [clientItemFilter('clientItem'), clientTagsFilter('tags')],
  )
  const list = usePagedList({
    // The filters hold whole objects, but only their ids are sent: tags with the ids 4 and 7
    // become `clientTagIds` [4, 7], and no tags an empty array. An empty keyword goes out as an
    // empty string, unlike in the fan list.
    query: () => ({
      searchKey: keyword.value,
      clientItem: filters.values.value.clientItem?.id,
      clientTagIds: filters.values.value.tags.map(({ id }) => id),
    }),
    async load(page, query): Promise<ListPage<Entry>> {
      const { rows, total } = await getCouponClients(page, query)
      return {
        total,
        rows: rows.map(({ clientId, clientName, cellphone }) => ({
          id: clientId,
          title: clientName,
          note: shownNumber(cellphone),
        })),
      }
    },
    key: ({ id }) => id,
  })
  return {
    list,
    keyword,
    placeholder: '名称/拼音/电话/卡号',
    filters,
    emptyText: '没有找到客户',
  }
}
