/*
 * Checks against the real area tree how pasted texts are split, including missing parts, unnamed
 * upper regions and streets named after cities.
 */
import { expect, it } from 'vitest'
import { loadAreas } from '@/foundation/core/places/areas'
import { parseAddress } from './parseAddress'

it.each([
  [
    '张三 13800138000 浙江省杭州市西湖区文三路100号',
    '张三|13800138000|浙江省|杭州市|西湖区|文三路100号|',
  ],
  [
    '收货地址：广东深圳南山区科技园 3栋，收件人：欧阳小姐，联系电话：+86 139-0013-9000 邮编 518000',
    '欧阳小姐|13900139000|广东省|深圳市|南山区|科技园3栋|518000',
  ],
  [
    '上海市黄浦区南京东路1号 李四 021-63210000',
    '李四|021-63210000|上海市|上海市|黄浦区|南京东路1号|',
  ],
  ['王五13700137000义乌市国际商贸城', '王五|13700137000|浙江省|金华市|义乌市|国际商贸城|'],
  ['北京路12号', '|||||北京路12号|'],
  ['广东省东莞市虎门镇太沙路9号', '||广东省|东莞市||虎门镇太沙路9号|'],
  ['中山小榄镇菊城路1号', '||广东省|中山市||小榄镇菊城路1号|'],
  ['台湾 台北市大安区信义路1号', '||台湾省|||台北市大安区信义路1号|'],
])('splits %s', async (pasted, parts) => {
  const { name, phone, province, city, area, detail, postalCode } = parseAddress(
    pasted,
    await loadAreas(),
  )
  // Joining keeps empty parts visible: "北京路12号" names no region, so five bars stand before the
  // detail and one after it.
  expect([name, phone, province, city, area, detail, postalCode].join('|')).toBe(parts)
})
