export type AttachedPicture = Pick<OrderImage, 'imgId' | 'imgUrl'>

/** The pictures that the back end keeps for one saved document. */
export interface StoredPictures {
  list(): Promise<AttachedPicture[]>
  /** By their numbers in the library. */
  attach(imgIds: number[]): Promise<void>
  /** By its number in the `list`. */
  remove(imgId: number): Promise<void>
}

export interface PictureAttachment {
  imgList: AttachedPicture[]
  maxPicsCounts?: number
  /** In place of the usual: the name of the camera, and the toast when there is no more room. */
  texts?: { camera?: string; full?: string }
  /** Missing for a new document, whose editor attaches the pictures after its save. */
  stored?: StoredPictures
  /** Hears the whole list after each change. */
  onChanged?(imgList: AttachedPicture[]): void
}

export interface OrderImage {
  id: number
  imgId: number
  imgUrl: string
}
