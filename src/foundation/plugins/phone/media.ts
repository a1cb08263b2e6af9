/*
 * Offers the phone's picture, file, album, download, contact and video services in the shape of
 * the app's plugin types. Where nothing has to change on the way, a method is simply an `action`;
 * the others use `call` to reshape arguments or answers. File contents cross the bridge as base64
 * text in both directions.
 */
import { base64OfBlob, bytesOfBase64 } from '../base64'
import type { Contact, Plugins, Transfer } from '../types'
import { listed, type WithService } from './bridge'

const CONTACT_SEARCH_FIELDS = ['displayName', 'name', 'phoneNumbers']

export const mediaPlugins = (withService: WithService): Partial<Plugins> => ({
  imagePicker: withService('ImagePicker', ({ call, action }) => ({
    takePhoto: (options) => listed(call<string[] | null>('takePhoto', options)),
    getPictures: (options) => listed(call<string[] | null>('getPictures', options)),
    deleteCache: action('deleteCache'),
  })),
  camera: withService('Camera', ({ action }) => ({
    getPicture: action('getPicture'),
    cleanup: action('cleanup'),
  })),
  files: withService('Files', ({ call, action }) => ({
    // The bytes are wrapped without a type, so the Blob's `type` is empty even for a file that
    // `write` stored with one.
    read: async (address) => new Blob([bytesOfBase64(await call('read', address))]),
    write: async (folder, name, content) =>
      call('write', folder, name, await base64OfBlob(content), content.type),
    open: action('open'),
  })),
  album: withService('Album', ({ action }) => ({ saveImage: action('saveImage') })),
  downloads: withService('Downloads', ({ call, action, on }) => ({
    download(url, target, onProgress) {
      // Subscribed before the call, so that early progress is heard. Events belong to the whole
      // service and are told apart by name alone, so downloads that run together need different
      // names.
      const release = on<Transfer & { name: string }>('progress', (transfer) => {
        if (transfer.name === target.name) onProgress(transfer)
      })
      // Ends the subscription on success and failure alike, and leaves the outcome as it is.
      return call<string>('download', url, target).finally(release)
    },
    scanMedia: action('scanMedia'),
  })),
  contacts: withService('Contacts', ({ call, action }) => ({
    find: (filter) =>
      listed(call<Contact[] | null>('find', CONTACT_SEARCH_FIELDS, { filter, multiple: true })),
    pickContact: action('pickContact'),
  })),
  tavrelVideo: withService('TavrelVideo', ({ action }) => ({
    openServiceVideo: action('openServiceVideo'),
  })),
})
