/*
 * Prints labels for the ticked goods and offers the ways to share a single one. Printing shows the
 * tips unless they are silenced, turns the rows into labels and hands these to the Bluetooth print
 * screen as a job. Sharing works on the row passed in, not on the ticks, and builds a menu whose
 * entries run when they are tapped.
 */
import { shareGoods } from '@/domain/goods/shareGoods'
import { OrderType } from '@/foundation/core/constants/orderType'
import { remembered } from '@/foundation/core/remembered'
import { go, markStale, openDialog, showAlert, toastShow } from '@/foundation/platform'
import { copyText } from '@/foundation/services'
import { openMiniProgramPage } from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { showActions } from '@/foundation/widgets'
import { processingPrintData } from '../rules/printRows'
import type { ShopGoodsRow } from '../types'
import PrintTipsBox from './PrintTipsBox.vue'
import { shopAddressForShare } from './shareAddress'

const areTipsSilenced = remembered('isShowBrdGoodsListPrintTips', {
  for: 'device',
  as: ['true', 'false'],
})

async function showPrintTips(): Promise<void> {
  if (areTipsSilenced.value) return
  // A truthy answer of the box silences the tips on this device. Any other way of closing it
  // stores false, so they come back at the next print.
  areTipsSilenced.value = !!(await openDialog(PrintTipsBox, {}))
}

/** Labels with the goods' QR codes, and the ways to send one goods item to a customer. */
export function usePrintAndShare(selected: () => readonly ShopGoodsRow[]) {
  async function printQRCodeArray() {
    const rows = selected()
    if (rows.length === 0) return toastShow('请选择商品进行二维码打印')
    await showPrintTips()
    const labelArray = processingPrintData(rows)
    // Rows can yield no label. With three rows and two labels the user is told and the two are
    // printed; with none the message still appears, but the print screen stays closed.
    if (labelArray.length < rows.length) toastShow('部分未上架的商品将无法打印')
    if (labelArray.length === 0) return
    await go('eventmenu.bluetoothPrintList', {
      job: { orderType: OrderType.customLabel, sn: '', labelArray },
    })
  }

  async function openProductShareModal({ isOnSale, ...goods }: ShopGoodsRow) {
    // Only the exact value 1 counts as on sale; a row without the field is turned down as well.
    if (isOnSale !== 1) return showAlert('请分享已上架的商品！')
    const { commodityId = 0, goodsId, skuEnable } = goods
    // The ordinary way needs a goodsId. Without one its place in the array holds false instead of
    // an entry.
    await showActions(
      [
        {
          text: '分享小程序',
          icon: 'miniprogram-o',
          run: () => openMiniProgramPage(pagePath('goodsDetail', { goodsId: commodityId })),
        },
        !!goodsId && {
          text: '普通分享',
          icon: 'share-o',
          run: () =>
            shareGoods({
              goodsId,
              skuEnable: skuEnable === 1,
              // Sharing can put the goods on sale, which the row in the list would not show until
              // it is loaded again.
              onListed: () => markStale('shopGoods'),
            }),
        },
        {
          text: '复制商品链接',
          icon: 'link-o',
          run: () => copyText(shopAddressForShare(commodityId)),
        },
      ],
      { title: goods.goodsName },
    )
  }

  return { printQRCodeArray, openProductShareModal }
}
