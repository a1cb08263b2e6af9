/*
 * Holds the sign-in form and runs both ways of signing in through one useSave, so they share its
 * saving state. The name starts with the last stored account.
 */
import { reactive } from 'vue'
import { passwordDigest } from '@/core/password'
import { showAlert, useSave } from '@/platform'
import { isRefusal, logining, logInToExperience } from '../session/signIn'
import { storageService } from '../session/storageService'

export function useSignIn() {
  const userModel = reactive({ userName: storageService.getAccount(), password: '' })
  const { saving, run } = useSave()

  const login = () =>
    run(async () => {
      try {
        await logining(userModel.userName.trim(), passwordDigest(userModel.password))
      } catch (error) {
        // A refusal empties the password but keeps the name for another try. Other errors are left
        // to run.
        if (!isRefusal(error)) throw error
        userModel.password = ''
        await showAlert(error.message, { title: '登录失败' })
      }
    })

  return { userModel, saving, login, tiyanLogin: () => run(logInToExperience) }
}
