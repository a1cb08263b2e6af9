export interface Bulletin {
  id?: number
  name: string
  content?: string
  isPublished?: number
  publicUserName?: string
  publicTime?: number
}

export interface BulletinPicture {
  /** Of its relation to the bulletin. -1 or missing while the back end's is not known. */
  id?: number
  imgId: number
  url: string
  name?: string
}

export interface HistoryPicture {
  id?: number
  url: string
  name?: string
}
