import { watch } from 'vue'
import { createWebHashHistory } from 'vue-router'
import { pressBack } from './backButton'
import { currentState, goByName } from './navigation'
import { linkableScreens, pathOf } from './screens'
import { currentVisit } from './visits'

/**
 * Shows the current screen in the address and makes the browser's back button the phone's.
 *
 * A step back may only close a window, or be refused by a screen with unsaved work. So the browser
 * is held one entry above a floor: every step onto the floor is undone, and counts as a press.
 */
export function connectAddressBar(): void {
  const history = createWebHashHistory()
  if (!history.state.aboveFloor) history.push(history.location, { aboveFloor: true })

  let isUndoingStep = false

  function showAddress() {
    const visit = currentVisit()
    if (!visit || isUndoingStep) return
    history.replace(visit.address ?? pathOf(visit.name), { aboveFloor: true })
    // Writing the history raises no notice, and the shell's other apps follow the address.
    window.dispatchEvent(new Event('hashchange'))
  }

  history.listen(async (path, _from, { delta }) => {
    if (delta < 0) {
      isUndoingStep = true
      history.go(-delta)
      await pressBack()
      return
    }
    const typedState = !isUndoingStep && linkableScreens().find((name) => pathOf(name) === path)
    isUndoingStep = false
    if (typedState && typedState !== currentState()) await goByName(typedState)
    showAddress()
  })

  // Writing the history takes a slow phone a third of a frame: the screen is painted first.
  watch(currentState, () => requestAnimationFrame(() => setTimeout(showAddress)))
  showAddress()
}
