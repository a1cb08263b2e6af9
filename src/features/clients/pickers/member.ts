/*
 * Rebinds a micro-shop member to another client. The user first confirms a notice, then picks a
 * client, whom mayBind approves or turns down, and after that the change is posted. Backing out at
 * the notice or in the picker ends it with nothing sent.
 */
import { AppContext } from '@/foundation/core/appContext'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { go, showConfirm, toastShow, useSave } from '@/foundation/platform'
import { changingClients } from '../staleMarks'
import type { ClientChoice } from '../types'
import { pickClient } from './clients'

const NOTICE = `1、将解绑当前关系并绑定新客户，会导致会员登录以后查看的是新绑定的客户信息(余额、积分等);
2、已转单的Brindle订单仍旧属于旧客户的销售单，但是新转单的Brindle订单则属于新客户的销售单。

请谨慎操作。`

/**
 * Both ids travel as query params, with no body. The `true` lets changeMember tell a finished
 * change from a run that gave nothing.
 */
async function changeBindMemberClient(memberId: number, clientId: number) {
  const path = '/admin/shop/wechat/memberclient/changeBindMemberClient.ac'
  const params = { clientId, memberId }
  accepted(
    await changingClients(diraServices.post<Envelope>(path, undefined, { params })),
    '绑定失败，请重试',
  )
  return true
}

/**
 * Answers either the user's confirmation, as a promise, or a plain false. A missing memberId and 0
 * both count as not bound yet.
 */
function mayBind({ memberId }: ClientChoice) {
  if (!memberId) return showConfirm('确认将会员绑定该客户', { buttons: ['取消', '确认绑定'] })
  toastShow('该客户已绑定会员,无法绑定', { duration: 'short' })
  return false
}

/** Moves a member of the micro-shop to another client, whom the user chooses. */
export async function changeMember(memberId = 0): Promise<void> {
  const { run } = useSave()
  const buttons = ['取消', '继续解绑'] as const
  if (!(await showConfirm(NOTICE, { title: '解绑会员须知', buttons }))) return
  toastShow('选择绑定新的客户', { duration: 'short' })
  const client = await pickClient({ mayChoose: mayBind, mayAdd: true })
  if (!client || !(await run(() => changeBindMemberClient(memberId, client.val)))) return
  const answer = await showConfirm('成功解绑会员并绑定新客户', {
    buttons: ['关闭', '查看对应客户'],
  })
  // The member is already moved by now, so this answer decides only whether the client's detail is
  // opened.
  if (answer) await go(AppContext.clientDetailState, { id: client.val })
}
