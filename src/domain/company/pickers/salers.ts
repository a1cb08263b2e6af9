import type { Saler } from '../types'
import { allPages } from '@/foundation/core/http/allPages'
import { chooseMany, chooseOne } from '@/foundation/widgets'
import { getAllStaff, getEnabledStaffPage, getSalers } from '../api'
import { getColleagues } from '../staffApi'

interface SalerPicker {
  selectedId?: number | null
  /** For staff in another role, such as "选择制单人". */
  title?: string
  placeholder?: string
  /** Entries before the staff, such as "未归属" in a filter. */
  first?: Saler[]
  isSearchParam?: boolean
  /** Offers all staff of the company, and not only those of the user's shops. */
  ofCompany?: boolean
}

export const pickSaler = ({
  selectedId,
  title = '选择销售员',
  placeholder = title.replace('选择', '搜索'),
  first = [],
  isSearchParam,
  ofCompany,
}: SalerPicker = {}) =>
  chooseOne({
    title,
    items: async () => [
      ...first,
      ...(await (ofCompany ? getAllStaff() : getSalers({ isSearchParam }))),
    ],
    key: (saler) => saler.val,
    text: (saler) => saler.text,
    selected: selectedId,
    searchable: true,
    placeholder,
  })

/** Who is to be in charge of a warehouse. */
export const pickAdministrator = (selected?: number) =>
  chooseOne({
    title: '选择负责人',
    items: () => allPages(getEnabledStaffPage),
    key: (member) => member.val,
    text: (member) => member.text,
    selected,
  })

/** Several of the enabled members of the staff list. */
export async function pickColleagues(title: string, selected: readonly Saler[]) {
  const chosen = await chooseMany({
    title,
    items: getColleagues,
    key: (member) => member.id,
    text: (member) => member.realName,
    note: (member) => member.storeName,
    selected: selected.map(({ val }) => val),
  })
  return chosen?.map(({ id, realName }): Saler => ({ val: id, text: realName }))
}
