/** A picture in the company's library. Records that refer to it call its id `imgId`. */
export interface LibraryPicture {
  id: number
  mediaId: number
  name: string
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

export type PictureSource = 'camera' | 'album'
