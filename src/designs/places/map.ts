// The library is large: import this file only where a map is drawn.
import 'leaflet/dist/leaflet.css'
import {
  divIcon,
  featureGroup,
  icon,
  map,
  marker,
  type Point,
  type PointExpression,
  polyline,
  tileLayer,
} from 'leaflet'
import type { Position } from '@/phone/location'
import { staticFile } from '@/service/addresses'
import { settings } from '@/settings'

/** Something to be seen on a map; its label always shows. */
export interface Mark extends Position {
  label?: string
  /** Path of its picture. */
  pin?: string
}

/** What a map shows: all marks or, with a zoom, what lies around the centre or the first mark. */
export interface Shown {
  marks: readonly Mark[]
  /** Joins the marks by arrows, in their order. */
  route?: boolean
  zoom?: number
  centre?: Position
}

const at = ({ latitude, longitude }: Position) => [latitude, longitude] as [number, number]
const size = (side: number) => ({ iconSize: [side, side] as PointExpression })

const iconOf = ({ pin = '/fvxcxtp/common/sign_location_blue2_icon.png' }: Mark) =>
  icon({ iconUrl: staticFile(pin), ...size(20) })

/** As an element: a mere text would be read as HTML. */
function labelOf(text: string) {
  const element = document.createElement('span')
  element.textContent = text
  return element
}

/** The head of an arrow from one point of the picture to another. */
function arrow(turn: number) {
  const head = document.createElement('i')
  head.style.transform = `rotate(${turn}rad)`
  return divIcon({ className: 'map-arrow', html: head, ...size(12) })
}

/** Draws a map into an element. China is all that it shows until it is told more. */
export function openMap(element: HTMLElement) {
  const drawn = map(element, { zoomControl: false, attributionControl: false }).setView([35, 104], 3)
  tileLayer(settings.mapTiles, { maxZoom: 18 }).addTo(drawn)
  const shown = featureGroup().addTo(drawn)
  const own = featureGroup().addTo(drawn)

  let directed = false

  // A window may have changed while its page was covered.
  const resized = new ResizeObserver(() => drawn.invalidateSize())
  resized.observe(element)

  return {
    show({ marks, route, zoom, centre = marks[0] }: Shown) {
      shown.clearLayers()
      for (const mark of marks) {
        const drawnMark = marker(at(mark), { icon: iconOf(mark), keyboard: false }).addTo(shown)
        if (mark.label)
          drawnMark.bindTooltip(labelOf(mark.label), {
            permanent: true,
            opacity: 1,
            direction: 'top',
            offset: [0, -10],
          })
      }
      for (const [place, end] of route ? marks.slice(1).entries() : []) {
        const line = [at(marks[place]!), at(end)]
        polyline(line, { color: '#1989fa', weight: 2 }).addTo(shown)
        const [from, to] = line.map(point => drawn.project(point)) as [Point, Point]
        if (from.x === to.x && from.y === to.y) continue
        const middle = drawn.unproject([(from.x + to.x) / 2, (from.y + to.y) / 2])
        const icon = arrow(Math.atan2(to.y - from.y, to.x - from.x))
        marker(middle, { icon, interactive: false }).addTo(shown)
      }
      if (!centre) return
      directed = true
      if (zoom) drawn.setView(at(centre), zoom)
      else drawn.fitBounds(shown.getBounds(), { padding: [60, 50], maxZoom: 16 })
    },

    /** A dot where the phone itself is; the map goes there if it shows nothing else. */
    showOwn(position: Position) {
      own.clearLayers()
      marker(at(position), {
        icon: divIcon({ className: 'map-own', ...size(14) }),
        interactive: false,
        zIndexOffset: -1000,
      }).addTo(own)
      if (!directed) drawn.setView(at(position), 14)
    },

    close() {
      resized.disconnect()
      // A zoom that is under way still ends after 250 ms, and needs the map for it.
      setTimeout(() => drawn.remove(), 500)
    },
  }
}
