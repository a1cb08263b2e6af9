import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { device } from '@/foundation/core/device'
import { loadAllImages } from '@/foundation/core/export/loadPictures'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert } from '@/foundation/platform'
import ScreenStack from '@/foundation/platform/stack/ScreenStack.vue'
import { PluginError } from '@/foundation/plugins'
import { openFile, saveFile } from '../files'
import { socialsharing, SOCIALSHARINGTYPE } from '../sharing/share'
import {
  type ExcelExport,
  exportExcelTableByImgeScale,
  shareWeChatExportTable,
} from './exportFiles'

vi.mock('@/foundation/core/export/loadPictures')
vi.mock('../files')
vi.mock('../sharing/share')
vi.mock('@/foundation/platform', async (original) => ({
  ...(await original<object>()),
  showAlert: vi.fn(),
  nextPaint: vi.fn(),
}))

const page = document.createElement('div')
const app = createApp(ScreenStack)
app.mount(page)
afterAll(() => app.unmount())

const PICTURE = `${ServerConfig.imgServer}/store/a.jpg`

const exportGoods = (request: Partial<ExcelExport>, imgUrl = PICTURE) =>
  exportExcelTableByImgeScale({
    fileName: '出库单',
    sections: [{ type: 'table', columns: [{ key: 'imgUrl', value: '图片' }], datas: [{ imgUrl }] }],
    generation: 'first',
    isShare: false,
    ...request,
  })

const fetchedAddress = () => vi.mocked(loadAllImages).mock.lastCall?.[1](PICTURE)

beforeEach(() => {
  vi.resetAllMocks()
  device.isPhone = true
  vi.mocked(loadAllImages).mockResolvedValue(new Map())
  vi.mocked(saveFile).mockImplementation(async (name, { type }) => ({
    address: `file:///storage/emulated/0/${name}`,
    type,
  }))
})

const usualScale = { enable: true, isSelectScale: 2 }

test('the scale is asked for only where there are pictures', async () => {
  expect(await exportGoods({ usualScale }, '')).toBe(true)
  expect(await exportGoods({ usualScale, notSelectScale: true })).toBe(true)
  expect(fetchedAddress()).toMatch(/p_80$/)
})

test('the popup offers the usual scale, tells of another, and writes nothing when cancelled', async () => {
  const button = (text: string) =>
    vi.waitUntil(() =>
      [...page.querySelectorAll('button')]
        .reverse()
        .find((found) => found.textContent.trim() === text),
    )

  const cancelled = exportGoods({ usualScale })
  expect((await button('80%')).getAttribute('aria-pressed')).toBe('true')
  expect(page.textContent).toContain('选择图片比例')
  await button('取消').then((cancel) => cancel.click())
  expect(await cancelled).toBe(false)
  expect(saveFile).not.toHaveBeenCalled()

  const imageScaleChangeFn = vi.fn()
  const exported = exportGoods({ usualScale, imageScaleChangeFn })
  await nextTick()
  for (const text of ['60%', '确认']) (await button(text)).click()
  expect(await exported).toBe(true)
  expect(imageScaleChangeFn).toHaveBeenCalledExactlyOnceWith('3')
  expect(fetchedAddress()).toMatch(/p_60$/)
})

test.each<[Partial<ExcelExport>, string]>([
  [{}, '文件导出成功,文件存储在:内部存储/出库单.xlsx'],
  [{ generation: 'second' }, '请先下载Excel阅读器，方可查看excel格式对账单'],
])('a file that is only saved with %j ends in its message', async (request, message) => {
  vi.mocked(openFile).mockResolvedValue(false)
  await exportGoods(request)
  expect(showAlert).toHaveBeenCalledExactlyOnceWith(message)
})

test.each<[Partial<ExcelExport>, string | undefined]>([
  [{}, SOCIALSHARINGTYPE.WeChat],
  [{ notWechatShare: true }, undefined],
  [{ generation: 'second' }, undefined],
])('a file shared with %j goes to %s', async (request, target) => {
  await exportGoods({ ...request, isShare: true })
  expect(vi.mocked(socialsharing).mock.lastCall?.[0]).toMatchObject({ isFile: true, target })
})

test('a report that could not be shared says why', async () => {
  vi.mocked(socialsharing).mockRejectedValue(new PluginError('未安装微信'))
  const columns = [{ text: '商品', val: 'name' }]
  expect(await shareWeChatExportTable({ fileName: '报表.xlsx' }, columns, [])).toBe(false)
  expect(showAlert).toHaveBeenCalledWith('文件分享失败:未安装微信')
})
