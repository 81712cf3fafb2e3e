import { reactive } from 'vue'
import type { FormRow } from './designs/configured-form/formRows'
import { settings } from './settings'

/**
 * What lives as long as the app runs and no longer. Any page may read it; nothing of it is stored.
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
  /**
   * The rows that an open form shares with its pickers: customer form, contact form (main and supplementary block each),
   * smart-record form, extra fields of follow-ups and visits, applications.
   */
  khxxLrList2: [] as FormRow[],
  khxxBcList2: [] as FormRow[],
  lxrLrList2: [] as FormRow[],
  lxrBcList2: [] as FormRow[],
  LrList2: [] as FormRow[],
  GjLrList2: [] as FormRow[],
  SqLrList2: [] as FormRow[],
})
