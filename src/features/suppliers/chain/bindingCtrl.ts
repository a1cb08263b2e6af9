/*
 * Links a supplier by his mobile number and a typed picture code, and offers to invite him by text
 * message when the number has no account. The bind of useBinding checks the number, saves the link
 * and closes the window. One particular refusal leads on to offerToRecommend and, if the user
 * agrees, to adviseSupplierChain; other errors are thrown on through run.
 */
import { device } from '@/foundation/core/device'
import { RequestError } from '@/foundation/core/http'
import { isValidCellPhoneNo } from '@/foundation/core/text/validation'
import { showConfirm, toastShow, useSave, useWindow, withSpinner } from '@/foundation/platform'
import { composeSms } from '@/foundation/services/links/phoneLinks'
import { usePictureCode } from '@/foundation/services/verification/usePictureCode'
import { getInviteUrl, saveSupplierChain, shorten } from './api'

export interface BindingProps {
  supplierId: number
  /** The opener keeps it, so that what was typed is there again at the next opening. */
  mobile: { prefix: string; number: string }
}

/**
 * Compared word for word with the message of the refusal. If the back end words it differently,
 * the offer to recommend no longer appears and the refusal is handled like other errors.
 */
const NOT_REGISTERED = '绑定的手机号错误！'
const ADVICE = '我在用TavrelCorvio，手机管店方便好用又高效，推荐你一起使用。'

async function adviseSupplierChain(number: string) {
  // A failed request becomes undefined, so the check below covers both a failure and a reply
  // without an address.
  const inviteUrl = await withSpinner(getInviteUrl()).catch(() => undefined)
  if (!inviteUrl) return toastShow('获取推荐码链接失败')
  const shortUrl = await shorten(inviteUrl).catch(() => undefined)
  return shortUrl ? composeSms(number, ADVICE + shortUrl) : toastShow('获取短链接出错')
}

async function offerToRecommend(number: string) {
  const question = '供应商尚未注册TavrelCorvio，是否立刻推荐其下载使用？'
  if (await showConfirm(question, { title: '推荐供应商用Tavrel' }))
    await adviseSupplierChain(number)
  else if (device.isPhone) toastShow('绑定失败，该手机号未注册')
}

export function useBinding({ supplierId, mobile }: BindingProps, close: () => void) {
  const pictureCode = usePictureCode()
  const { saving, run } = useSave()
  useWindow().beforeDismiss(async () => !saving.value)

  async function bind() {
    const number = mobile.number.trim()
    if (!isValidCellPhoneNo(number, mobile.prefix)) return toastShow('手机号不正确')
    // Prefix and number are joined without a separator; the number is the trimmed one that was
    // just checked.
    const link = { supplierId, supplierCellphone: mobile.prefix + number }
    try {
      toastShow(await saveSupplierChain(link, pictureCode.typed))
      close()
    } catch (error) {
      // A new picture code is fetched after each failed attempt, and not awaited, so the offer
      // below need not wait for it.
      void pictureCode.renew()
      if (!(error instanceof RequestError) || error.message !== NOT_REGISTERED) throw error
      await offerToRecommend(number)
    }
  }

  return { mobile, pictureCode, saving, bind: () => run(bind) }
}
