import arrowsLeftRight from '@phosphor-icons/core/duotone/arrows-left-right-duotone.svg?raw'
import arrowUUpLeft from '@phosphor-icons/core/duotone/arrow-u-up-left-duotone.svg?raw'
import barcode from '@phosphor-icons/core/duotone/barcode-duotone.svg?raw'
import basket from '@phosphor-icons/core/duotone/basket-duotone.svg?raw'
import cashFlow from '@phosphor-icons/core/duotone/arrows-down-up-duotone.svg?raw'
import bellRinging from '@phosphor-icons/core/duotone/bell-ringing-duotone.svg?raw'
import broadcast from '@phosphor-icons/core/duotone/broadcast-duotone.svg?raw'
import calculator from '@phosphor-icons/core/duotone/calculator-duotone.svg?raw'
import chartBar from '@phosphor-icons/core/duotone/chart-bar-duotone.svg?raw'
import chartLineUp from '@phosphor-icons/core/duotone/chart-line-up-duotone.svg?raw'
import chartPieSlice from '@phosphor-icons/core/duotone/chart-pie-slice-duotone.svg?raw'
import chatsCircle from '@phosphor-icons/core/duotone/chats-circle-duotone.svg?raw'
import clipboardText from '@phosphor-icons/core/duotone/clipboard-text-duotone.svg?raw'
import envelope from '@phosphor-icons/core/duotone/envelope-simple-duotone.svg?raw'
import coins from '@phosphor-icons/core/duotone/coins-duotone.svg?raw'
import eye from '@phosphor-icons/core/duotone/eye-duotone.svg?raw'
import handCoins from '@phosphor-icons/core/duotone/hand-coins-duotone.svg?raw'
import handHeart from '@phosphor-icons/core/duotone/hand-heart-duotone.svg?raw'
import history from '@phosphor-icons/core/duotone/clock-counter-clockwise-duotone.svg?raw'
import hourglass from '@phosphor-icons/core/duotone/hourglass-medium-duotone.svg?raw'
import identificationCard from '@phosphor-icons/core/duotone/identification-card-duotone.svg?raw'
import lightning from '@phosphor-icons/core/duotone/lightning-duotone.svg?raw'
import listChecks from '@phosphor-icons/core/duotone/list-checks-duotone.svg?raw'
import lockers from '@phosphor-icons/core/duotone/lockers-duotone.svg?raw'
import megaphone from '@phosphor-icons/core/duotone/megaphone-duotone.svg?raw'
import notePencil from '@phosphor-icons/core/duotone/note-pencil-duotone.svg?raw'
import magicWand from '@phosphor-icons/core/duotone/magic-wand-duotone.svg?raw'
import notebook from '@phosphor-icons/core/duotone/notebook-duotone.svg?raw'
import parcel from '@phosphor-icons/core/duotone/package-duotone.svg?raw'
import plusSquare from '@phosphor-icons/core/duotone/plus-square-duotone.svg?raw'
import presentationChart from '@phosphor-icons/core/duotone/presentation-chart-duotone.svg?raw'
import printer from '@phosphor-icons/core/duotone/printer-duotone.svg?raw'
import percent from '@phosphor-icons/core/duotone/percent-duotone.svg?raw'
import puzzlePiece from '@phosphor-icons/core/duotone/puzzle-piece-duotone.svg?raw'
import qrCode from '@phosphor-icons/core/duotone/qr-code-duotone.svg?raw'
import ranking from '@phosphor-icons/core/duotone/chart-bar-horizontal-duotone.svg?raw'
import receipt from '@phosphor-icons/core/duotone/receipt-duotone.svg?raw'
import shoppingCart from '@phosphor-icons/core/duotone/shopping-cart-duotone.svg?raw'
import squaresFour from '@phosphor-icons/core/duotone/squares-four-duotone.svg?raw'
import storefront from '@phosphor-icons/core/duotone/storefront-duotone.svg?raw'
import swatches from '@phosphor-icons/core/duotone/swatches-duotone.svg?raw'
import ticket from '@phosphor-icons/core/duotone/ticket-duotone.svg?raw'
import trayArrowDown from '@phosphor-icons/core/duotone/tray-arrow-down-duotone.svg?raw'
import trayArrowUp from '@phosphor-icons/core/duotone/tray-arrow-up-duotone.svg?raw'
import treeStructure from '@phosphor-icons/core/duotone/tree-structure-duotone.svg?raw'
import swap from '@phosphor-icons/core/duotone/swap-duotone.svg?raw'
import trendUp from '@phosphor-icons/core/duotone/trend-up-duotone.svg?raw'
import turning from '@phosphor-icons/core/duotone/arrows-clockwise-duotone.svg?raw'
import walker from '@phosphor-icons/core/duotone/person-simple-walk-duotone.svg?raw'
import camera from '@phosphor-icons/core/duotone/security-camera-duotone.svg?raw'
import truck from '@phosphor-icons/core/duotone/truck-duotone.svg?raw'
import usersThree from '@phosphor-icons/core/duotone/users-three-duotone.svg?raw'
import users from '@phosphor-icons/core/duotone/users-duotone.svg?raw'
import scan from '@phosphor-icons/core/duotone/scan-duotone.svg?raw'
import scales from '@phosphor-icons/core/duotone/scales-duotone.svg?raw'
import van from '@phosphor-icons/core/duotone/van-duotone.svg?raw'
import wallet from '@phosphor-icons/core/duotone/wallet-duotone.svg?raw'
import warehouse from '@phosphor-icons/core/duotone/warehouse-duotone.svg?raw'
import waybill from '@phosphor-icons/core/duotone/sticker-duotone.svg?raw'
import { MenuType } from '@/foundation/core/constants/menuType'
import { Menu, type MenuKey } from '@/foundation/session/menu'

const LOOKS: Record<MenuKey, { drawing: string; hint: string }> = {
  GOODMGMT: { drawing: parcel, hint: '价格、库存' },
  GOODADD: { drawing: plusSquare, hint: '录入新货' },
  GOODCLASSIFICATION: { drawing: treeStructure, hint: '给商品归类' },
  SPECLIST: { drawing: swatches, hint: '颜色、尺码' },
  BARCODERULE: { drawing: barcode, hint: '自动生成条码' },
  PURCHASEORDER: { drawing: shoppingCart, hint: '向供应商进货' },
  PURCHASELIST: { drawing: clipboardText, hint: '查进货、退货单' },
  ASSEMBLYLIST: { drawing: puzzlePiece, hint: '配礼包、拆套装' },
  AISCANSTOREINORDER: { drawing: scan, hint: '拍供应商单据' },
  SUPPLIERMGMT: { drawing: truck, hint: '电话、折扣' },
  SUPPLIERACC: { drawing: handCoins, hint: '查账、付货款' },
  WHOLESALEORDER: { drawing: notePencil, hint: '选货、收款' },
  SALELIST: { drawing: receipt, hint: '查单、打印' },
  SALERETURN: { drawing: arrowUUpLeft, hint: '退货、退款' },
  CHANGESHIFTS: { drawing: swap, hint: '清点、交货' },
  TRAINRECONCILIATION: { drawing: scales, hint: '接班到交班' },
  DELIVERYSERVICE: { drawing: waybill, hint: '订阅、打面单' },
  LOGISTICSORDERLIST: { drawing: envelope, hint: '按销售单套打' },
  CLIENTMGMT: { drawing: users, hint: '电话、地址' },
  CLIENTSUPPORT: { drawing: handHeart, hint: '写贴心问候' },
  CLIENTMACC: { drawing: notebook, hint: '查账、收欠款' },
  BRDHOME: { drawing: storefront, hint: '访客、订单、分享' },
  BRDORDER: { drawing: clipboardText, hint: '转单、发货' },
  PAYMENTSETTINGS: { drawing: wallet, hint: '顾客怎么付款' },
  ECOMMERCE: { drawing: basket, hint: '淘宝、1688' },
  WECHATSELFORDER: { drawing: storefront, hint: '客户自己下单' },
  MEMBERCARD: { drawing: identificationCard, hint: '开卡、发卡' },
  WECHATMEMBERCARD: { drawing: chatsCircle, hint: '收进微信卡包' },
  RECHARGE: { drawing: coins, hint: '充多少送多少' },
  MARKETINGCENTER: { drawing: megaphone, hint: '留住老客户' },
  MARKETINGTOOLS: { drawing: megaphone, hint: '折扣、秒杀、券' },
  PROMOTIONDISCOUNT: { drawing: percent, hint: '这几天打折' },
  COUPON: { drawing: ticket, hint: '发券、领券' },
  FLASHSALE: { drawing: lightning, hint: '限时特价' },
  INTELLIGENTCARD: { drawing: identificationCard, hint: '分享我的名片' },
  SMSERVICE: { drawing: envelope, hint: '给客户发短信' },
  WECHATPLATFORM: { drawing: chatsCircle, hint: '给客户发通知' },
  LIVESELLING: { drawing: broadcast, hint: '在小程序直播' },
  AIASSISTANT: { drawing: magicWand, hint: '帮您写文案' },
  STORECHECK: { drawing: listChecks, hint: '数一数货' },
  STORETRANSFER: { drawing: arrowsLeftRight, hint: '仓库间调货' },
  STOREIN: { drawing: trayArrowDown, hint: '到货、收货' },
  STOREOUT: { drawing: trayArrowUp, hint: '配货、发货' },
  PICKLIST: { drawing: basket, hint: '多单一起拣' },
  STOREOUTSALELIST: { drawing: basket, hint: '多单一起拣' },
  STORESTOCKSEARCH: { drawing: warehouse, hint: '还有多少货' },
  STOCKWARN: { drawing: bellRinging, hint: '缺货、积压' },
  STOREHOUSEMGMT: { drawing: warehouse, hint: '各个仓库' },
  STORAGELOCATION: { drawing: lockers, hint: '货放在哪里' },
  STOCKJOURNAL: { drawing: history, hint: '每一笔进出' },
  BATCHQUERY: { drawing: hourglass, hint: '临期、过期' },
  BATCHFLOW: { drawing: history, hint: '批次的去向' },
  OPERATEDETAIL: { drawing: chartPieSlice, hint: '生意怎么样' },
  BUSINESSSTATISTICAL: { drawing: presentationChart, hint: '利润、排行' },
  REVENUEREPORT: { drawing: coins, hint: '卖了、收了' },
  CUSTOMERANALYSIS: { drawing: usersThree, hint: '谁常来买' },
  ALBUMREPORT: { drawing: eye, hint: '客户看了啥' },
  PAYMENTRECORD: { drawing: qrCode, hint: '扫码、刷卡' },
  SALEREPORT: { drawing: chartLineUp, hint: '什么卖得好' },
  GOODSANALYSIS: { drawing: chartBar, hint: '热销、滞销' },
  RECENTSALES: { drawing: chartLineUp, hint: '近来卖了多少' },
  RETURNVISITS: { drawing: notebook, hint: '聊了什么' },
  PROFITCONTRIBUTION: { drawing: coins, hint: '谁在赚钱' },
  SALESSTATISTICS: { drawing: ranking, hint: '卖给了谁' },
  PURCHASEREPORT: { drawing: listChecks, hint: '进了什么货' },
  PURCHASEVSSALE: { drawing: arrowsLeftRight, hint: '进多少、卖多少' },
  PROFITANALYSIS: { drawing: percent, hint: '赚了多少' },
  SALEVOLUMECHART: { drawing: trendUp, hint: '每天卖多少' },
  PROFITCHART: { drawing: chartBar, hint: '哪些最赚钱' },
  TURNOVERCHART: { drawing: turning, hint: '货卖得快慢' },
  PASSENGERVOLUME: { drawing: walker, hint: '多少人进店' },
  MONITOR: { drawing: camera, hint: '看店、看客流' },
  STOREREPORT: { drawing: scales, hint: '盘盈、盘亏' },
  TRANSFERREPORT: { drawing: swap, hint: '仓库间调了啥' },
  OUTSTOREREPORT: { drawing: trayArrowUp, hint: '出了、待出' },
  INSTOREREPORT: { drawing: trayArrowDown, hint: '到了、待到' },
  GOODSSUMMARYREPORT: { drawing: parcel, hint: '进、销、存' },
  ACCOUNTFINANCE: { drawing: cashFlow, hint: '收支、记账' },
  FASTRECEIPT: { drawing: calculator, hint: '不开单直接收' },
  ACCOUNTLIST: { drawing: wallet, hint: '现金、银行' },
  DELIVERYMGMT: { drawing: van, hint: '快递、查件' },
  PURCHASERETURN: { drawing: arrowUUpLeft, hint: '退给供应商' },
  COMSTORE: { drawing: storefront, hint: '各个门店' },
  USERMGMT: { drawing: identificationCard, hint: '帐号、权限' },
  QUICKSTART: { drawing: lightning, hint: '看教程' },
  NOTICESETTING: { drawing: bellRinging, hint: '谁收到提醒' },
  PRINTSETTING: { drawing: printer, hint: '小票、二维码' },
}

const SLATE = { color: '#55657a', background: '#eef1f5' }
const BLUE = { color: '#2b6fdb', background: '#eaf2fe' }
const AMBER = { color: '#c9760a', background: '#fff4e0' }
const VIOLET = { color: '#7156d9', background: '#f1eefe' }
const GREEN = { color: '#1c9463', background: '#e6f7ef' }

/** Functions of one kind share a colour, so that the eye finds them before it reads. */
const TONES: Record<number, typeof SLATE> = {
  [MenuType.saleType.val]: BLUE,
  [MenuType.baseType.val]: AMBER,
  [MenuType.storeType.val]: AMBER,
  [MenuType.purchaseType.val]: VIOLET,
  [MenuType.brdShopType.val]: VIOLET,
  [MenuType.marketingType.val]: VIOLET,
  [MenuType.statisticsType.val]: GREEN,
}

export interface Look {
  drawing: string
  hint?: string
  tone: typeof SLATE
}

/** For what has no place in the function menu. */
export const plainLook = (drawing = squaresFour): Look => ({ drawing, tone: SLATE })

/** How a function is shown. */
export function lookOf(key: MenuKey): Look {
  const { menuType, childType } = Menu[key]
  const isAboutClients =
    menuType === MenuType.saleType.val && childType === MenuType.child.clientInfo.val
  const tone = isAboutClients ? VIOLET : (TONES[menuType] ?? SLATE)
  return { ...LOOKS[key], tone }
}
