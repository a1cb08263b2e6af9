import { ref, shallowRef } from 'vue'
import { scanCode } from '@/foundation/services'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { isStopped } from '@/foundation/core/numbers/flags'
import { checkRight, go, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { useWindow } from '@/foundation/platform/windows/windows'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { usePagedList, useTicks } from '@/foundation/widgets'
import { toClientChoice } from '../api'
import {
  findClientsByCard,
  searchActiveClients,
  searchAllClients,
  searchClients,
} from '../searchApi'
import { showClientItemMenu } from '@/domain/goods/pickers/clientItems'
import { openClaimPage } from '../memberCard/claimPage'
import { useClientNames } from '../names'
import type { ClientChoice } from '../types'
import type { ClientItem } from '@/domain/goods/types'

export interface ClientPickerProps {
  /** For an order or a receipt: stopped clients are left out, and a client can be added. */
  type?: 'sale'
  /** A client can be added here, too. */
  mayAdd?: boolean
  /** Offers the anonymous client, answered as `val` 0 without a name. */
  anonymous?: boolean
  selectedId?: number
  searchKey?: string
  /** Asked before she is the answer. It tells the user why not. */
  mayChoose?(client: ClientChoice): boolean | Promise<boolean>
  /** A scanned member card finds its holder, but does not choose her. */
  ignoresCards?: boolean
  /** Several are chosen. These are already, in the order of ticking. */
  ticked?: ClientChoice[]
}

export interface PickedClient extends ClientChoice {
  /** She was tapped in the list, not found by her card or just added. */
  isClick: boolean
}

export function useClientPicker(props: ClientPickerProps, emit: (clients: PickedClient[]) => void) {
  const isForOrder = props.type === 'sale'
  const { dismiss, beforeDismiss } = useWindow()
  const searchKey = ref(props.searchKey ?? '')
  const category = shallowRef<ClientItem>()
  const list = usePagedList({
    query: () => ({
      searchKey: searchKey.value,
      clientItem: category.value?.id,
      withStopped: !isForOrder,
    }),
    load: props.ticked ? searchAllClients : isForOrder ? searchActiveClients : searchClients,
    key: (client) => client.val,
  })
  useScreen().onStale(['clients', 'balances'], list.reload)

  const ticks = useTicks({ rows: list.rows, key: ({ val }: PickedClient | ClientChoice) => val })
  ticks.add(props.ticked ?? [])
  // Ticks count however the window is left. Where one client is chosen, there are none.
  beforeDismiss(() => {
    emit(ticks.selected.value.map((client) => ({ ...client, isClick: true })))
    return true
  })

  async function answer(client: PickedClient) {
    if (props.ticked) return client.isClick ? ticks.toggle(client) : ticks.add([client])
    if (!props.mayChoose || (await props.mayChoose(client))) emit([client])
  }

  const selectClient = ({ val, text, cellphone, memberId }: ClientChoice) =>
    answer({ val, text, cellphone, memberId, isClick: true })

  const chooseCategory = (tap: Event) =>
    showClientItemMenu(tap, category.value?.id, (item) => (category.value = item))

  async function lookUpCard(code: string) {
    const [client] = await withSpinner(findClientsByCard(code))
    if (!client) return toastShow('无该会员卡号')
    if (isForOrder && isStopped(client)) return toastShow('该客户已停用')
    toastShow('查询成功')
    if (props.ignoresCards) return
    await answer({ ...toClientChoice(client), isClick: false })
  }

  async function scanCard() {
    const code = await scanCode()
    if (code) await lookUpCard(code)
  }

  function goClientDetail({ val }: ClientChoice) {
    return (
      checkRight('clientView', { toast: '无客户管理查看权限,请联系管理员' }) &&
      go(AppContext.clientDetailState, { id: val })
    )
  }

  const addClient = () =>
    go(industryRouter.clientEdit, {
      name: searchKey.value,
      onSaved: (client) => answer({ ...toClientChoice(client), isClick: false }),
    })

  return {
    isForOrder,
    mayAdd: (isForOrder || props.mayAdd) && getUserAccResource('clientAdd'),
    addClient,
    openClaimPage: () => openClaimPage(dismiss),
    searchKey,
    category,
    list,
    ticks,
    isChosen: (client: ClientChoice) =>
      props.ticked ? ticks.has(client) : client.val === props.selectedId,
    confirm: dismiss,
    namesOf: useClientNames(),
    selectClient,
    selectAnonymous: () => answer({ val: 0, text: '', isClick: false }),
    chooseCategory,
    scanCard,
    goClientDetail,
  }
}
