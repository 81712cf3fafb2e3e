import { openLayer } from '@/framework/layer'
import ChoiceSheet from './ChoiceSheet.vue'

/** Offers names in a sheet over the page: the one that the user taps, or nothing on "取消". */
export const chooseName = (title: string, names: readonly string[], marked?: string) =>
  openLayer<string>(ChoiceSheet, { title, names, marked })
