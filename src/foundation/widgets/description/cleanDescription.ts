import DOMPurify from 'dompurify'

const ALLOWED_TAGS = `
  p div span br hr b strong i em u s sub sup h1 h2 h3 h4 h5 h6 ul ol li blockquote pre code
  table thead tbody tr th td a img`
  .trim()
  .split(/\s+/)

/** The looks of a text. Anything that places or covers could pose as the app. */
const ALLOWED_STYLE =
  /^(color|background-color|font-(size|weight|style)|text-(align|decoration-line|indent)|width|height)$/

function cleanStyle({ style }: HTMLElement): void {
  for (const name of Array.from(style)) if (!ALLOWED_STYLE.test(name)) style.removeProperty(name)
}

/** The editors of other devices set their looks by classes of their own. The app's could pose as it. */
function cleanClass(element: Element): void {
  const looks = Array.from(element.classList).filter((name) => name.startsWith('ql-'))
  if (looks.length > 0) element.className = looks.join(' ')
  else element.removeAttribute('class')
}

/** A description comes from other devices and from the clipboard: only text and pictures stay. */
export function cleanDescription(html: string): DocumentFragment {
  const cleaned =
    DOMPurify.sanitize(html, {
      ALLOWED_TAGS,
      ALLOWED_ATTR: [
        ...['href', 'src', 'alt', 'class', 'style', 'width', 'height'],
        ...['border', 'colspan', 'rowspan'],
      ],
      ALLOW_DATA_ATTR: false,
      RETURN_DOM_FRAGMENT: true,
    }) ?? document.createDocumentFragment()
  cleaned.querySelectorAll<HTMLElement>('[style]').forEach(cleanStyle)
  cleaned.querySelectorAll('[class]').forEach(cleanClass)
  cleaned.querySelectorAll('[border]:not(table)').forEach((one) => one.removeAttribute('border'))
  return document.importNode(cleaned, true)
}
