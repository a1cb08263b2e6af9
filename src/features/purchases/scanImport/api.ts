/*
 * Turns the QR code of a supplier's order into goods that can be imported as a purchase, and makes
 * the server calls around that import. The short link is resolved to a long one, whose parameters
 * identify the order to fetch. Replies with optional fields are filled up with defaults here, so
 * that callers get complete objects. Most calls leave a refusal to accepted with a message of
 * their own; a few read the reply directly and treat a refusal in their own way.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
  StatusCode,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getParameterByName } from '@/foundation/core/text/urlParams'
import {
  IMPORT_GROUPS,
  type ImportGoodsReply,
  type ImportGroup,
  type ImportRequest,
  type UpstreamGoods,
  type UpstreamOrder,
  type UpstreamOrderReply,
  type UpstreamSku,
} from '../importTypes'

/**
 * The protocol is cut from both sides, so an http link matches an https setting. The added slash
 * makes the server's name end there, so a longer name that starts alike does not match.
 */
export const isShortUrlText = (text: string) =>
  text.replace(/^https?:/, '').startsWith(`${ServerConfig.shareServer.replace(/^https?:/, '')}/`)

export async function updateScanImportRuleConfig(configValue: string): Promise<void> {
  const path = '/admin/system/companyConfig/saveSingleCompanyConfig.ac'
  const reply = await diraServices.post<Envelope>(path, {
    configKey: 'scanImportRule',
    configValue,
  })
  accepted(reply, '配置更新失败,请重试！')
  // Changed only after accepted has returned, so the local setting does not run ahead of the
  // server's. The other settings are copied into the new object.
  ServerConfig.companyConfigData = {
    ...ServerConfig.companyConfigData,
    scanImportRule: configValue,
  }
}

async function getLongUrlByShortUrl(shortUrl: string): Promise<string> {
  const path = '/admin/inner/orders/purchase/getLongUrlByShortUrl.ac'
  type Reply = Envelope<{ longUrl: string }>
  const reply = await diraServices.post<Reply>(path, undefined, { params: { shortUrl } })
  return accepted(reply, '短连接解析失败')?.longUrl ?? ''
}

/**
 * The defaults replace null and undefined but not a 0 that was sent. A SKU that tells nothing of
 * its unit counts as a main one at a rate of 1.
 */
function toSku(sent: Sent<UpstreamSku>): UpstreamSku {
  const other = sent.skuBarCodeRepeatSku
  return {
    goodsSn: sent.goodsSn ?? '',
    unitId: sent.unitId ?? 0,
    barCode: sent.barCode ?? '',
    main: Number(sent.main ?? 1),
    unitName: sent.unitName ?? '',
    mainUnitName: sent.mainUnitName ?? '',
    rate: sent.rate ?? 1,
    skuQuantity: sent.skuQuantity ?? 0,
    skuFactoryPrice: sent.skuFactoryPrice ?? 0,
    skuSalePrice: sent.skuSalePrice ?? 0,
    skuBarCodeRepeatSku: other ? toRepeatSku(other) : undefined,
  }
}

type RepeatSku = NonNullable<UpstreamSku['skuBarCodeRepeatSku']>

/**
 * Serves the SKU nested in an order and the rows found by barcode alike. As a const it is set
 * after toSku is declared, which works because toSku runs only once the module has loaded.
 */
const toRepeatSku = (sent: Sent<RepeatSku>): RepeatSku => ({
  barCode: sent.barCode ?? '',
  goodsSn: sent.goodsSn ?? '',
  goodsName: sent.goodsName ?? '',
})

/**
 * The group is not in the goods' own data but comes from the list that held them. companyGoods
 * exists only where a relatedGoodsSn was sent, so its presence tells that the goods are linked.
 */
function toGoods(group: ImportGroup, sent: Sent<ImportGoodsReply>): UpstreamGoods {
  return {
    group,
    goodsSn: sent.goodsSn ?? '',
    goodsName: sent.goodsName ?? '',
    imgUrl: sent.imgUrl ?? undefined,
    goodsSkus: (sent.goodsSkus ?? []).map(toSku),
    totalSkuQuantity: sent.totalSkuQuantity ?? 0,
    totalSkuTrueAmount: sent.totalSkuTrueAmount ?? 0,
    companyGoods: sent.relatedGoodsSn
      ? {
          goodsSn: sent.relatedGoodsSn,
          barCode: sent.relationGoodsSn ?? '',
          tradePrice: sent.relatedGoodsTradePrice ?? undefined,
          factoryPrice: sent.relatedGoodsUnitFactoryPrice ?? undefined,
        }
      : undefined,
  }
}

/** The supplier's order behind the short link of its QR code. */
export async function getScanImportOrderInfo(shortUrl: string): Promise<UpstreamOrder> {
  const longUrl = await getLongUrlByShortUrl(shortUrl)
  const [ordersSn, sourceCid] = ['sn', 'cid'].map((name) => getParameterByName(name, longUrl))
  // Both parameters are needed to ask for the order, so a link that lacks either is refused before
  // the second request.
  if (!ordersSn || !sourceCid) {
    throw new RequestError('refused', { message: '获取单据商品信息失败,参数错误' })
  }
  const reply = await diraServices.postEncode<Envelope<UpstreamOrderReply>>(
    '/admin/import/getScanImportOrderInfo.ac',
    { ordersSn, sourceCid },
  )
  const sent = accepted(reply, '获取单据商品信息失败') ?? {}
  // The link's own values stand in where the reply names no company or order number. Goods follow
  // the sequence of IMPORT_GROUPS, not that of the reply, and a group that was not sent adds none.
  return {
    supplierCid: sent.supplierCid ?? Number(sourceCid),
    orderSn: sent.orderSn ?? ordersSn,
    supplierId: sent.supplierId ?? undefined,
    supplierName: sent.supplierName ?? undefined,
    isAnonymousClient: Number(sent.isAnonymousClient),
    otherCost: sent.otherCost ?? undefined,
    otherCostAccountItem: sent.otherCostAccountItem ?? undefined,
    discountPrice: sent.discountPrice ?? undefined,
    discount: sent.discount ?? undefined,
    purchaseSn: sent.purchaseSn ?? undefined,
    goodsList: IMPORT_GROUPS.flatMap((group) =>
      (sent[group] ?? []).map((goods) => toGoods(group, goods)),
    ),
  }
}

type Found<Row> = Envelope<Row[]>

/** The company's SKUs that bear any of the barcodes. */
export async function selectGoodsByBarcodes(barCodes: string[]): Promise<RepeatSku[]> {
  // Without barcodes there is nothing to find, and the request is saved.
  if (barCodes.length === 0) return []
  const path = '/admin/inner/goods/selectGoodsByBarcodes.ac'
  // The status is not looked at: a reply without rows reads as no SKU found.
  return ((await diraServices.post<Found<RepeatSku>>(path, barCodes)).object ?? []).map(toRepeatSku)
}

/** Whether another merchant's goods is linked to this one. A refusal has its message in `object`. */
export async function isAssociationSourceGoods(sourceCid: number, goodsSn: string) {
  type Reply = Envelope<{ isAssociationSourceGoods?: number } | string | null>
  const { statusCode, object } = await diraServices.postEncode<Reply>(
    '/admin/import/isAssociationSourceGoods.ac',
    { sourceCid, goodsSn },
  )
  // The check for a value comes before typeof, because null is an 'object' too. A success without
  // an object goes on to the error below, with the general message.
  if (statusCode === StatusCode.success && object && typeof object === 'object') {
    return object.isAssociationSourceGoods === 1
  }
  const message = (typeof object === 'string' && object) || '获取关联关系失败'
  throw new RequestError('refused', { message })
}

/** Whether the user is to be asked about binding. A refusal means no. */
export async function isSupplierBind(supplierCid: number, supplierId: number): Promise<boolean> {
  const reply = await diraServices.post<Envelope<{ isPrompt: number }>>(
    '/admin/inner/supplier/isSupplierBind.ac',
    { supplierCid, supplierId },
  )
  // Anything but a 1, a missing object included, means that the user is not asked.
  return reply.object?.isPrompt === 1
}

export async function importGoodsByScanCode(request: ImportRequest, ticket: SaveTicket) {
  type Reply = Envelope<{ importGoodsCount: number; purchaseSn: string }>
  const reply = await diraServices.post<Reply>('/admin/import/importGoodsByScanCode.ac', request, {
    ticket,
  })
  const imported = accepted(reply, '导入失败')
  // Where the reply has no count, the number of goods requested stands in: 3 goods sent give 3. A
  // count of 0 is kept as it is.
  return {
    count: imported?.importGoodsCount ?? request.importGoods.length,
    purchaseSn: imported?.purchaseSn ?? '',
  }
}
