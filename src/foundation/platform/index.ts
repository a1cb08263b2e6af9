export { checkRight, type Refusal } from './accessControl'
export { onBackButton, pressBack, Priority } from './backButton'
export { codeLookUps, useSpinner, withSpinner } from './busy'
export { default as DialogBox } from './windows/DialogBox.vue'
export {
  confirmLeaving,
  isDialogOpen,
  showAlert,
  showChoice,
  showConfirm,
  showPrompt,
} from './windows/dialogs'
export { broadcast, markStale, onAppEvent } from './events'
export { messageOf, reportFailure } from './failures'
export { keepBoth, keepBothInParts, keepBothTicks, keepBothWithin } from './keepBoth'
export { keyboardHide, keyboardShow, onKeyboard } from './keyboard/keyboard'
export {
  currentState,
  fromHere,
  go,
  goByName,
  interceptNavigation,
  liveStates,
  type Moves,
  restart,
  whileHere,
} from './navigation'
export { nextPaint } from './nextPaint'
export { settleEarlierRuns } from './openSaves'
export { offered, type Room } from './rooms'
export { default as ScreenPage } from './stack/ScreenPage.vue'
export { findScreen, mayOpen, type ScreenName, type ScreenParams, type Screens } from './screens'
export { toastHint, toastShow } from './toast'
export { useLoad } from './useLoad'
export { mayGiveUp, ticketOf, useSave } from './useSave'
export { useScreen } from './useScreen'
export { default as WindowBackdrop } from './windows/WindowBackdrop.vue'
export { defineWindow, openDialog, useWindow, useWindowsAhead } from './windows/windows'
export { default as WindowSheet } from './windows/WindowSheet.vue'
