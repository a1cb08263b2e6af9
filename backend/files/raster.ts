/*
 * Draws SVG text as PNG bytes with a WebAssembly renderer, which is loaded at the first call and
 * then shared.
 */
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'

export const SVG = 'image/svg+xml'

async function loadRenderer() {
  const { initWasm, Resvg } = await import('@resvg/resvg-wasm')
  const program = createRequire(import.meta.url).resolve('@resvg/resvg-wasm/index_bg.wasm')
  await initWasm(readFile(program))
  return Resvg
}

let renderer: ReturnType<typeof loadRenderer> | undefined

/** A drawing as a PNG picture of this width. */
export async function toPng(drawing: string, width: number): Promise<Uint8Array<ArrayBuffer>> {
  // The promise is kept rather than its result, so calls that arrive during loading wait for the
  // same one; initWasm may run only once.
  const Resvg = await (renderer ??= loadRenderer())
  const source = new Resvg(drawing, { fitTo: { mode: 'width', value: width } })
  const image = source.render()
  const png = Uint8Array.from(image.asPng())
  // Memory inside the wasm module is given back by hand, once the bytes have been copied out.
  image.free()
  source.free()
  return png
}
