/*
 * Checks that several exported workbooks are joined into one sheet, and that a reply which is no
 * workbook becomes an error with a readable message. The first test writes real workbooks in
 * memory and reads the joined file back. The second fakes the network call and goes through
 * `exportPiece`.
 */
import readXlsxFile from 'read-excel-file/universal'
import writeXlsxFile from 'write-excel-file/universal'
import { expect, test, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { exportPiece } from '../api'
import { joinWorkbooks } from './joinWorkbooks'

const piece = async (name: string, bought: string) => {
  const line = [{ value: name }, { value: new Date(bought), format: 'yyyy-mm-dd hh:mm:ss' }]
  const file = writeXlsxFile([[{ value: '客户名称' }, { value: '最近购买' }], line])
  return (await file.toBlob()).arrayBuffer()
}

test('pieces become one sheet, with their dates as they were written', async () => {
  const pieces = [
    await piece('甲', '2024-05-01T00:00:00Z'),
    await piece('乙', '2024-05-02T09:05:00Z'),
  ]
  const [sheet] = await readXlsxFile(await (await joinWorkbooks(pieces)).arrayBuffer())
  expect(sheet?.data).toEqual([
    ['客户名称', '最近购买'],
    ['甲', '2024-05-01'],
    ['乙', '2024-05-02 09:05:00'],
  ])
})

// A JSON refusal shows its own `content`, while a reply that is not JSON falls back to the general
// message.
test.each([
  ['{"statusCode":0,"content":"名单太长"}', '名单太长'],
  ['<html>504</html>', '导出表格失败！'],
])('%s is no workbook', async (reply, message) => {
  vi.spyOn(diraServices, 'post').mockResolvedValue(new TextEncoder().encode(reply).buffer)
  const query = { crowdRulesId: 1, filter: [], sidx: '', sord: '' }
  await expect(exportPiece(query, 1, 1000)).rejects.toThrow(message)
})
