import { AppContext } from '@/foundation/core/appContext'
import { isRecord } from '@/foundation/core/keyValueStore'
import { setAliLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { MINUTE } from '@/foundation/core/time/clock'
import { OrderType } from '@/foundation/core/constants/orderType'
import { getQrCodeSetting } from '@/domain/printing/settings/qrCodeStore'
import {
  INVOICE_IMAGE,
  INVOICE_REQUEST,
  type InvoiceRequest,
  type PictureTemplate,
} from '../parts/orderPicture/message'
import { wholesaleOrdersGetForMobilePrint } from '../print/salePrint'
import { codeListOf, promotionText } from '../rules/sharing/orderPictureTexts'

interface Picture {
  ordersSn: string
  printConfigData: PictureTemplate
  promotions: Parameters<typeof promotionText>[0]
}

/** Whatever its pictures take, a page that has said nothing by then never will. */
const TIME_LIMIT = MINUTE

async function requestFor(picture: Picture): Promise<InvoiceRequest> {
  const { ordersSn, printConfigData, promotions } = picture
  const [orderDetail, codes] = await Promise.all([
    wholesaleOrdersGetForMobilePrint(ordersSn),
    getQrCodeSetting(OrderType.saleOrder).catch(() => undefined),
  ])
  const { comName = '', logo = '' } = AppContext.mainCompany ?? {}
  const { templateName, headerText = '', footerText = '' } = printConfigData
  const { quantityPrecision, pricePrecision, androidChannel } = ServerConfig
  return {
    type: INVOICE_REQUEST,
    payload: {
      androidChannel,
      orderDetail,
      printData: {
        logo,
        templateName: templateName || comName,
        headerText,
        footerText,
        promotion: promotionText(promotions),
        codeList: codeListOf(codes, orderDetail.order.orderURL),
      },
      printConfig: { ...printConfigData, isHasCode: codes?.enable ?? printConfigData.isHasCode },
      industryConfig: AppContext.industryConfig,
      companyConfigData: { quantityPrecision, pricePrecision, saleDescribe: '' },
    },
  }
}

/** A frame of the app's own page for it, laid out where nobody sees it. */
function hiddenFrame(): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  frame.style.cssText =
    'position: fixed; top: 0; left: -10000px; width: 480px; height: 800px; border: 0'
  frame.setAttribute('aria-hidden', 'true')
  frame.src = new URL('order_picture.html', document.baseURI).href
  return frame
}

async function drawInFrame(request: InvoiceRequest, gone: Promise<void>): Promise<unknown> {
  const frame = hiddenFrame()
  const { origin } = new URL(frame.src)
  const releases: (() => void)[] = [() => frame.remove()]
  try {
    return await new Promise((resolve, reject) => {
      function hear({ source, origin: from, data }: MessageEvent<unknown>) {
        if (source !== frame.contentWindow || from !== origin) return
        if (isRecord(data) && data.type === INVOICE_IMAGE) resolve(data.data)
      }
      addEventListener('message', hear)
      const timer = setTimeout(() => reject(new Error('未获取到图片')), TIME_LIMIT)
      releases.push(
        () => removeEventListener('message', hear),
        () => clearTimeout(timer),
      )
      void gone.then(() => reject(new Error('页面销毁，未获取到图片链接')))
      frame.onload = () => {
        setAliLog('androidChannel的值', request.payload.androidChannel)
        // What the app keeps reactive cannot be handed to another page.
        frame.contentWindow?.postMessage(JSON.parse(JSON.stringify(request)), origin)
      }
      document.body.appendChild(frame)
    })
  } finally {
    releases.forEach((release) => release())
  }
}

/**
 * The picture of a saved sale with its goods pictures, as base64 text. The framed page may answer
 * anything, so the caller checks it. `gone` settles when the screen that waits is destroyed.
 */
export const initSaleDetailShareImg = async (picture: Picture, gone: Promise<void>) =>
  drawInFrame(await requestFor(picture), gone)
