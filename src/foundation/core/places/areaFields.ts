/** How the records of clients and suppliers hold their area. */
export type AreaFields = Partial<Record<'provinceId' | 'cityId' | 'countyId', number | ''>>

export const areaIdsOf = (record: AreaFields) => [record.provinceId, record.cityId, record.countyId]

type AreaCode = string | number | null | undefined

export function areaFields([province, city, county]: readonly AreaCode[]): Required<AreaFields> {
  const id = (code: AreaCode) => Number(code) || ''
  return { provinceId: id(province), cityId: id(city), countyId: id(county) }
}
