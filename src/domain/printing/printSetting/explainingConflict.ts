import { hasStatusCode, StatusCode } from '@/foundation/core/http'
import { showAlert } from '@/foundation/platform'

/** When a save meets a colleague's, the stored version is read again, so that the next one holds. */
export async function explainingConflict(save: Promise<void>, readStored: () => Promise<unknown>) {
  try {
    await save
  } catch (error) {
    if (!hasStatusCode(error, StatusCode.changedMeanwhile)) throw error
    await readStored()
    await showAlert('模板刚被其他账号修改过。再次保存将以本页的设置为准。')
  }
}
