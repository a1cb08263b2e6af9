export interface Box {
  left: number
  top: number
  width: number
  height: number
}

/** Where the picture is shown, and its own size in pixels. */
export interface ShownPicture extends Box {
  naturalWidth: number
  naturalHeight: number
}

const FIRST_BOX: Box = { left: 50, top: 50, width: 200, height: 200 }

/** The box to begin with, measured like the picture. It never reaches past a small one. */
export function firstBox(picture: Box, wanted: Partial<Box> = {}): Box {
  const box = { ...FIRST_BOX, ...wanted }
  const width = Math.min(box.width, picture.width)
  const height = Math.min(box.height, picture.height)
  return {
    left: picture.left + Math.min(box.left, picture.width - width),
    top: picture.top + Math.min(box.top, picture.height - height),
    width,
    height,
  }
}

/** "x1,x2,y1,y2" in the picture's own pixels, as the back end takes it. */
export function regionOf(box: Box, picture: ShownPicture): string {
  const scaleX = picture.width / picture.naturalWidth
  const scaleY = picture.height / picture.naturalHeight
  const x1 = Math.round((box.left - picture.left) / scaleX)
  const y1 = Math.round((box.top - picture.top) / scaleY)
  // The second corner starts from the rounded first one, which can carry it a pixel too far.
  const x2 = Math.min(Math.round(x1 + box.width / scaleX), picture.naturalWidth)
  const y2 = Math.min(Math.round(y1 + box.height / scaleY), picture.naturalHeight)
  return [x1, x2, y1, y2].join(',')
}
