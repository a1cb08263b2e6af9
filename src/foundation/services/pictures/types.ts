/** A picture in the company's library. Records that refer to it call its id `imgId`. */
export interface LibraryPicture {
  id: number
  mediaId?: number
  /** The store's answer to an upload has none. */
  name?: string
  url: string
}

/** The back end's leave to put one file into the picture store. */
export interface UploadForm {
  host: string
  policy: string
  accessid: string
  callback: string
  signature: string
  storeName: string
}

/** What an action can do to the viewer in which it was tapped. */
export interface Viewer {
  close(): void
  /** The item before it shows next. Without the last one the viewer closes. */
  remove(item: ViewedItem): void
}

export interface ViewerAction {
  text: string
  /** The name of one of Vant's icons. */
  icon: string
  run(viewer: Viewer, item: ViewedItem): unknown
}

export interface ViewedItem {
  /** The picture, or a video's cover. A video without one shows its first frame. */
  url: string
  videoUrl?: string
  name?: string
  actions?: ViewerAction[]
}

export type PictureSource = 'camera' | 'album'

export interface UploadCounts {
  uploaded: number
  failed: number
  /** Those of the failed that were too large. */
  large: number
}

/** Hears of the steps of an upload, for a caller that keeps a log of them. */
export interface UploadObserver {
  /** The picture at the position `done` is next. */
  onStart(step: { addresses: string[]; done: number; fileName: string }): void
  onTooLarge(): void
  onFormRequest(path: string): void
  /** Only after several pictures. */
  onBatchEnd(counts: UploadCounts): void
}

/** In bytes. A total of 0 means that there is no limit. */
export interface StorageSpace {
  usedSize: number
  totalSize: number
}
