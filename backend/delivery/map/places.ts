/*
 * Holds the fixed table of places that the map searches, describes and draws, and ranks it by
 * distance from a point. Each place is built through a function bound to its county, so area and
 * code stay in step.
 */
import { distanceBetween, type Point } from '@/foundation/core/places/points'

export interface KnownPlace extends Point {
  name: string
  /** Province, city and county. */
  area: string
  /**
   * Six digits: the first two are the province's and the first four the city's, which the geocoder
   * cuts out.
   */
  countyCode: string
  town: string
  street: string
}

/**
 * Longitude comes before latitude in the arguments. Both are plain numbers, so a swap would still
 * compile.
 */
function inCounty(area: string, countyCode: string) {
  return (name: string, town: string, street: string, lng: number, lat: number): KnownPlace => ({
    name,
    area,
    countyCode,
    town,
    street,
    lng,
    lat,
  })
}

const xihu = inCounty('浙江省杭州市西湖区', '330106')
const gongshu = inCounty('浙江省杭州市拱墅区', '330105')
const binjiang = inCounty('浙江省杭州市滨江区', '330108')

/** Where the stand-in takes every network address to be. */
export const HOME = xihu('翠苑批发市场', '翠苑街道', '文三路268号', 120.1286, 30.2795)

export const PLACES = [
  HOME,
  xihu('文华大厦', '翠苑街道', '文三路478号', 120.1238, 30.2786),
  xihu('学院路农贸市场', '翠苑街道', '学院路77号', 120.1262, 30.2838),
  xihu('桂花苑小区', '西溪街道', '教工路18号', 120.1334, 30.2768),
  xihu('西城商业广场', '文新街道', '文二西路551号', 120.1043, 30.2905),
  xihu('古荡物流中心', '古荡街道', '天目山路290号', 120.1178, 30.2712),
  gongshu('运河食品市场', '拱宸桥街道', '湖墅北路136号', 120.1472, 30.3201),
  gongshu('朝晖小商品城', '朝晖街道', '河东路52号', 120.1651, 30.2853),
  binjiang('江南科技园', '长河街道', '江南大道588号', 120.2048, 30.2066),
  inCounty('北京市东城区', '110101')(
    '崇文门菜市场',
    '崇文门外街道',
    '崇文门西大街4号',
    116.40969,
    39.89945,
  ),
  inCounty('上海市黄浦区', '310101')(
    '人民广场',
    '南京东路街道',
    '人民大道120号',
    121.4702,
    31.2323,
  ),
  inCounty('广东省深圳市南山区', '440305')(
    '南油批发城',
    '南山街道',
    '南海大道1057号',
    113.9183,
    22.5142,
  ),
]

/**
 * The map makes a new array, so sorting leaves the order of PLACES alone.
 */
export const byDistanceFrom = (point: Point) =>
  PLACES.map((place) => ({ place, distance: distanceBetween(point, place) })).sort(
    (a, b) => a.distance - b.distance,
  )
