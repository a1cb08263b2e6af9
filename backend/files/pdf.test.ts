/*
 * Makes small PDFs with pdfReply and reads their text back, to check how merged cells cross pages
 * and how characters that the main font lacks come out.
 */
import { expect, test } from 'vitest'
import { readPdf } from '../../tools/readFiles'
import { pdfReply } from './pdf'

test('a merged cell that runs over several pages shows its text once on each', async () => {
  const datas = Array.from({ length: 100 }, (_, row) => ({ sn: 'XS1', name: `商品${row}` }))
  const columns = ['sn', 'name'].map((key) => ({ key, value: key }))
  const reply = await pdfReply([{ type: 'table', columns, datas, rowSpanKeys: ['sn'] }])
  const { text, totalPages } = await readPdf(new Uint8Array(await reply.arrayBuffer()))
  expect(totalPages).toBe(3)
  // The merged value must follow the header on three pages. The next count, over the whole text,
  // shows that it stands nowhere else.
  expect(text.match(/sn name\nXS1/g)).toHaveLength(3)
  expect(text.match(/XS1/g)).toHaveLength(3)
})

test.each([
  ['85℃（Ⅱ型）Φ20', '85°C（II型）Ø20'],
  ['笤帚 铁锨 馓子 國華', '笤帚 铁锨 馓子 國華'],
])('what the font lacks is spelt out, or comes from another: %s', async (value, shown) => {
  const reply = await pdfReply([{ type: 'row', rows: [[{ value }]] }])
  expect((await readPdf(new Uint8Array(await reply.arrayBuffer()))).text).toContain(shown)
})
