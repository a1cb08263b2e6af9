import { markRaw, type Component } from 'vue'
import { RequestError } from '@/core/http'

export async function loadOnDemand(load: () => Promise<{ default: Component }>) {
  try {
    return markRaw((await load()).default)
  } catch (error) {
    console.warn(error)
    throw new RequestError('noReply', { message: '页面加载失败，请检查网络后刷新重试' })
  }
}
