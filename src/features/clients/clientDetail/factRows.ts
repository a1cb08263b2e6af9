/*
 * Turns a loaded client into the labelled rows of the detail screen: money, buying, card, record
 * and pictures. Each function takes what it needs from the same ClientInfo or its client and
 * returns plain rows, whose tap handlers open screens, pickers or editors. The extras in
 * ClientInfo may be absent, since they load later or may fail, so the rows that use them have a
 * fallback. Nothing is fetched while the rows are built; requests start from the taps.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { cityOnce } from '@/foundation/core/places/addressTexts'
import { pointOf } from '@/foundation/core/places/points'
import { showMapActionsheet } from '@/foundation/services/map/navigation'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { shownNumber } from '@/foundation/core/text/phoneNumbers'
import { editOpeningDebt } from '@/domain/ledger/pickers/openingDebt'
import { balanceFigure } from '../rules/balance'
import { go, markStale } from '@/foundation/platform'
import { companyDebtLimit } from '../debtLimit'
import type { Detail, WithGaps } from '@/foundation/widgets'
import { clientAlbum } from './albumApi'
import { CLIENT } from '../partyKind'
import { editClientScore, saveOpeningDebt } from '../clientEdits'
import { couponSending } from '../couponSending'
import { modifyCardNumber } from '../memberCard/cardNumber'
import { openClaimPage } from '../memberCard/claimPage'
import { shareMemberCard } from '../memberCardSharing'
import { changeMember } from '../pickers/member'
import { editClientTags } from '../pickers/tags'
import {
  clientDedicatedCreditPeriodSummaryText,
  getClientDebtLimitInform,
  lastPurchaseText,
} from '../rules/clientTexts'
import type { Client } from '../types'
import type { ClientInfo } from './clientDetailCtrl'

export function moneyRows(client: Client): WithGaps<Detail> {
  const { id, clientName, balance, initDebtTime } = client
  // The debt detail and the deposit records are opened with this same set of parameters. The key
  // clientBanlance has to keep its spelling for as long as the receiving screens read it.
  const hers = { oppositeSideId: id, clientName, clientBanlance: balance }
  return [
    {
      ...balanceFigure(balance),
      money: true,
      strong: true,
      onTap: () => go('eventmenu.clientDebtDetail', hers),
    },
    {
      label: '期初欠款',
      amount: client.initDebtAmount,
      money: true,
      text: '—',
      // The editor gets the client as a party of kind CLIENT. It hands the new debt and its save
      // ticket back to the callback, which adds the client's id.
      onTap: () =>
        editOpeningDebt(
          CLIENT,
          { id, name: client.clientName },
          { save: (debt, ticket) => saveOpeningDebt(id, debt, ticket) },
        ),
    },
    { label: '期初日期', text: dateFormat(initDebtTime, DATE) },
    { label: '充值记录', text: '查看', onTap: () => go('eventmenu.clientDepositRecord', hers) },
    {
      label: '欠款额度',
      text: getClientDebtLimitInform(client.clientDebtLimit, companyDebtLimit()),
    },
    { label: '账期', text: clientDedicatedCreditPeriodSummaryText(client) },
  ]
}

export function buyingRows(
  { client, tags, pointDiscount, lastPurchase }: ClientInfo,
  toldByList?: number,
): WithGaps<Detail> {
  // The purchase read for this client comes first. The time told by the list only fills in while
  // that is absent, and the row shows a dash when neither is there.
  const lastBusinessTime = lastPurchase?.lastBusinessTime ?? toldByList
  // Tags that were not read stay undefined and show as a dash, while an empty list joins to '' and
  // shows as 未添加. Two tags named A and B give "A、B".
  const tagNames = tags?.map(({ name }) => name).join('、')
  // A point rule's discount replaces the client's own even when its matchDiscount is undefined, in
  // which case the row shows a dash. With a matchDiscount of 88 and a client discount of 95, the
  // row shows 88%.
  const discount = pointDiscount ? pointDiscount.matchDiscount : client.discount
  return [
    { label: '积分', text: client.score ?? '—', onTap: () => editClientScore(client) },
    {
      label: '标签',
      text: tags ? tagNames || '未添加' : '—',
      // The tags are passed on as they were read, so undefined reaches the editor as undefined and
      // not as an empty list.
      onTap: () => editClientTags(client, tags),
    },
    {
      label: pointDiscount?.name ?? '默认折扣',
      text: discount === undefined ? '—' : `${discount}%`,
    },
    {
      label: '距上次购买',
      text: lastPurchase || toldByList ? lastPurchaseText(lastBusinessTime, Date.now()) : '—',
    },
  ]
}

const showCoupons = async ({ id, clientName }: Client) => {
  // A missing coupon feature gives undefined here, which counts as nothing given, so 'clients' is
  // then left as it is.
  const wasGiven = await (await couponSending())?.showReceivedCoupons({ id, clientName })
  if (wasGiven) markStale('clients')
}

/** Her member card and her coupons, and the ways to give her both. */
export const cardRows = ({ client, serialCardNumber }: ClientInfo): Detail[] => [
  {
    label: '会员卡号',
    text: serialCardNumber || '还没有',
    onTap: () => modifyCardNumber(client.id, serialCardNumber),
  },
  { label: '发会员卡', text: '分享给客户', onTap: shareMemberCard },
  { label: '扫码领卡', text: '出示二维码', onTap: () => openClaimPage() },
  { label: '优惠券', text: '查看、发放', onTap: () => showCoupons(client) },
]

export function recordRows({
  client,
  clientExtra,
  birthday,
  salerName,
  storeName,
}: ClientInfo): WithGaps<Detail> {
  // The point serves two purposes below: it lets the address row say that there is a position on
  // the map when no address text exists, and it gives the map sheet its coordinates.
  const point = pointOf(clientExtra?.longitude, clientExtra?.latitude)
  return [
    { label: '联系人', text: client.contacts },
    { label: '电话', text: shownNumber(client.phone) },
    { label: '邮箱', text: client.email },
    { label: '生日', text: dateFormat(birthday || client.birthday || undefined, DATE) },
    {
      label: '地址',
      text: cityOnce(client.addressDetail) || (point && '地图上的位置'),
      // Spreading an absent point adds no coordinates, so the map sheet then gets the address text
      // alone.
      onTap: () => showMapActionsheet({ ...point, name: client.addressDetail }),
    },
    { label: '销售员', text: salerName },
    { label: '门店', text: storeName },
    client.memberId && {
      label: '商城会员',
      text: '更换绑定',
      onTap: () => changeMember(client.memberId),
    },
    { label: '备注', text: client.remark },
  ]
}

export function pictureRows({ client, imgList }: ClientInfo): WithGaps<Detail> {
  // Three pictures give "3张". None gives '', which is falsy, so that the editable row below can
  // offer 添加 instead.
  const count = imgList.length > 0 ? `${imgList.length}张` : ''
  // Without the right to edit clients the row shows only the count and has no tap handler, so the
  // upload screen cannot be opened from it.
  if (!getUserAccResource('clientEdit')) return [{ label: '图片', text: count }]
  const attachment = { imgList, stored: clientAlbum(client.id) }
  return [
    {
      label: '图片',
      text: count || '添加',
      onTap: () => go('eventmenu.saleUploadPicture', attachment),
    },
  ]
}
