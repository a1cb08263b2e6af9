import { brandPart } from './brandPart'
import type { EditorPart } from './editor'
import { locationsPart } from './locations/locationsPart'
import { picturesPart } from './pictures/picturesPart'

/** They load side by side, and take their turns in this order in everything else. */
export const editorParts: EditorPart[] = [brandPart, picturesPart, locationsPart]
