/*
 * Runs the form in which a client is created or edited, from the loaded data to the saved record.
 * One reactive draft is shared by the parts for picture, contact, place, delivery, terms and
 * referrer, while the loaded client stays untouched for comparison. Saving checks the number,
 * merges the draft with what the back end now holds, stores the client, and only then stores the
 * parts that need her id. Whatever fails among those parts is told in one message, without undoing
 * the saved client. Pictures and tags of a saved client bypass this path where they are stored or
 * deleted at once.
 */
import { computed, reactive, ref, watch } from 'vue'
import { deleteParty } from '@/domain/ledger/deleteParty'
import { getUserAccResource } from '@/foundation/core/appContext'
import { type SaveTicket, unlessFailed } from '@/foundation/core/http'
import { setAliLog } from '@/foundation/core/log/usageLog'
import { spellAddress } from '@/foundation/core/places/addressTexts'
import { isHidden } from '@/foundation/core/text/phoneNumbers'
import {
  broadcast,
  keepBoth,
  markStale,
  showAlert,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import {
  clientPhoneIsUnique,
  deleteClient,
  deleteClientHeadImg,
  getClient,
  getTargetInfo,
  saveTargetInfo,
} from '../api'
import { saveOrAlert } from '../clientEdits'
import { editClientTags, pickClientTags } from '../pickers/tags'
import { smCallOf } from '../rules/clientDraft'
import type { Client, ClientTag, ClientVO } from '../types'
import type { ClientDraft, LoadedClient } from './loadClientEditor'
import { useContactFields } from './useContactFields'
import { useDefaultDelivery } from './useDefaultDelivery'
import { usePlace } from './usePlace'
import { useReferrer } from './useReferrer'
import { useTerms } from './useTerms'

/**
 * Fields that make sense only as a set: a city without its province, or a settlement day without
 * its mode, would describe nothing. toRecord hands these groups to keepBoth for the merge with the
 * stored client.
 */
const CHANGED_TOGETHER = [
  ['provinceId', 'cityId', 'countyId', 'address'],
  ['clientItem', 'clientItemName'],
  [
    'creditPeriodMode',
    'creditPeriodDays',
    'creditPeriodStartDay',
    'creditPeriodMonths',
    'creditSettlementMonthType',
    'creditSettlementDay',
  ],
] as const

const toRelation = ({ id, name }: ClientTag) => ({ tagId: id, name })

/**
 * Compares the client as loaded with the client as saved and logs at most one event. A change of
 * both store and saler has an event of its own and is not logged as two.
 */
function logOwnerChange(state: string, before: ClientVO, after: ClientVO) {
  const isStoreChanged = before.storeId !== after.storeId
  const isSalerChanged = before.userId !== after.userId
  if (isStoreChanged && isSalerChanged) setAliLog(state, 'changeClientStoreIdAndUserId')
  else if (isStoreChanged) setAliLog(state, 'changeClientStoreId')
  else if (isSalerChanged) setAliLog(state, 'changeClientUserId')
}

/** A new picture is stored with the client; a stored one is deleted at once. */
function useAvatar(client: ClientDraft) {
  // The picture that the back end holds, as opposed to client.headImg, which is the one now shown.
  // They differ once a new picture has been chosen.
  const stored = ref(client.headImg ?? '')

  async function choosePhoto() {
    // With no picture in the answer, picture is undefined and the present one stays.
    const [picture] = await addPictures({ module: 'client', max: 1, albumText: '从相册选择' })
    if (picture) client.headImg = picture.url
  }

  async function deleteAvatar() {
    // The request comes before the fields are cleared, so a rejected deletion leaves the picture
    // in place. Where nothing is stored yet, a chosen picture is simply dropped without a request.
    if (client.id && stored.value) await withSpinner(deleteClientHeadImg(client.id))
    client.headImg = stored.value = ''
    toastShow('删除成功！')
  }

  // Empty unless a picture waits for the save: 'a' stored and 'a' shown gives '', while 'b' shown
  // over 'a' gives 'b'. After a deletion both are '', so that does not count as an unsaved change.
  const unsaved = computed(() => (client.headImg === stored.value ? '' : (client.headImg ?? '')))
  return { stored, unsaved, choosePhoto, deleteAvatar }
}

/** A new client's tags wait for her first save. Those of a saved one are stored at once. */
function useTags({ client: { id, clientName }, tags }: LoadedClient) {
  const chosen = ref(tags)

  async function choose() {
    // Either picker may answer with nothing, and the chosen tags then stay as they were. An empty
    // list is an answer too and clears them.
    const answer = id
      ? await editClientTags({ id, clientName }, chosen.value)
      : await pickClientTags({ selected: chosen.value })
    if (answer) chosen.value = answer
  }

  return { chosen, choose }
}

export function useClientEditor(editing: LoadedClient) {
  const { client: loaded, targetInfo } = editing
  // A copy of the client as loaded, from which the merge in toRecord can tell the user's changes
  // from those of others. It is separate from loaded because toRecord adjusts its headImg.
  const opened = { ...loaded }
  const screen = useScreen<'eventmenu.clientEdit'>()
  const form = useForm()
  const { saving, run } = useSave()
  // Her own birthday comes first, then the one kept for messages. The value is remembered so that
  // saveSmsTarget can see whether the user changed it.
  const birthday = loaded.birthday || targetInfo?.birthday
  const client = reactive<ClientDraft>({ ...loaded, birthday })
  const avatar = useAvatar(client)
  const contact = useContactFields(client)
  const place = usePlace(client, contact.mobile, editing.place)
  const delivery = useDefaultDelivery(client, editing.delivery)
  const tags = useTags(editing)

  // Starts from the stored form of address, or from one derived from the client. Whenever the
  // derived one changes, the watch below puts it in place of whatever the field holds, including
  // text typed by hand.
  const smCall = ref(targetInfo?.smCall ?? smCallOf(client))
  watch(
    () => smCallOf(client),
    (derived) => (smCall.value = derived),
  )

  // What the guard compares to find unsaved changes. Routes are reduced to their ids, the picture
  // counts only while it waits for a save, and the tags count only for a new client, as those of a
  // saved one are stored already. headImg has to follow the spread of client to replace its value.
  const { markSaved } = useUnsavedGuard(() => ({
    ...client,
    smCall: smCall.value,
    place: [place.routes.value?.map(({ id }) => id), place.extra.value],
    delivery: delivery.decided.value,
    headImg: avatar.unsaved.value,
    tags: client.id ? undefined : tags.chosen.value,
  }))

  async function isNumberFree({ pendingKey }: SaveTicket) {
    // After a lost answer, the number may be taken by this very client.
    if (!client.cellphone || isHidden(client.cellphone) || pendingKey) return true
    return clientPhoneIsUnique(client.cellphone, client.id)
  }

  async function toRecord() {
    // A sale may have moved her points, and a colleague may have changed her, since she was loaded.
    opened.headImg = loaded.headImg && avatar.stored.value
    // An existing client is read afresh and merged with the user's changes. A new one has nothing
    // to merge with, so the draft goes as it is, with a score of 0 and the waiting tags as
    // relations.
    const record: ClientDraft = client.id
      ? await keepBoth(await getClient(client.id), opened, client, CHANGED_TOGETHER)
      : { ...client, score: 0, clientTagRelationVOList: tags.chosen.value?.map(toRelation) }
    // The address is spelled out only when a street or a province is known. Otherwise
    // addressDetail is not set here at all, and the record keeps what it had.
    const hasAddress = record.address !== undefined || record.provinceId !== undefined
    // An emptied discount becomes 100, and so does 0, because of the ||. The debt limit uses ??,
    // so a limit of 0 stays 0 and only an emptied one becomes null. The owners' names are blanked,
    // since userId and storeId already tell who they are.
    return {
      ...record,
      salerName: undefined,
      storeName: undefined,
      // An emptied field has a value of its own. One that the back end did not tell has none.
      discount: record.discount || (loaded.discount === undefined ? undefined : 100),
      clientDebtLimit:
        record.clientDebtLimit ?? (loaded.clientDebtLimit === undefined ? undefined : null),
      ...(hasAddress && { addressDetail: await spellAddress(record) }),
    }
  }

  /** Tells whether all went well. What could not be read is not written over unasked. */
  async function saveSmsTarget(saved: Client): Promise<boolean> {
    const isBirthdayKept = client.birthday === birthday
    const isUntouched = smCall.value === smCallOf(loaded) && isBirthdayKept
    // Returning true without a request counts as success: the user either may not write the
    // target, or it could not be read and nothing was changed.
    if (!getUserAccResource('clientEdit') || (targetInfo === null && isUntouched)) return true
    // Nor does what a colleague has changed now go back to what it was, or the messages' own birthday
    // become the client's.
    const stored = targetInfo && ((await unlessFailed(getTargetInfo(saved.id))) ?? targetInfo)
    // If "A" was loaded, a colleague has stored "B" since and the user left the field alone, "B"
    // is sent. If the user typed "C", "C" is sent. The birthday follows the same pattern.
    const isCallKept = smCall.value === targetInfo?.smCall
    const target = {
      id: targetInfo?.id,
      smCall: (isCallKept && stored?.smCall) || smCall.value,
      birthday: (isBirthdayKept && stored?.birthday) || client.birthday,
    }
    // A failure becomes false rather than an error, because the client herself is already saved
    // and write reports the parts together.
    return saveTargetInfo(saved, target).catch(() => false)
  }

  async function write(ticket: SaveTicket) {
    if (!(await isNumberFree(ticket))) return void toastShow('该手机号已被其他客户使用')
    const saved = await saveOrAlert(await toRecord(), { ticket })
    // Has to come before the screen closes, or the guard would still see the draft as unsaved. It
    // does not wait for the parts below, whose failure leaves the client saved.
    markSaved()
    if (loaded.id) logOwnerChange(screen.name, loaded, saved)
    const { id } = saved
    // These need the id that the first save returns, and run side by side, each answering whether
    // it went well. Without an id none of them runs, and all three count as failed below.
    const [isBound, hasSmsTarget, hasDelivery] = id
      ? await Promise.all([place.bind(id), saveSmsTarget({ ...saved, id }), delivery.save(id)])
      : []
    const failures = [
      !hasSmsTarget && '客户基本信息保存成功！昵称和生日保存失败！',
      !hasDelivery && '默认发货方式保存失败',
      !isBound && '绑定线路异常',
    ]
    // Several failures are joined into one toast, a line each. With none the joined text is empty
    // and the plain success message shows.
    toastShow(failures.filter(Boolean).join('\n') || '保存成功')
    await screen.back()
    return id ? { ...saved, id } : undefined
  }

  async function save() {
    // An invalid form stops here and write is not run. By the time onSaved is called, write has
    // already closed this screen.
    const saved = form.validate() && (await run(write))
    if (saved) await screen.params.onSaved?.(saved)
  }

  async function remove(id: number) {
    if (!(await deleteParty('客户', () => deleteClient(id)))) return
    // Clears the unsaved state first, so that the guard does not hold the user on the form of a
    // deleted client. The id sent with 'deletedClient' lets an open detail of her close itself.
    markSaved()
    markStale('clients')
    markStale('deletedClient', id)
    await showAlert('删除成功')
    broadcast('refreshClinentChoosed', id)
    await screen.back()
  }

  // Wrapping a part in reactive unwraps its refs, so a template reads place.isPinned without
  // .value. The avatar is not wrapped, and its refs keep theirs.
  return {
    client,
    smCall,
    avatar,
    contact: reactive(contact),
    place: reactive(place),
    delivery: reactive(delivery),
    terms: reactive(useTerms(client, editing)),
    referrer: reactive(useReferrer(client, editing.referrer)),
    tags: reactive(tags),
    saving,
    save,
    remove,
  }
}
