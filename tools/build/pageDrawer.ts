import type { Plugin } from 'vite'

/**
 * The drawer of pages waits for the fonts and pictures of its copied page, on some iPhones for ever:
 * iOS 13 may never tell that the fonts of a frame are ready, and iOS 15 never loads a picture that
 * was copied with `loading="lazy"`, whatever it is set to later.
 */
export const pageDrawerWithoutEndlessWaits = (): Plugin => ({
  name: 'page-drawer-without-endless-waits',
  enforce: 'pre',
  transform: {
    filter: { id: /html2canvas\/dist\/html2canvas\.js$/ },
    handler: (code) =>
      code
        .replace(
          'documentClone.fonts.ready]',
          'Promise.race([documentClone.fonts.ready, new Promise((go) => setTimeout(go, 1000))])]',
        )
        .replace(
          "clone.loading = 'eager'",
          "clone.removeAttribute('loading'); clone = clone.cloneNode(false)",
        ),
  },
})
