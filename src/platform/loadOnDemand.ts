import { markRaw, type Component } from 'vue'
import { RequestError } from '@/core/http'

/** Loads a part of the app that did not come with its start. */
export async function loadModule<Module>(load: () => Promise<Module>): Promise<Module> {
  try {
    return await load()
  } catch (error) {
    console.warn(error)
    throw new RequestError('noReply', { message: '页面加载失败，请检查网络后刷新重试' })
  }
}

export async function loadOnDemand(load: () => Promise<{ default: Component }>) {
  return markRaw((await loadModule(load)).default)
}
