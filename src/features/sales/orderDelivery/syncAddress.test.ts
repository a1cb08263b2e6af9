/*
 * Runs copyAddressToClient against a faked back end and checks the place the client is sent back
 * with. The faked post hands out a client with an area of her own, the faked postEncode keeps the
 * form, and each row pairs a delivery with the area, street and spelled-out address expected in
 * it.
 */
import { expect, it, vi } from 'vitest'
import type { Delivery } from '@/domain/documents/delivery/types'
import { AppContext } from '@/foundation/core/appContext'
import { diraServices } from '@/foundation/core/http'
import { localStore } from '@/foundation/core/keyValueStore'
import { copyAddressToClient } from './syncAddress'

const WEST_LAKE = { provinceId: 330000, cityId: 330100, countyId: 330106, address: '文三路1号' }
/**
 * Shares only the province with the client's own area, so a mix of the two would show in the ids.
 */
const YINZHOU = {
  recipientProvincesId: 330000,
  recipientCityId: 330200,
  recipientCountyId: 330212,
}

it.each<[string, Delivery, object]>([
  [
    'with its area',
    { deliveryType: 4, ...YINZHOU, toPoint: '中兴路52号' },
    {
      provinceId: 330000,
      cityId: 330200,
      countyId: 330212,
      address: '中兴路52号',
      addressDetail: '浙江省宁波市鄞州区中兴路52号',
    },
  ],
  [
    'with an area that ends at the province',
    { deliveryType: 5, recipientProvincesId: 710000, recipientCityId: null, toPoint: '信义路1号' },
    {
      provinceId: 710000,
      cityId: '',
      countyId: '',
      address: '信义路1号',
      addressDetail: '台湾省信义路1号',
    },
  ],
  [
    'alone where it names no area',
    { deliveryType: 3, toPoint: '文三路8号' },
    { ...WEST_LAKE, address: '文三路8号', addressDetail: '浙江省杭州市西湖区文三路8号' },
  ],
  [
    'as a designated point, whatever area an earlier choice has left',
    { deliveryType: 2, ...YINZHOU, toPoint: '中兴路52号', fixedPoint: '市场后门' },
    { ...WEST_LAKE, address: '市场后门', addressDetail: '浙江省杭州市西湖区市场后门' },
  ],
])('the client takes the address of her parcel %s', async (_how, delivery, place) => {
  // Without this right, or with the switch below off, the copy returns before its first request
  // and there is no form to read.
  AppContext.rights = new Set(['clientEdit'])
  localStore.set('isSynClientInfo', 'true')
  vi.spyOn(diraServices, 'post').mockResolvedValue({
    objClient: { clientName: '李', ...WEST_LAKE },
  })
  const save = vi.spyOn(diraServices, 'postEncode').mockResolvedValue({ statusCode: 1 })
  await copyAddressToClient(7, delivery)
  const [, form] = save.mock.lastCall ?? []
  // The form carries the client as a JSON string. Members that a row does not name, such as
  // clientName, go unchecked.
  expect(JSON.parse(String(form?.clientVO))).toMatchObject({ id: 7, ...place })
})
