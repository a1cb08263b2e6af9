import { noteContact } from '@/features/clients/contactNotes'
import type { PromotedClient } from '@/features/clients/types'
import { device } from '@/foundation/core/device'
import { identified } from '@/foundation/core/http/identified'
import { go, toastShow, whileHere } from '@/foundation/platform'
import { copyText } from '@/foundation/services'
import { openWechat } from '@/foundation/services/sharing/wechat'
import { showActions } from '@/foundation/widgets'
import { pointNoticeOf, toBatchMember } from '../../rules/batchMembers'
import { getMembers, getPointRate } from '../api'
import type { CrowdMember, MemberQuery } from '../types'

const MOST_MEMBERS = 10_000

type PromotedMember = CrowdMember & PromotedClient

async function pointNotion(member: PromotedMember) {
  const notice = pointNoticeOf(await whileHere(getPointRate(member.clientId)))
  const copied = '分享文案复制到粘贴板'
  const copying = copyText(notice, `${copied}成功！`, `${copied}失败！`)
  // A browser may refuse to copy. Then she has reminded nobody, and reads why.
  if (!device.isPhone && !(await copying)) return
  void noteContact(member, '积分提醒')
  await copying
  await openWechat()
}

/** What can be sent to one member of the crowd. `log` notes the choice. */
export function showSupplierShareConfirm(
  listed: CrowdMember,
  crowdName: string,
  log: (key: string) => unknown,
) {
  const member = identified(listed, 'clientId')
  const isFromClientMasketingCenter = member
  const way = (text: string, key: string, run: () => unknown) => ({
    text,
    run() {
      log(`client_marketing_${key}`)
      return run()
    },
  })
  return showActions(
    [
      way('发优惠券', 'share_coupon', () =>
        go('eventmenu.brdCouponList', { isFromClientMasketingCenter, crowdName }),
      ),
      way('推送商品', 'peronal_batch', () =>
        go('eventmenu.wechatSelectGoodsList', { isFromClientMasketingCenter }),
      ),
      way('分享云相册', 'share_shop_album', () =>
        go('eventmenu.brdShopPhotoAlbumNews', { isFromClientMasketingCenter }),
      ),
      way('积分提醒', 'point_notion', () => pointNotion(member)),
    ],
    { title: member.clientName },
  )
}

/** The ways to reach everybody who matches the search. */
export function batchPromotions(
  crowdName: () => string,
  query: () => MemberQuery,
  count: () => number | undefined,
) {
  function areTooMany(members = 0): boolean {
    if (members <= MOST_MEMBERS) return false
    const options = { duration: 'short', position: 'center' } as const
    toastShow('最多支持批量发送10000位客户，请筛选数据后再尝试', options)
    return true
  }

  /** All that match, in the list's order. Nothing when they are too many. */
  async function getTenThousandClients() {
    if (areTooMany(count())) return undefined
    const failure = '获取数据失败,请稍后重试'
    const { rows, records } = await whileHere(getMembers(query(), 1, MOST_MEMBERS, failure))
    // The list's own count may still be on its way, or that of another search.
    return areTooMany(records) ? undefined : rows.map(toBatchMember)
  }

  return {
    async goCouponListByGroupPeople() {
      const members = await getTenThousandClients()
      if (!members) return
      // A coupon goes to a client's id.
      const onClientList = members.flatMap(({ clientId, ...member }) =>
        clientId ? { ...member, clientId } : [],
      )
      await go('eventmenu.brdCouponList', { onClientList, crowdName: crowdName() })
    },
    async goSmsIndex() {
      const onClientList = await getTenThousandClients()
      if (onClientList) {
        await go('eventmenu.smsSetting', { isFromClientMasketingCenter: true, onClientList })
      }
    },
  }
}
