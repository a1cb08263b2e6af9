/*
 * Exports a quotation in two stages. First come the steps that may end it: the template is read,
 * and it decides whether a storehouse and a picture scale must be settled with the user. Only then
 * does `exportSheet` get a loader, which fetches the quotation and the goods' attributes and
 * returns both the pictures to fetch and the function that lays out the sheet with them. When only
 * an id is known, the quotation is loaded once beforehand for its number and template, and again
 * by the loader.
 */
import { setting } from '@/domain/company/settings'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import { getCustomAttributes } from '@/domain/goods/api/goods'
import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { whileHere, withSpinner } from '@/foundation/platform'
import { choosePictureScale, exportSheet } from '@/foundation/services/export/exportFiles'
import { isWechatInstalled } from '@/foundation/services/sharing/wechat'
import { getExportTemplate, getQuotation, updateFinallyExportInfo } from './quotations/api'
import {
  getIsSelectStore,
  hasFieldInTempFieldConfigGoods,
  layOutQuotation,
} from './quotations/rules/quotationSheet'
import type { Quotation } from './quotations/types'

/**
 * Writes a quotation as the workbook that its template describes, and keeps it or sends it to
 * WeChat. Answers whether the user has it: not when she has changed her mind, or sharing has failed.
 */
export async function exportQuotation(
  { id, priceOrderSn, templateId }: Pick<Quotation, 'id' | 'priceOrderSn' | 'templateId'>,
  { isShare }: { isShare: boolean },
): Promise<boolean> {
  const template = await whileHere(getExportTemplate(templateId))
  const { goods } = template.fieldConfig
  const woutOrWinStore = setting('woutOrWinStore')
  const showsStock = getIsSelectStore(goods, woutOrWinStore)
  const storehouse = showsStock ? await pickStorehouse() : undefined
  // A sheet that shows stock needs a storehouse to count it in, so leaving the picker without one
  // ends the export. A template without stock never opens the picker.
  if (showsStock && !storehouse) return false

  const hasPictures = hasFieldInTempFieldConfigGoods(goods, 'imgUrl')
  const scale = await choosePictureScale(hasPictures, { usualScale: setting('scaleImage') })
  // The order matters: no scale ends it at once, and WeChat is looked for only when the file is to
  // be shared.
  if (!scale || (isShare && !(await isWechatInstalled()))) return false

  const isDone = await exportSheet({
    fileName: `报价单${priceOrderSn}`,
    isShare,
    scale,
    async load() {
      // The two requests do not depend on each other and run side by side; if either rejects, the
      // load does too. Without a storehouse the second argument is undefined.
      const [quotation, goodsAttributeList] = await Promise.all([
        getQuotation(id, storehouse && { storehouseId: storehouse.id }),
        getCustomAttributes('商品自定义属性获取失败'),
      ])
      // A line's own picture goes before that of its `spuImgUrl`, also when its own is an empty
      // string. Without a picture column the list is empty, and the sheet is still laid out.
      return {
        pictureRows: hasPictures
          ? quotation.responsePriceOrderDts.map(({ imgUrl, spuImgUrl }) => ({
              imgUrl: imgUrl || spuImgUrl,
            }))
          : [],
        layOut: (pictures) =>
          layOutQuotation(
            {
              quotation,
              template,
              goodsAttributeList,
              woutOrWinStore,
              comName: AppContext.mainCompany?.comName ?? '',
              currencies: ServerConfig.commonConfig.currencySymbolOptions,
              pricePrecision: ServerConfig.pricePrecision,
            },
            pictures,
          ),
      }
    },
  })
  // Not awaited, so the answer does not wait for this note, and it is sent only once the export is
  // done.
  if (isDone) void updateFinallyExportInfo(priceOrderSn)
  return isDone
}

/** The same for one of which only the id is known. */
export const exportQuotationById = async (id: number, options: { isShare: boolean }) =>
  exportQuotation(await withSpinner(getQuotation(id)), options)
