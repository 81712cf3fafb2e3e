import { reactive } from 'vue'
import { settings } from './settings'

/**
 * What lives as long as the app runs and no longer. Any page may read it; nothing of it is stored.
 * The rows that forms hand to their pickers belong to the forms, see `designs/`.
 */
export const globalData = reactive({
  dataurl: settings.dataurl,
  vediourl: settings.vediourl,
  /** Any iPhone or iPad: bars and buttons keep clear of the rounded lower edge. */
  isIphoneX: false,
  /** How the app was started, as the platform numbers it. */
  appscene: '' as string | number,
  /** The tenant's database id, the review flag and the app's number, from the latest login. */
  strDbid: '',
  IsShwzh: 0 as string | number,
  xcxBh: '',
  /** The last query of the smart-record list. */
  znjllbcs: '',
})
