/*
 * Draws an order as a picture, either as its printed paper or with its goods, and saves it or
 * sends it to a chat app. Both drawing functions tell the user about a failure themselves and
 * answer undefined, so a caller only checks for a picture before sending it. The draft function
 * joins the two halves and keeps what it has drawn for as long as the order stays the same.
 */
import { publicBurialMethod } from '@/foundation/core/log'
import { reportFailure, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { pluginMessage } from '@/foundation/plugins'
import { socialsharing, SOCIALSHARINGTYPE } from '@/foundation/services'
import { headedAsPng, savePoster } from '@/foundation/services/pictures/savePainted'
import { getTemplate } from '@/domain/printing/api'
import { chosenColumnsOf, isNeverOffered } from '@/domain/printing/layout/template'
import { paperPicture } from '@/domain/printing/preview/paperPicture'
import { getPrintFields } from '@/domain/printing/settings/printConfigs'
import { OrderType } from '@/foundation/core/constants/orderType'
import { onScopeDispose } from 'vue'
import { SALE_FIELDS } from '../print/saleFields'
import { type PictureKind, SHARE_KIND } from '../rules/sharing/shareKinds'
import type { promotionText } from '../rules/sharing/orderPictureTexts'
import { initSaleDetailShareImg } from './saleDetailShareImg'
import { getOrder } from '../api'

interface DrawnOrder {
  /**
   * The paper is drawn from the number and type alone; `promotions` serves only the picture with
   * goods.
   */
  ordersSn: string
  type: number
  promotions: Parameters<typeof promotionText>[0]
}

/** The order as it would be printed. Nothing when it could not be drawn, which has been told. */
export async function drawPaper({ ordersSn: sn, type }: DrawnOrder): Promise<string | undefined> {
  try {
    return await withSpinner(paperPicture({ orderType: type, sn }))
  } catch (error) {
    reportFailure(error)
  }
}

/** The picture is drawn without the template too. */
async function getPrintConfigData() {
  // Each request catches its own failure, so a missing field list doesn't cost the template, nor
  // the other way round.
  const [template, fields] = await Promise.all([
    getTemplate(OrderType.saleOrder, { isCached: true }).catch(() => undefined),
    getPrintFields(OrderType.saleOrder).catch(() => []),
  ])
  if (!template) return {}
  const { templateName, headerText, footerText } = template
  const neverOffered = SALE_FIELDS.filter((field) => isNeverOffered(field, fields))
  const selectColumnNames = [...chosenColumnsOf(template), ...neverOffered]
  return { templateName, headerText, footerText, selectColumnNames }
}

/**
 * The character set has no colon or comma, so a text that already carries a data URL prefix fails,
 * and so does an empty one.
 */
const isBase64 = (picture: unknown): picture is string =>
  typeof picture === 'string' && /^[A-Za-z0-9+/]+={0,2}$/.test(picture)

/**
 * When `gone` resolves, the drawing rejects, which ends the wait in the caller's catch.
 */
async function draw({ ordersSn, promotions }: DrawnOrder, gone: Promise<void>) {
  const printConfigData = await getPrintConfigData()
  return initSaleDetailShareImg({ ordersSn, printConfigData, promotions }, gone)
}

/** A sale with its goods pictures. Nothing when it could not be drawn, which has been told. */
export async function drawWithGoods(
  order: DrawnOrder,
  gone: Promise<void>,
): Promise<string | undefined> {
  try {
    const picture = await withSpinner(draw(order, gone))
    if (isBase64(picture)) return `data:image/jpeg;base64,${picture}`
    toastShow('图片绘制出错')
  } catch {
    toastShow('图片绘制出错，请稍后重试')
  }
}

const APPS = {
  [SHARE_KIND.wechatPicture]: { target: SOCIALSHARINGTYPE.WeChat, logged: 'WechatPicture' },
  [SHARE_KIND.weComPicture]: { target: SOCIALSHARINGTYPE.WeWork, logged: 'WecomPicture' },
}

export async function sendOrderPicture(picture: string, kind: PictureKind): Promise<void> {
  // Returns before the logging, so only pictures sent to an app are counted.
  if (kind === SHARE_KIND.savePicture) {
    return savePoster(picture, '已将单据图片保存到您的手机相册中！')
  }
  const { target, logged } = APPS[kind]
  publicBurialMethod('DirectBillShare', 'direct_bill_share_active', logged)
  try {
    await socialsharing({ files: [headedAsPng(picture)], target })
  } catch (error) {
    toastShow(pluginMessage(error) || '分享失败！')
  }
}

/** Sends a saved draft to WeChat as a picture, with or without those of its goods. */
export function useDraftPicture() {
  // Tied to the scope that is active now, so this has to be called during a component's setup.
  const gone = new Promise<void>((resolve) => onScopeDispose(resolve))
  /** Until the order changes, or the user comes back from where its template may have. */
  let held: { order?: string; withGoods?: string; paper?: string } = {}
  useScreen().onReturn(() => (held = {}))

  return async (ordersSn: string, withGoods = false): Promise<void> => {
    const detail = await withSpinner(getOrder(ordersSn))
    // The whole detail serves as the key: a change in any field drops both pictures.
    const order = JSON.stringify(detail)
    if (held.order !== order) held = { order }
    // `held` may be replaced while the drawing is awaited. Through this reference a late picture
    // lands in the old object and can't pass for a fresh one.
    const drawn = held
    const member = withGoods ? 'withGoods' : 'paper'
    const asked = { ordersSn, type: 1, promotions: detail.order }
    // A failed drawing leaves the member undefined, so the next call draws again.
    drawn[member] ??= await (withGoods ? drawWithGoods(asked, gone) : drawPaper(asked))
    const picture = drawn[member]
    if (picture) await sendOrderPicture(picture, SHARE_KIND.wechatPicture)
  }
}
