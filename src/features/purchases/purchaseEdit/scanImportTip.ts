import { remembered } from '@/foundation/core/remembered'
import { go, openDialog } from '@/foundation/platform'
import TipDialog from '../parts/TipDialog.vue'

const isTipSilenced = remembered('SCAN-IMPORT-PURCHASEEDIT-TIPS-POPUP-CHECKED', {
  for: 'device',
  as: ['1', '0'],
})

async function wantsToScan(): Promise<boolean> {
  if (isTipSilenced.value) return true
  const answer = await openDialog(TipDialog, {
    title: '扫码导入',
    message:
      '供应商也在用本软件时，扫他销售单上的二维码，商品、数量和价格会导入为一张新的采购草稿。',
    buttons: ['取消', '去扫码'],
  })
  if (answer) isTipSilenced.value = answer.isSilenced
  return answer?.button === 2
}

/** In an editor a scan usually adds goods, so the user is told first what this one does. */
export const goScanImport = async () => (await wantsToScan()) && go('eventmenu.scanImportGoods')
