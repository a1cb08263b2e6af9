import { basicPlugins } from '@/foundation/plugins/basicPlugins'

/** What was written, by its address. In a browser the address tells neither name nor size. */
export const writtenFiles = new Map<string, { name: string; size: number }>()

export const files: typeof basicPlugins.files = {
  ...basicPlugins.files,
  async write(folder, name, content) {
    const address = await basicPlugins.files.write(folder, name, content)
    writtenFiles.set(address, { name, size: content.size })
    return address
  },
}
