/*
 * Holds the fields by which lists of clients can be filtered, with the helpers that turn a chosen
 * value into text. CLIENT_FIELDS puts them together for one filter panel, while the functions that
 * take a `key` let other panels use the same field under a name of their own. What such a field's
 * `pick` answers is what its `text` has to be able to show.
 */
import { shopFilter, staffFilter } from '@/domain/company/pickers/filterFields'
import type { FilterField } from '@/foundation/widgets'
import { checkCreated, type ClientFilters } from '../rules/listQuery'
import type { ClientTag } from '../types'
import { pickClientTags } from './tags'

/**
 * Offered ahead of the staff in the saler filter, with 0 in the place of a staff id.
 */
export const NO_SALER = { val: 0, text: '未归属' }

/**
 * The position is the value: '启用', '停用' become 1 and 2 after 0 for '全部'. Reordering the texts
 * therefore changes what is asked for.
 */
const allOr = (...texts: string[]) => ['全部', ...texts].map((text, value) => ({ value, text }))

export const DEBT_TYPES = allOr('有欠款', '有余额', '已结清')

/**
 * Gives no text for 0, which narrows nothing, nor for a number outside the list; 3 gives '已结清'.
 */
export const debtText = (type: number) => (type ? DEBT_TYPES[type]?.text : undefined)
export const tagsText = (tags: readonly Pick<ClientTag, 'name'>[]) =>
  tags.map(({ name }) => name).join('、')
export const pickFilterTags = (selected?: readonly Pick<ClientTag, 'id'>[]) =>
  pickClientTags({ selected, isFilter: true })

/**
 * The generic `Key` with `as const` keeps the literal key in the type, so it can be matched with a
 * key of the panel's filters.
 */
export const clientTagsFilter = <Key extends string>(key: Key) =>
  ({ kind: 'picker', key, label: '客户标签', pick: pickFilterTags, text: tagsText }) as const

/** How a client came to the company. */
export const sourceFilter = <Key extends string>(key: Key) =>
  ({
    kind: 'chips',
    key,
    label: '注册来源',
    options: [
      { value: undefined, text: '全部' },
      { value: 1, text: '商家录入' },
      { value: 2, text: '商城注册' },
    ],
  }) as const

/**
 * Shared base of the period field: CLIENT_FIELDS spreads it and adds its own length limit and
 * check.
 */
export const CREATED_FILTER = {
  kind: 'period',
  key: 'created',
  label: '创建时间',
  optional: true,
  untilToday: true,
  openEnded: true,
} as const

/** What a list of clients can be narrowed by. */
export const CLIENT_FIELDS: FilterField<ClientFilters>[] = [
  { kind: 'chips', key: 'showDebtType', label: '欠款情况', options: DEBT_TYPES },
  { kind: 'chips', key: 'enabled', label: '客户状态', options: allOr('启用', '停用') },
  clientTagsFilter('tags'),
  staffFilter('saler', '销售员', { first: [NO_SALER] }),
  shopFilter('storeUser', { ofCompany: true }),
  { kind: 'text', key: 'area', label: '地区', placeholder: '省、市、区或街道' },
  { kind: 'chips', key: 'memberShop', label: '商城会员', options: allOr('是', '否') },
  sourceFilter('source'),
  { kind: 'chips', key: 'componentUser', label: '公众号粉丝', options: allOr('是', '否') },
  { kind: 'chips', key: 'viewShopState', label: '访问微商城', options: allOr('允许', '禁止') },
  { ...CREATED_FILTER, maxDays: Infinity, check: checkCreated },
]
