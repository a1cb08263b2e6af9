/*
 * Lists staff page by page, narrowed by store and by whether they are enabled, and leads to the
 * editor. The query reads the chosen store and the tab, so both filters apply to each page that is
 * loaded.
 */
import { ref, shallowRef } from 'vue'
import { pickComStore } from '@/domain/company/pickers/stores'
import { getStaffPage } from '@/domain/company/staffApi'
import type { ComStoreOption, StaffListRow } from '@/domain/company/types'
import { identified } from '@/foundation/core/http/identified'
import { tip } from '@/foundation/core/remembered'
import { go, useScreen } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'

const showsTip = tip('subAccountWarpTip', { for: 'device', closed: '1' })

export function useStaffList() {
  const screen = useScreen<'eventmenu.userManList'>()
  const { storeId, storeName } = screen.params
  const store = shallowRef<ComStoreOption | undefined>(
    storeId ? { val: storeId, text: storeName ?? '所选门店' } : undefined,
  )
  const tab = ref('enabled')
  const list = usePagedList({
    // Any tab other than 'enabled' asks for the members who are not enabled.
    query: () => ({ storeId: store.value?.val, settingT: tab.value === 'enabled' }),
    load: getStaffPage,
    key: ({ id }) => id,
  })
  screen.onStale(['staff', 'stores'], list.reload)

  async function chooseStore() {
    const chosen = await pickComStore({
      selectedId: store.value?.val ?? 0,
      ofCompany: true,
      noneText: '全部门店',
      // A deleted store must not go on filtering the list.
      onSelectedDeleted: () => (store.value = undefined),
    })
    // A choice without a val, such as 0, removes the filter; no choice at all keeps the present
    // one.
    if (chosen) store.value = chosen.val ? chosen : undefined
  }

  const edit = (member: StaffListRow) =>
    go('eventmenu.userManEdit', { userId: identified(member, 'id').id })
  const add = () => go('eventmenu.userManEdit', {})

  return { list, store, tab, showsTip, chooseStore, edit, add }
}
