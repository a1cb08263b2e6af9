/*
 * Checks what the snapshot functions hand to html2canvas, whose mock draws nothing and gives back
 * only the requested type as a data URL. The tests read the arguments of the last call, so each
 * must draw before it looks.
 */
import html2canvas from 'html2canvas'
import { expect, it, vi } from 'vitest'
import { getBase64InHtml2canvas, renderHtmlToCanvas } from './snapshot'

vi.mock('html2canvas', () => ({
  default: vi.fn(async () => ({ toDataURL: (type: string) => `data:${type}` })),
}))

it('draws only the paper of a region that holds one, and fails without a region', async () => {
  const region = document.createElement('div')
  // The button comes first, so that `lastChild` is the paper and neither the region nor its first
  // child would pass.
  region.innerHTML = '<button>打印</button><article id="orderPrintPre"></article>'
  await renderHtmlToCanvas(region)
  expect(vi.mocked(html2canvas).mock.lastCall?.[0]).toBe(region.lastChild)
  await expect(renderHtmlToCanvas(null)).rejects.toThrow('DOM元素不存在')
})

it('gives a JPEG a white ground, where a transparent one would turn black', async () => {
  expect(await getBase64InHtml2canvas(document.body, 3)).toBe('data:image/jpeg')
  expect(vi.mocked(html2canvas).mock.lastCall?.[1]).toMatchObject({
    scale: 3,
    backgroundColor: '#fff',
  })
})

it("draws from a copy without the page's policy, which in Firefox would refuse its styles", async () => {
  await renderHtmlToCanvas(document.body)
  const { ignoreElements } = vi.mocked(html2canvas).mock.lastCall?.[1] ?? {}
  expect(ignoreElements?.(document.createElement('meta'))).toBe(true)
})
