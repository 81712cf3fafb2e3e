import { useAddOnce } from '@/designs/form/addOnce'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { isSameText } from '@/utils/util'
import { GetQyxxListFv } from './mail'

interface NewMail {
  /** Kind of recipient: 0 one employee, 1 roles, 2 positions. */
  strSjrlx: number
  /** Department and number of the employee, or the joined names of the roles or positions. */
  strJsbmbh: string
  strJsYgbh: string
  strBt: string
  strNr: string
  /** Of a reply, the first mail of its thread. */
  sreBlz1: string
}

/** `message` says how it went. */
const AddQyxxFv = ({ strSjrlx, strJsbmbh, strJsYgbh, strBt, strNr, sreBlz1 }: NewMail) =>
  serviceCall<string>('AddQyxxFv', {
    ...loginFields(),
    strJsbmbh,
    strJsYgbh,
    strBt,
    strNr,
    sreBlz1,
    strSjrlx,
  })

/** Sends a mail, and never twice. */
export const useNewMail = () =>
  useAddOnce({
    save: AddQyxxFv,
    latest: () => GetQyxxListFv(1, { strGjzlx2: '5', gjz: '' }, 1),
    storedAt: ({ fssj }) => fssj,
    isSame: ({ bt, nr, jsrbh }, { strSjrlx, strJsYgbh, strBt, strNr }) =>
      isSameText(bt, strBt) && isSameText(nr, strNr) && (strSjrlx > 0 || jsrbh === strJsYgbh),
    // The rows don't tell which roles or positions a mail went to.
    isUnsure: ({ strSjrlx }) => strSjrlx > 0,
  })
