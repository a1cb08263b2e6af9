import type { Locator } from '@playwright/test'
import type { App } from './app'

/** As much larger a phone's web view shows texts whose size is set to "large". */
const SCALE = 1.3

const DECLARATION = /(?<=[{;]\s*)([a-z-]+)(\s*:\s*)([^;{}]+)/g
const SIZES = /^(font|font-size|line-height)$/
const LENGTH = /[\d.]+px|var\(--[\w-]+\)/
const IN_EMS = /(\d*\.?\d+)em\b/g

/** Whether a value is a variable that holds a plain factor, such as a line height of 1.2. */
function isFactor(value: string, styles: string) {
  const [, variable] = /^var\((--[\w-]+)\)$/.exec(value) ?? []
  return new RegExp(`${variable}:\\s*[\\d.]+[;}]`).test(styles)
}

/**
 * What the web view makes of a style sheet: font sizes grow, and so do line heights that are lengths.
 * Boxes stay, also those in `em`, as that is the size before.
 */
const enlarged = (styles: string) =>
  styles.replace(DECLARATION, (all: string, property: string, colon: string, value: string) => {
    if (property.endsWith('icon-size') || isFactor(value, styles)) return all
    const grown = SIZES.test(property)
      ? value.replace(LENGTH, (length) => `calc(${length} * ${SCALE})`)
      : value.replace(IN_EMS, (_, ems: string) => `${Number(ems) / SCALE}em`)
    return property + colon + grown
  })

/** From the next start on, the app looks as on such a phone. */
export async function useLargeText(app: App): Promise<void> {
  await app.page.route(/(\.css|\.html|\/)$/, async (route) => {
    const response = await route.fetch()
    const text = await response.text()
    const isPage = response.headers()['content-type']?.includes('html')
    const body = isPage ? text.replace(/<style[^]*?<\/style>/g, enlarged) : enlarged(text)
    await route.fulfill({ response, body })
  })
}

/** The texts that a box cuts through above or below, so that a comma may read as a point. */
export const textsCutThrough = (place: Locator): Promise<string[]> =>
  place.evaluate((root) => {
    /** Most of a line is air: from its base line, signs reach so many times their size up and down. */
    const [UP, DOWN] = [0.85, 0.18]
    const isCut = (holder: Element, line: DOMRect) => {
      const size = parseFloat(getComputedStyle(holder).fontSize)
      const base = line.top + line.height * 0.8
      const box = [...ancestors(holder)].find(
        (one) => getComputedStyle(one).overflowY !== 'visible',
      )
      if (!box || getComputedStyle(box).overflowY !== 'hidden') return false
      const edge = box.getBoundingClientRect()
      const missing = [edge.top - (base - UP * size), base + DOWN * size - edge.bottom]
      // A line that is hidden as a whole is meant to be.
      return missing.some((pixels) => pixels > 1 && pixels < size * 0.9)
    }
    function* ancestors(element: Element) {
      for (let at: Element | null = element; at && at !== root; at = at.parentElement) yield at
    }

    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
    const cut: string[] = []
    while (walker.nextNode()) {
      const { parentElement: holder, textContent: text } = walker.currentNode
      const lines = document.createRange()
      lines.selectNodeContents(walker.currentNode)
      if (holder && text?.trim() && [...lines.getClientRects()].some((line) => isCut(holder, line)))
        cut.push(text.trim())
    }
    return cut
  })
