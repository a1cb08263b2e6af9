/*
 * Turns one stroke across a grid of rings into an ordered list of point numbers. Touch and mouse
 * listeners feed the same start, move and end, which collect the points that are hit and repaint
 * the picture. The owner calls init once, reads getGesturePassword when gestureEnd is called, may
 * paint a result with viewStatus, and calls reset to allow the next stroke.
 */
import { gridPoints, pointAt, type GridPoint, type Pattern, type Position } from './pattern'

const styleOf = (line: string, ring = line) => ({
  lineWidth: 6,
  lineStrokeStyle: line,
  ringWidth: 1,
  ringStrokeStyle: ring,
  pointStrokeStyle: line,
})

const DEFAULT_CONFIG = {
  matrix: 3,
  default: styleOf('#fff'),
  success: styleOf('#fff', '#00FF49'),
  error: styleOf('#ef473a'),
  warning: styleOf('#f0ad4e'),
}

type Config = typeof DEFAULT_CONFIG
type Style = Config['default']
type StrokeStatus = Exclude<keyof Config, 'matrix'>

/** A grid of points on a square canvas, joined with one stroke of a finger or a mouse. */
export class GestureLock {
  /** Called when a stroke ends. No further stroke is taken until `reset`. */
  gestureEnd?: () => unknown

  private readonly config: Config
  private readonly size: number
  private readonly radii: number
  private readonly originalPoints: GridPoint[]
  private readonly context: CanvasRenderingContext2D | null
  /**
   * The points of the current stroke in the order they were hit, each at most once.
   */
  private cipherPoints: GridPoint[] = []
  /**
   * True only while a finger or button is down. `disabled` lasts longer, from the start of a
   * stroke until reset, so that a result can be shown in between.
   */
  private touchFlag = false
  private disabled = false

  constructor(
    private readonly canvas: HTMLCanvasElement,
    config: Partial<Config> = {},
  ) {
    // A shallow merge: a style that is passed in replaces the default one whole.
    this.config = { ...DEFAULT_CONFIG, ...config }
    // Read before init enlarges the canvas. All drawing and hit testing stays in this unit,
    // whatever the density.
    this.size = canvas.width
    // Four radii for each cell: a canvas of 300 with 3 points to a side gives 300 / 12 = 25.
    this.radii = this.size / (4 * this.config.matrix)
    this.originalPoints = gridPoints(this.config.matrix, this.radii)
    this.context = canvas.getContext('2d')
    this.followTouches()
    this.followMouse()
  }

  init(): this {
    // One canvas pixel for each pixel of the display keeps the rings sharp.
    const density = Math.ceil(devicePixelRatio)
    // Setting the width also resets the context's transform, so the scale must follow it and does
    // not add up if init runs again. With a density of 2, a size of 300 becomes 600 pixels.
    this.canvas.width = this.canvas.height = this.size * density
    this.context?.scale(density, density)
    this.reset()
    return this
  }

  reset(): void {
    this.cipherPoints = []
    this.setDisabled(false)
    this.redraw()
  }

  getGesturePassword(): Pattern {
    return this.cipherPoints.map((point) => point.index)
  }

  /** Draws the chosen points over the picture in the style of a result. */
  viewStatus(type: StrokeStatus, { ring = true, line = false, point = false } = {}): void {
    // Painted on top without clearing; the next redraw wipes it away.
    const style = this.config[type]
    if (ring) this.drawRings(this.cipherPoints, style)
    if (line) this.drawLine(this.cipherPoints, style)
    if (point) this.drawDots(style)
  }

  private setDisabled(disabled: boolean) {
    this.disabled = disabled
    this.canvas.setAttribute('aria-busy', String(disabled))
  }

  private followTouches() {
    const onTouch = (handle: (touch: Touch) => void) => (event: TouchEvent) => {
      // Neither scrolls the page nor is repeated as a mouse event.
      event.preventDefault()
      // Only the first finger on the canvas draws.
      const [touch] = Array.from(event.targetTouches)
      if (touch) handle(touch)
    }
    this.canvas.addEventListener(
      'touchstart',
      onTouch((touch) => this.start(touch)),
    )
    this.canvas.addEventListener(
      'touchmove',
      onTouch((touch) => this.move(touch)),
    )
    this.canvas.addEventListener('touchend', () => this.end())
    this.canvas.addEventListener('touchcancel', () => this.abandon())
  }

  /** Unlike a touch, a mouse stops reporting to the canvas once it has left it. */
  private followMouse() {
    const move = (event: MouseEvent) => this.move(event)
    const release = () => {
      window.removeEventListener('mousemove', move)
      this.end()
    }
    this.canvas.addEventListener('mousedown', (event) => {
      if (event.button !== 0) return
      event.preventDefault()
      this.start(event)
      window.addEventListener('mousemove', move)
      // Listening on the window catches a release outside the canvas, which would otherwise leave
      // the stroke open. Both listeners are gone after it: this one by `once`, the other in
      // release.
      window.addEventListener('mouseup', release, { once: true })
    })
  }

  private start(pointer: Touch | MouseEvent) {
    if (this.disabled) return
    this.touchFlag = true
    this.setDisabled(true)
    // Treats the first contact as a move, so a point under the finger is chosen at once.
    this.move(pointer)
  }

  private move({ clientX, clientY }: Touch | MouseEvent) {
    if (!this.touchFlag) return
    const { left, top, width } = this.canvas.getBoundingClientRect()
    // The canvas may be shown larger or smaller than its size. At size 300 and 150 wide on the
    // page, a finger 60 from the left edge is at 120. One factor serves both axes because the
    // canvas is square.
    const scale = this.size / width
    const finger = { x: (clientX - left) * scale, y: (clientY - top) * scale }
    const hit = pointAt(this.originalPoints, finger, this.radii)
    // `includes` compares objects, which works as long as pointAt returns the grid's own points.
    // Crossing a chosen point again adds nothing.
    if (hit && !this.cipherPoints.includes(hit)) this.cipherPoints.push(hit)
    this.redraw(finger)
  }

  private end() {
    if (!this.touchFlag) return
    this.touchFlag = false
    // Drawn without the finger, so the loose end of the line is gone before the owner shows a
    // result.
    this.redraw()
    this.gestureEnd?.()
  }

  /** The system took the touch away, as for a call that comes in: that is no attempt. */
  private abandon() {
    if (!this.touchFlag) return
    this.touchFlag = false
    // Drops the points and allows a new stroke at once, without calling gestureEnd.
    this.reset()
  }

  private redraw(finger?: Position) {
    const style = this.config.default
    this.context?.clearRect(0, 0, this.size, this.size)
    this.drawRings(this.originalPoints, style)
    this.drawLine(finger ? [...this.cipherPoints, finger] : this.cipherPoints, style)
    this.drawDots(style)
  }

  private drawLine(way: Position[], { lineWidth, lineStrokeStyle: strokeStyle }: Style) {
    const line = new Path2D()
    // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
    for (const { x, y } of way) line.lineTo(x, y)
    this.pen({ lineWidth, strokeStyle, lineCap: 'round', lineJoin: 'round' })?.stroke(line)
  }

  private drawRings(points: Position[], { ringWidth, ringStrokeStyle }: Style) {
    const pen = this.pen({ lineWidth: ringWidth, strokeStyle: ringStrokeStyle })
    for (const point of points) pen?.stroke(circle(point, this.radii))
  }

  private drawDots({ pointStrokeStyle }: Style) {
    const pen = this.pen({ fillStyle: pointStrokeStyle })
    for (const point of this.cipherPoints) pen?.fill(circle(point, this.radii / 2))
  }

  /**
   * Gives back the context with the settings applied, or null where there is no 2D context, in
   * which case the callers draw nothing. Settings stay on the context, so each drawing step sets
   * the colours and widths it uses.
   */
  private pen(settings: Partial<CanvasRenderingContext2D>) {
    return this.context && Object.assign(this.context, settings)
  }
}

function circle({ x, y }: Position, radius: number): Path2D {
  const path = new Path2D()
  path.arc(x, y, radius, 0, 2 * Math.PI)
  return path
}
