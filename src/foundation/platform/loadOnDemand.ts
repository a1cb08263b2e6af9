import { markRaw, type Component } from 'vue'
import { RequestError } from '@/foundation/core/http'
import { withSpinner } from './busy'

type Load = () => Promise<{ default: Component }>

const loaded = new WeakMap<Load, Component>()

async function loadOnce(load: Load): Promise<Component> {
  try {
    const component = markRaw((await load()).default)
    loaded.set(load, component)
    return component
  } catch (error) {
    if (error instanceof RequestError) throw error
    console.warn(error)
    throw new RequestError('badReply', { message: '页面加载失败，请重新打开应用后重试' })
  }
}

/** The component of a screen or window. The user sees a spinner while it is on its way. */
export async function loadOnDemand(load: Load): Promise<Component> {
  return loaded.get(load) ?? withSpinner(loadOnce(load))
}

/** For a screen that must show at once and without a network. A failure is left to its first use. */
export async function loadAhead(load: Load): Promise<boolean> {
  return loaded.has(load) || loadOnce(load).then(Boolean, () => false)
}
