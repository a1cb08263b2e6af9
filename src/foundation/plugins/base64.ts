/** Characters outside the Base64 alphabet are skipped. */
export function bytesOfBase64(text: string): Uint8Array<ArrayBuffer> {
  // Padding is dropped too, as `atob` does without it.
  const binary = atob(text.replace(/[^A-Za-z0-9+/]/g, ''))
  return Uint8Array.from(binary, (character) => character.charCodeAt(0))
}

/**
 * `btoa` takes no character above 255, so the text becomes UTF-8 bytes first: "é" gives C3 A9,
 * then "w6k=".
 */
export function base64OfText(text: string): string {
  return btoa(String.fromCharCode(...new TextEncoder().encode(text)))
}

export function base64OfBlob(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    // Cuts the data URL's head, up to the comma.
    reader.onload = () => resolve(String(reader.result).replace(/^.*,/, ''))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}
