/*
 * Draws a Leaflet map in a given element and hands back a small set of calls to centre it, mark a
 * point and take it down. Control comes in through those calls, and goes out through one callback
 * after the user has dragged. A flag shared by the drag events and the centring call keeps other
 * movements from being reported.
 */
import * as L from 'leaflet'
import 'leaflet/dist/leaflet.css'
import { mapService } from '@/foundation/core/domains'
import type { Point } from '@/foundation/core/places/points'

export interface Bubble {
  title: string
  text: string
}

const PIN = L.divIcon({ className: 'web-map__pin', iconSize: [28, 28], iconAnchor: [14, 34] })

/** Elements and not markup, since the names come from outside. */
function bubbleElement({ title, text }: Bubble): HTMLElement {
  const element = document.createElement('div')
  const line = (tag: string, textContent: string) =>
    Object.assign(document.createElement(tag), { textContent })
  element.append(line('strong', title), line('div', text))
  return element
}

/** Zooming keeps the centre, so only a drag brings another point there. */
export function drawMap(element: HTMLElement, onDragged: (centre: Point) => void) {
  const map = L.map(element, {
    attributionControl: false,
    zoomControl: false,
    keyboard: false,
    touchZoom: 'center',
    scrollWheelZoom: 'center',
    doubleClickZoom: 'center',
    minZoom: 3,
    maxZoom: 18,
  })
  for (const layer of mapService.tiles) {
    // The key goes in first, since Leaflet throws on a placeholder in the address that it has no
    // value for.
    L.tileLayer(layer.replace('{tk}', encodeURIComponent(mapService.key))).addTo(map)
  }
  L.control.scale({ imperial: false }).addTo(map)
  L.control.zoom({ position: 'topright', zoomInTitle: '放大', zoomOutTitle: '缩小' }).addTo(map)
  const marker = L.marker([0, 0], { icon: PIN, interactive: false, keyboard: false })
  const popup = L.popup({
    closeButton: false,
    closeOnClick: false,
    autoPan: false,
    offset: [0, -28],
  })

  let isDragged = false
  map.on('dragstart', () => (isDragged = true))
  // Leaflet also fires this after a zoom or a setView, hence the flag.
  map.on('moveend', () => {
    if (!isDragged) return
    isDragged = false
    // Dragging on around the world lets the longitude run past 180: wrap turns 190 into -170.
    const { lng, lat } = map.getCenter().wrap()
    onDragged({ lng: Number(lng.toFixed(6)), lat: Number(lat.toFixed(6)) })
  })

  // A hidden element has a height of 0, and the map keeps its last size until it shows again.
  const observer = new ResizeObserver(() => element.offsetHeight && map.invalidateSize())
  observer.observe(element)

  return {
    centre(point: Point, zoom = map.getZoom()) {
      // The move below ends in a moveend too, which would pass for the end of a drag still
      // flagged.
      isDragged = false
      map.setView(point, zoom, { animate: false })
    },
    mark(point?: Point, bubble?: Bubble) {
      if (point) marker.setLatLng(point).addTo(map)
      else marker.remove()
      if (point && bubble) popup.setLatLng(point).setContent(bubbleElement(bubble)).addTo(map)
      else popup.remove()
    },
    remove() {
      observer.disconnect()
      map.remove()
    },
  }
}
