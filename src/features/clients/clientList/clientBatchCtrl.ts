/*
 * Changes many clients at once, working on ticks that the caller owns. The search starts from the
 * keyword and filters handed in, and its rows feed the selection. Each action first demands at
 * least one tick, then asks for confirmation, and sends the ids in one call.
 */
import { checkRight, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { showActions, useTicks, type RowKey } from '@/foundation/widgets'
import { batchUpdateClientItem, batchUpdateClientShopVisible } from '../api'
import { pickClientItem } from '@/domain/goods/pickers/clientItems'
import { getClientRows } from '../searchApi'
import type { ClientListRow } from '../types'
import { useClientSearch, type SearchStart } from './useClientSearch'

export interface ClientBatchProps {
  start: SearchStart
  ticked: Map<RowKey, ClientListRow>
}

export function useClientBatch({ start, ticked }: ClientBatchProps) {
  const search = useClientSearch(getClientRows, start)
  const selection = useTicks({ rows: search.list.rows, key: (client) => client.clientId }, ticked)

  function hasTicks(): boolean {
    if (ticked.size === 0) toastShow('请选择客户再进行操作！')
    return ticked.size > 0
  }

  // Declining leaves the ticks as they are. Once the update has been tried, ticks and keyword are
  // cleared whether it worked or threw, and an error still reaches the caller.
  async function confirmAndRun(question: string, update: (ids: number[]) => Promise<string>) {
    if (!(await showConfirm(question))) return
    const selectClientIds = selection.selected.value.map(({ clientId }) => clientId)
    try {
      toastShow(await withSpinner(update(selectClientIds)))
    } finally {
      selection.set([])
      search.searchKey.value = ''
    }
  }

  async function changeClientItem() {
    if (!hasTicks()) return
    if (!checkRight('editClientItemType', { toast: '权限不足，请联系贵公司负责人授权!' })) return
    const item = await pickClientItem()
    if (!item) return
    await confirmAndRun(`确认将客户分类修改为【${item.name}】`, (ids) =>
      batchUpdateClientItem(ids, item.id),
    )
  }

  // The verb serves both the button and the question, so it has to agree with the state: 1 goes
  // with allowing, 0 with forbidding.
  const shopVisibility = (verb: string, viewShopState: 0 | 1) => ({
    text: `${verb}访问微商城/商品云相册`,
    run: () =>
      confirmAndRun(`确认${verb}所选客户访问微商城/商品云相册?`, (ids) =>
        batchUpdateClientShopVisible(ids, viewShopState),
      ),
  })

  return {
    search,
    selection,
    changeClientItem,
    changeShopVisibility: () =>
      hasTicks() && showActions([shopVisibility('允许', 1), shopVisibility('禁止', 0)]),
  }
}
