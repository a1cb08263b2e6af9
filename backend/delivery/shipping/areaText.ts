import { areaList } from '@vant/area-data'
import type { AreaId } from '@/domain/documents/delivery/types'

/** The names of province, city and county in one text. */
export function areaText(...[province, city, county]: (AreaId | undefined)[]): string {
  const { province_list, city_list, county_list } = areaList
  return [province_list?.[`${province}`], city_list?.[`${city}`], county_list?.[`${county}`]].join(
    '',
  )
}
