/*
 * Changes a client's card number in steps that can each end the flow: the right, the prompt, the
 * lookup of a present holder, the consent to move, and the save. Only the last step writes
 * anything.
 */
import { StatusCode } from '@/foundation/core/http'
import { checkRight, showConfirm, showPrompt, toastShow, withSpinner } from '@/foundation/platform'
import { changeMemberCardAPI, getClientMemberCard } from './api'

async function changeMemberCard(clientId: number, number: string, from: number | null) {
  const change = { serialCardNumber: number, nowUseClientId: from, clientId }
  const { statusCode, content } = await withSpinner(changeMemberCardAPI(change))
  const isDone = statusCode === StatusCode.success
  toastShow(isDone ? '保存成功' : `保存失败：${content ?? ''}`)
}

const askToMove = (number: string, holder: string) =>
  showConfirm(
    `卡号(${number})已经被客户(${holder})使用，无法保存，是否直接将客户(${holder})的卡号更换保存到当前客户？`,
    { title: '保存失败', buttons: ['取消', '确认'] },
  )

/** Asks for a client's new card number. One that another client holds can move to her. */
export async function modifyCardNumber(clientId: number, serialCardNumber: string): Promise<void> {
  if (!checkRight('clientEdit')) return
  const number = await showPrompt('修改卡号', {
    message: '卡号最长12个数字',
    defaultText: serialCardNumber,
    inputmode: 'numeric',
    takesCodes: true,
    maxlength: 12,
    drops: /\D/g,
    buttons: ['取消', '确认'],
  })
  // Undefined ends the flow silently, whereas an emptied field gets a message. An unchanged number
  // ends it too, which also avoids finding this same client as the holder.
  if (number === undefined) return
  if (!number) return toastShow('卡号不能为空！')
  if (number === serialCardNumber) return
  const holder = await withSpinner(getClientMemberCard(number))
  if (holder && !(await askToMove(number, holder.clientName))) return
  // Null says that the number is taken from nobody; otherwise the holder's id is sent along.
  await changeMemberCard(clientId, number, holder?.nowUseClientId ?? null)
}
