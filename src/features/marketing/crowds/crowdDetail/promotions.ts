import { noteContact } from '@/features/clients/contactNotes'
import { findScreen, go, goByName, toastShow, withSpinner } from '@/foundation/platform'
import { copyText } from '@/foundation/services'
import { openWechat } from '@/foundation/services/sharing/wechat'
import { showActions } from '@/foundation/widgets'
import { getMembers, getPointRate } from '../../crowdApi'
import type { CrowdMember, MemberQuery } from '../../crowdTypes'
import { pointNoticeOf, toBatchMember } from '../../rules/batchMembers'

const MOST_MEMBERS = 10_000
const [GOODS_PUSH, COUPONS, SMS] = [
  'eventmenu.wechatSelectGoodsList',
  'eventmenu.brdCouponList',
  'eventmenu.smsSetting',
]

async function pointNotion(member: CrowdMember) {
  const notice = pointNoticeOf(await withSpinner(getPointRate(member.clientId)))
  void noteContact(member, '积分提醒')
  const copied = '分享文案复制到粘贴板'
  await copyText(notice, `${copied}成功！`, `${copied}失败！`)
  await openWechat()
}

/** What can be sent to one member of the crowd. `log` notes the choice. */
export function showSupplierShareConfirm(
  member: CrowdMember,
  crowdName: string,
  log: (key: string) => unknown,
) {
  const isFromClientMasketingCenter = member
  const way = (text: string, key: string, run: () => unknown) => ({
    text,
    run() {
      log(`client_marketing_${key}`)
      return run()
    },
  })
  const open = (state: string) => () => goByName(state, { isFromClientMasketingCenter, crowdName })
  return showActions(
    [
      findScreen(COUPONS) && way('发优惠券', 'share_coupon', open(COUPONS)),
      findScreen(GOODS_PUSH) && way('推送商品', 'peronal_batch', open(GOODS_PUSH)),
      way('分享云相册', 'share_shop_album', () =>
        go('eventmenu.brdShopPhotoAlbumNews', { isFromClientMasketingCenter }),
      ),
      way('积分提醒', 'point_notion', () => pointNotion(member)),
    ],
    { title: member.clientName },
  )
}

/** All that match, in the list's order. */
async function getTenThousandClients(query: MemberQuery) {
  const { rows } = await withSpinner(getMembers(query, 1, MOST_MEMBERS, '获取数据失败,请稍后重试'))
  return rows.map(toBatchMember)
}

/** The ways to reach everybody who matches the search. */
export function batchPromotions(
  crowdName: () => string,
  query: () => MemberQuery,
  count: () => number,
) {
  const isTooMany = () => {
    if (count() <= MOST_MEMBERS) return false
    toastShow('最多支持批量发送10000位客户，请筛选数据后再尝试', {
      ...{ duration: 'short', position: 'center' },
    })
    return true
  }
  async function open(state: string, params?: object) {
    if (isTooMany()) return
    await goByName(state, { ...params, onClientList: await getTenThousandClients(query()) })
  }
  return {
    goCouponListByGroupPeople:
      findScreen(COUPONS) && (() => open(COUPONS, { crowdName: crowdName() })),
    goSmsIndex: findScreen(SMS) && (() => open(SMS, { isFromClientMasketingCenter: true })),
  }
}
