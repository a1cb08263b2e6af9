import { pluginProxy, quietly, type Release } from '@/foundation/plugins'

/** A browser shows its keyboard only for a field that the user tapped. */
export function keyboardShow(): void {
  void quietly(pluginProxy.keyboard?.show())
}

export function keyboardHide(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  void quietly(pluginProxy.keyboard?.hide())
}

function onPageEvent(event: string, hear: () => unknown): Release {
  document.addEventListener(event, hear)
  return () => document.removeEventListener(event, hear)
}

/** Hears the soft keyboard come and go. Where the phone does not tell, the input focus does. */
export function onKeyboard(hear: (isShown: boolean) => unknown): Release {
  const { keyboard } = pluginProxy
  const shown = () => hear(true)
  const hidden = () => hear(false)
  const releases = keyboard
    ? [keyboard.onShow(shown), keyboard.onHide(hidden)]
    : [onPageEvent('focusin', shown), onPageEvent('focusout', hidden)]
  return () => releases.forEach((release) => release())
}
