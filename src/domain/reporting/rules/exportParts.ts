/** The rows `first` to `last`, counted from 1, which are the back end's page `page`. */
export interface ExportPart {
  page: number
  first: number
  last: number
}

export function exportParts(count: number, size: number): ExportPart[] {
  return Array.from({ length: Math.ceil(count / size) }, (_, before) => ({
    page: before + 1,
    first: before * size + 1,
    last: Math.min(count, (before + 1) * size),
  }))
}

/** A name that has its extension already stays as it is. */
export function workbookName(fileName: string, part?: ExportPart): string {
  if (fileName.includes('xlsx')) return fileName
  return `${fileName}${part ? `(${part.first}-${part.last})` : ''}.xlsx`
}
