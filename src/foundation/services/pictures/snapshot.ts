import type { Options } from 'html2canvas'
import { type Component, createApp, h, nextTick } from 'vue'
import { fittingScale } from '@/foundation/core/canvasSize'

/** Of a print preview or a sale's share picture, only the paper itself is drawn. */
const PAPERS = ['#orderPrintPre', '#lb-sale-canvas']

async function draw(element: HTMLElement, options: Partial<Options>): Promise<HTMLCanvasElement> {
  const { default: html2canvas } = await import('html2canvas')
  const { scrollWidth, scrollHeight } = element
  return html2canvas(element, {
    useCORS: true,
    scrollX: 0,
    scrollY: 0,
    logging: false,
    // The page is copied before it is drawn, and the covered screens would only slow that down.
    // A copied policy would count anew, and in Firefox refuse all styles, as a copy has no address.
    ignoreElements: (each) => each.matches('meta, .screen--hidden') && !each.contains(element),
    ...options,
    scale: fittingScale(scrollWidth, scrollHeight, options.scale),
  })
}

/** Draws a region of the screen, also what is scrolled out of sight. */
export async function renderHtmlToCanvas(
  region: HTMLElement | null,
  options: Partial<Options> = {},
) {
  if (!region) throw new Error('DOM元素不存在')
  const paper = PAPERS.map((id) => region.querySelector<HTMLElement>(id)).find(Boolean)
  return draw(paper ?? region, options)
}

/** The element as a data URL: a PNG on a transparent ground, unless told otherwise. */
async function unitedHtml2canvas(
  element: HTMLElement,
  { scale = 2, backgroundColor = 'transparent', imgTypeText = 'image/png', quality = 1 } = {},
): Promise<string> {
  return (await draw(element, { scale, backgroundColor })).toDataURL(imgTypeText, quality)
}

/** The element as the data URL of a JPEG. */
export function getBase64InHtml2canvas(element: HTMLElement, scale = 2, quality = 1) {
  const asJpeg = { imgTypeText: 'image/jpeg', backgroundColor: '#fff' }
  return unitedHtml2canvas(element, { ...asJpeg, scale, quality })
}

/** Draws a component that the user does not see. It must be laid out once it is mounted. */
export async function drawUnseen<Props extends object>(
  component: Component<Props>,
  props: Props,
  picture: (element: HTMLElement) => Promise<string>,
): Promise<string> {
  const place = document.createElement('div')
  place.style.cssText = 'position: fixed; top: 0; left: -10000px'
  place.setAttribute('aria-hidden', 'true')
  document.body.appendChild(place)
  const app = createApp(() => h(component, props))
  try {
    app.mount(place)
    await nextTick()
    return await picture(place.firstElementChild as HTMLElement)
  } finally {
    app.unmount()
    place.remove()
  }
}
