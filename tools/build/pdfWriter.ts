import type { Plugin } from 'vite'

/**
 * As it loads, the PDF writer builds the tables of its ciphers with `BigInt`, which the oldest web
 * views lack. We encrypt nothing, so there it may build them with plain numbers.
 */
export const pdfWriterWithoutBigInt = (): Plugin => ({
  name: 'pdf-writer-without-bigint',
  enforce: 'pre',
  transform: {
    filter: { id: /pdfmake\/build\/pdfmake\.js$/ },
    handler: (code) => `var BigInt = self.BigInt || Number;${code}`,
  },
})
