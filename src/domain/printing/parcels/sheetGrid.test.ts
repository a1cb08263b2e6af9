/*
 * Checks where the texts of an express sheet land on its grid, and what happens when they are too
 * long, unprintable or placed by a broken template. Each case goes from a raw template through the
 * settings to the finished text, which is read back as rows and columns.
 */
import { expect, test } from 'vitest'
import { getBytesLength } from '@/foundation/core/text/texts'
import type { PrintTemplate } from '../types'
import { getLogisticsPrintData, sheetSettingsOf } from './sheetGrid'
import type { SheetReceiver } from './types'

/** Each text of the sheet as "row:column text". */
function placed(receiver: Partial<SheetReceiver>, template: Partial<PrintTemplate> = {}) {
  const settings = sheetSettingsOf({ orderType: 31, ...template })
  const blank = { name: '', phone: '', address: '', remark: '' }
  // Columns are counted in bytes of the text before a match, as the grid does, so a Chinese
  // character moves the next text by two.
  return getLogisticsPrintData(settings, { ...blank, ...receiver }, '2026-03-05')
    .split('\n')
    .flatMap((line, row) =>
      [...line.matchAll(/\S+/g)].map(
        ({ 0: text, index }) => `${row}:${getBytesLength(line.slice(0, index))} ${text}`,
      ),
    )
}

const han = (count: number) => '址'.repeat(count)
const own = (positions: object) => ({ printType: 'DIY', footerText: JSON.stringify(positions) })

// The default address is 35 columns wide, which holds 17 characters: 40 become 17 + 17 + 6. The
// name holds 12 and starts on row 5; the address field on row 7 stops it after two rows, even when
// that field is empty.
test.each<[string, Partial<SheetReceiver>, Partial<PrintTemplate>, string[]]>([
  [
    'an address runs on in its column',
    { address: han(40) },
    {},
    [`7:53 ${han(17)}`, `8:53 ${han(17)}`, `9:53 ${han(6)}`],
  ],
  [
    'both names run on, but not into the addresses',
    { name: han(30) },
    { headerText: JSON.stringify({ name: han(13) }) },
    [`5:3 ${han(12)}`, `5:53 ${han(12)}`, `6:3 ${han(1)}`, `6:53 ${han(12)}`],
  ],
  ['line breaks and commands are no text', { name: '张\r\n三\u001b' }, {}, ['5:53 张三']],
  ['remark and date print only when chosen', { remark: '易碎' }, {}, []],
  [
    'the date stands beside the remark',
    { remark: han(10) },
    { selectColumnNames: 'remark,date' },
    [`14:2 ${han(9)}`, '14:53 2026-03-05', `15:2 ${han(1)}`],
  ],
  [
    'a field that the one before has overrun follows at once',
    { name: 'ABCDEF', phone: '139' },
    own({ receiverNameX: 0, receiverNameY: 1, receiverPhoneX: '4', receiverPhoneY: 1 }),
    ['1:0 ABCDEF139'],
  ],
  [
    "a carrier's form ignores own positions",
    { name: '张三' },
    { ...own({ receiverNameX: 0 }), printType: 'ZTO' },
    ['5:53 张三'],
  ],
  [
    'broken texts read as the defaults',
    { name: '张三' },
    { printType: 'DIY', footerText: '{', headerText: '"x' },
    ['5:53 张三'],
  ],
  ['a column too narrow prints nothing', { name: '张三' }, own({ receiverNameW: 1 }), []],
])('%s', (_, receiver, template, expected) => {
  expect(placed(receiver, template)).toEqual(expected)
})

// The remark starts on row 14 and takes 9 characters a row, so rows 14 to 24 hold 99 of the 200
// and the rest is dropped.
test('the last field ends on row 24', () => {
  const rows = placed({ remark: han(200) }, { selectColumnNames: 'remark' })
  expect(rows[rows.length - 1]).toBe(`24:2 ${han(9)}`)
})
