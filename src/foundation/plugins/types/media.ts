import type { Transfer } from './common'

export interface PictureOptions {
  /** 1 to 100. */
  quality: number
  correctOrientation: true
  allowEdit: boolean
}

export interface ImagePickerOptions extends PictureOptions {
  compress: boolean
  maximumImagesCount?: number
  width?: number
  height?: number
}

/** Pictures are answered as local addresses. */
export interface ImagePickerPlugin {
  takePhoto(options: ImagePickerOptions): Promise<string[]>
  getPictures(options: ImagePickerOptions): Promise<string[]>
  deleteCache(): Promise<void>
}

/** What older shells have in place of the image picker. */
export interface CameraPlugin {
  getPicture(
    options: PictureOptions & {
      source: 'camera' | 'album'
      targetWidth: number
      targetHeight: number
    },
  ): Promise<string>
  cleanup(): Promise<void>
}

export type Folder = 'documents' | 'externalData' | 'externalRoot'

export interface FilesPlugin {
  /** Takes a local address or a link. */
  read(address: string): Promise<Blob>
  /** Creates or replaces the file and answers its local address. A browser downloads it. */
  write(folder: Folder, name: string, content: Blob): Promise<string>
  /** Fails when no app on the phone takes the type. */
  open(address: string, type: string): Promise<void>
}

export interface AlbumPlugin {
  /** Takes a link or a data URL. Fails with "noPermission" when access is refused. */
  saveImage(address: string): Promise<void>
}

export interface DownloadsPlugin {
  /** Answers the local address of the file. */
  download(
    url: string,
    target: { folder: Folder; name: string; inAppFolder?: boolean },
    onProgress: (transfer: Transfer) => void,
  ): Promise<string>
  /** Makes a saved file appear in an Android phone's album. */
  scanMedia(address: string): Promise<void>
}

export interface Contact {
  displayName?: string | null
  name?: { formatted?: string | null } | null
  phoneNumbers?: { type: 'mobile' | 'home' | 'work'; value: string }[] | null
  emails?: { value: string }[] | null
  birthday?: string | number | null
}

export interface ContactsPlugin {
  find(filter: string): Promise<Contact[]>
  pickContact(): Promise<Contact>
}

/** Plays a stream of one of the shop's cloud cameras in a native player. */
export interface VideoPlugin {
  openServiceVideo(
    ezvizAppKey: string,
    ezvizAccessToken: string,
    urlStr: string,
    otherParamObj: { title: string; type: 'live' | 'rec' },
  ): Promise<void>
}

/** Plays the app's own clips, each once, also while the screen is locked. The caller numbers them. */
export interface AudioPlugin {
  create(player: number, address: string): Promise<void>
  play(player: number): Promise<void>
  /** Stops it too. */
  release(player: number): Promise<void>
}

export interface BackgroundModePlugin {
  enable(): Promise<void>
}

/** The cloud service that reads printed text. Its keys stay with the shell. */
export interface TextRecognitionPlugin {
  /** The lines of a photo, from top to bottom. */
  recognize(address: string): Promise<string[]>
}
