// What home and the tabs show of the account centre.
export { askForRatingOnce } from './help/appStore'
export { getMyCounselorInfo, myCounselorInfo, phoneMyCounselor } from './help/consultant'
export { getInventoryAppLink } from './industry/api'
export { getLatestMessages } from './messages/api'
