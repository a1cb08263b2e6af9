import { ref } from 'vue'
import { isRequestFailure } from '@/foundation/core/http'
import { showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { openHelpDocument } from '@/foundation/services/links/links'
import { pickClient } from '../pickers/clients'
import {
  type Answer,
  deleteClientReferrer,
  isDone,
  type Referrer,
  updateClientReferrer,
} from './referrerApi'
import type { ClientChoice } from '../types'

const AT_CENTRE = { duration: 'short', position: 'center' } as const

/** Only for who is known to be none. Not every record tells, and the back end refuses her itself. */
async function refuseNonMember(): Promise<false> {
  const wantsHelp = await showConfirm(
    '分销上级和下级都需要已经绑定线上微商城会员账号，才能建立分销推荐人关系。你可以让客户登录微商城完成绑定或手动修改绑定',
    { title: '无法修改', buttons: ['取消', '查看解决教程'] },
  )
  if (wantsHelp) await openHelpDocument('HELP_UPSTREAMCLIENT')
  return false
}

/** Her referrer is stored at once, apart from the rest of her record. */
export function useReferrer(
  client: { id?: number; memberId?: number },
  loaded: Referrer | undefined,
) {
  const name = ref(loaded?.name ?? '')

  /** Gives what the back end answered, unless it refused or could not be asked. */
  async function change(request: Promise<Answer>, failure: string) {
    try {
      const reply = await withSpinner(request)
      if (isDone(reply)) return reply
      toastShow(reply.object || reply.content || failure, AT_CENTRE)
    } catch (error) {
      if (!isRequestFailure(error)) throw error
      toastShow(failure, AT_CENTRE)
    }
    return undefined
  }

  function mayRefer({ val, memberId }: ClientChoice) {
    if (val === client.id) {
      toastShow('不可以选择同个客户作为推荐人', AT_CENTRE)
      return false
    }
    if (memberId === 0) return refuseNonMember()
    return showConfirm('修改推荐人后，则新产生的分销订单会归属到新推荐人', {
      buttons: ['取消', '确认修改'],
    })
  }

  async function changeUpstreamClient() {
    if (!client.id) return
    if (client.memberId === 0) return void (await refuseNonMember())
    const chosen = await pickClient({ mayChoose: mayRefer })
    if (!chosen) return
    const request = updateClientReferrer(client.id, chosen.val)
    const reply = await change(request, '修改失败，请重试！')
    if (reply) name.value = reply.object || chosen.text
  }

  async function remove() {
    if (client.id && (await change(deleteClientReferrer(client.id), '删除失败，请重试！'))) {
      name.value = ''
    }
  }

  return { name, changeUpstreamClient, remove }
}
