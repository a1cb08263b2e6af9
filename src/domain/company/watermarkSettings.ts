import { checkRight, go } from '@/foundation/platform'

/** The way to the watermark's settings from wherever pictures are shown. */
export async function gotoWatermarkSetting(): Promise<void> {
  if (!checkRight('systemConfigEdit', { toast: '没有修改公司信息的权限' })) return
  await go('eventmenu.companyConfig', { pageType: 'config', openPage: 'watermark' })
}
