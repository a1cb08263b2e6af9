// The whole standard library, not only what is used today: nobody has to remember this file.
import 'core-js/stable'
import { ResizeObserver } from '@juggle/resize-observer'

function supply(owner: object, members: Record<string, unknown>) {
  for (const [name, value] of Object.entries(members)) {
    if (name in owner) continue
    Object.defineProperty(owner, name, { value, writable: true, configurable: true })
  }
}

/** Chrome 64 and 65 cannot break a request off. It runs to its end, and nobody waits for it. */
class AbortController {
  abort() {}
}

supply(window, { ResizeObserver, AbortController })

supply(Blob.prototype, {
  arrayBuffer(this: Blob) {
    return new Response(this).arrayBuffer()
  },
  text(this: Blob) {
    return new Response(this).text()
  },
})

supply(Element.prototype, {
  replaceChildren(this: Element, ...nodes: (Node | string)[]) {
    this.textContent = ''
    this.append(...nodes)
  },
  toggleAttribute(this: Element, name: string, isPresent = !this.hasAttribute(name)) {
    if (isPresent) this.setAttribute(name, '')
    else this.removeAttribute(name)
    return isPresent
  },
})
