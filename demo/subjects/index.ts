import type { Subject } from '../company.ts'
import { session } from './session.ts'
import { staff } from './staff.ts'
import { uploads } from './uploads.ts'

export const subjects: Subject[] = [staff, session, uploads]
