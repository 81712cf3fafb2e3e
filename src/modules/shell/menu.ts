import { storage } from '@/phone/storage'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import type { MenuRow } from './ModuleMenuTable'

/** Every module and form that the employee can open. */
export const GetAppMkpzXcXFv_V2 = () =>
  serviceCall<MenuRow[]>('GetAppMkpzXcXFv_V2', { ...loginFields(), IsShwzh: storage.get<string>('IsShwzh') })

/** Adds a module or form to the employee's own tiles (`strLx` 1) or removes the tile `ID` (2). */
export const AddOrDelXtmkpzFv = (strLx: 1 | 2, { yjmkmc, mkmc }: MenuRow, ID: string, strBlz4: string) =>
  serviceCall('AddOrDelXtmkpzFv', { ...loginFields(), strLx, strYjmkmc: yjmkmc, strMkmc: mkmc, ID, strBlz4 })

/** What the user's role allows beside its rights; "0": not granted. */
export const GetCurrentJsFujiaFv = (strZdmc: string) =>
  serviceCall<string>('GetCurrentJsFujiaFv', { ...loginFields(), strZdmc })
