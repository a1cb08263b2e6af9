import { device } from '@/foundation/core/device'
import { pointOf, type Point } from '@/foundation/core/places/points'
import { toastShow } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { showActions } from '@/foundation/widgets'
import {
  MAP_APPS,
  MAP_TYPE,
  type MapType,
  type NamedPoint,
  type Route,
  type Travel,
} from './mapLinks'

const isIOS = () => device.platform === 'ios'

async function launch(mapType: MapType, link: string): Promise<void> {
  const { name, packageName } = MAP_APPS[mapType]
  const target = packageName && !isIOS() ? { packageName, link } : link
  const launcher = pluginProxy.appLauncher
  if (!launcher || !(await quietly(launcher.canLaunch(target))))
    return toastShow(`检测到未安装${name}，请先安装${name}`)
  await launcher.start(target).then(
    () => toastShow(`正在打开${name}`),
    () => toastShow(`打开${name}失败，请重试`),
  )
}

type InMapApp<Options> = Options & { mapType?: MapType }

/** Starts the way to one point. It does not wait for the map app, whose outcome is a toast. */
export function navigateTo({ mapType = MAP_TYPE.AMAP, ...to }: InMapApp<NamedPoint & Travel>) {
  if (!to.lat || !to.lng) throw new Error('纬度或经度不能为空')
  void launch(mapType, MAP_APPS[mapType].toPoint(to, isIOS()))
}

/** The same, through several points in their order. What it throws is written for the user. */
export function navigateMultiWay({ mapType = MAP_TYPE.AMAP, ...route }: InMapApp<Route>) {
  if (route.waypoints.length === 0) throw new Error('途经点至少需要1个')
  void launch(mapType, MAP_APPS[mapType].along(route, isIOS()))
}

/** Asks which of the phone's map apps is to show the way. */
async function chooseMapApp(): Promise<MapType | undefined> {
  const chosen = await showActions([
    { text: '高德地图', mapType: MAP_TYPE.AMAP },
    { text: '百度地图', mapType: MAP_TYPE.BAIDU },
    isIOS() && { text: 'Apple地图', mapType: MAP_TYPE.APPLE },
  ])
  return chosen?.mapType
}

/** Our map and the phone give true coordinates. Amap and Baidu each shift theirs. */
export async function mapTransform(point: Point, mapType: MapType): Promise<Point> {
  if (mapType === MAP_TYPE.APPLE) return point
  const { default: gcoord } = await import('gcoord')
  const system = mapType === MAP_TYPE.AMAP ? gcoord.GCJ02 : gcoord.BD09
  const [lng, lat] = gcoord.transform<[number, number]>(
    [point.lng, point.lat],
    gcoord.WGS84,
    system,
  )
  return { lng: Number(lng.toFixed(6)), lat: Number(lat.toFixed(6)) }
}

/** Lets the user pick a map app and opens the place in it: by its point, or else by its name. */
export async function showMapActionsheet({ lng, lat, name = '' }: NamedPoint): Promise<void> {
  const point = pointOf(lng, lat)
  const mapType = point || name ? await chooseMapApp() : undefined
  if (!mapType) return
  const shifted = point && (await mapTransform(point, mapType).catch(() => undefined))
  if (shifted) navigateTo({ ...shifted, name, mapType })
  else await launch(mapType, MAP_APPS[mapType].toName(name, isIOS()))
}

/** Lets the user pick a map app, and starts the way past these places to the last of them. */
export async function navigateAlong(stops: readonly (Point & { name: string })[]): Promise<void> {
  const mapType = await chooseMapApp()
  if (!mapType) return
  const waypoints = await Promise.all(
    stops.map(async (stop) => ({ name: stop.name, ...(await mapTransform(stop, mapType)) })),
  )
  const destinationPoint = waypoints.pop()
  if (waypoints.length > 0) navigateMultiWay({ mapType, waypoints, destinationPoint })
  else navigateTo({ ...destinationPoint, mapType })
}
