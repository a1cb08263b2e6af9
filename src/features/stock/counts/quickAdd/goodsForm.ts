import { reactive } from 'vue'

export const BLANK_GOODS = {
  name: '',
  goodsSn: '',
  barCode: '',
  specs: '',
  factoryPrice: undefined as number | undefined,
  quantity: undefined as number | undefined,
  /** The warning that other goods have this number. */
  GoodsSnIsExistMsg: '',
}

/** It outlives its window, so that closing loses nothing. */
export const blankGoodsForm = () =>
  reactive({
    good: { ...BLANK_GOODS },
    hasCodes: false,
    /** The barcode that the app has given, and the user perhaps replaced. */
    givenBarCode: undefined as string | undefined,
  })

export type GoodsForm = ReturnType<typeof blankGoodsForm>
