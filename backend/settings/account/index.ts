import { joinAreas, type Area } from '../../frame/area'
import { bulletinsArea } from '../messages/bulletins'
import { messagesArea } from '../messages/messages'
import { deletionArea } from '../reset/deletion'
import { resetArea } from '../reset/reset'
import { feedbackArea } from '../service/feedback'
import { makerServiceArea } from '../service/makerService'
import { ownAccountArea } from './ownAccount'

/** What lies behind the account tab. A reset or a deletion clears what these `rooms` name. */
export const accountCentreArea = (rooms: Area[]) =>
  joinAreas(
    ownAccountArea,
    bulletinsArea,
    messagesArea,
    feedbackArea,
    resetArea(rooms),
    deletionArea,
    makerServiceArea(rooms),
  )
