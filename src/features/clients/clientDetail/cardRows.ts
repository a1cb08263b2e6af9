import type { Detail } from '@/foundation/widgets'
import { modifyCardNumber } from '../cardNumber'
import { openClaimPage } from '../claimPage'
import { shareMemberCard } from '../memberCardSharing'
import type { ClientInfo } from './clientDetailCtrl'

/** Her member card, and the ways to give her one. */
export const cardRows = ({ client, serialCardNumber }: ClientInfo): Detail[] => [
  {
    ...{ label: '会员卡号', text: serialCardNumber || '还没有' },
    onTap: () => modifyCardNumber(client.id, serialCardNumber),
  },
  { label: '发会员卡', text: '分享给客户', onTap: shareMemberCard },
  { label: '扫码领卡', text: '出示二维码', onTap: () => openClaimPage() },
]
