import { localStore } from '@/foundation/core/keyValueStore'
import { go, openDialog } from '@/foundation/platform'
import TipDialog from '../parts/TipDialog.vue'

const TIP_SILENCED = 'SCAN-IMPORT-PURCHASEEDIT-TIPS-POPUP-CHECKED'

async function wantsToScan(): Promise<boolean> {
  if (localStore.get(TIP_SILENCED) === '1') return true
  const answer = await openDialog(TipDialog, {
    title: '扫码导入',
    message:
      '供应商也在用本软件时，扫他销售单上的二维码，商品、数量和价格会导入为一张新的采购草稿。',
    buttons: ['取消', '去扫码'],
  })
  if (answer) localStore.set(TIP_SILENCED, answer.isSilenced ? '1' : '0')
  return answer?.button === 2
}

/** In an editor a scan usually adds goods, so the user is told first what this one does. */
export const goScanImport = async () => (await wantsToScan()) && go('eventmenu.scanImportGoods')
