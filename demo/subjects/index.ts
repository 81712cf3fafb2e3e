import type { Subject } from '../company.ts'
import { customers } from './customers.ts'
import { mail } from './mail.ts'
import { menu } from './menu.ts'
import { notices } from './notices.ts'
import { places } from './places.ts'
import { posts } from './posts.ts'
import { rights } from './rights.ts'
import { session } from './session.ts'
import { settings } from './settings.ts'
import { staff } from './staff.ts'
import { uploads } from './uploads.ts'
import { usage } from './usage.ts'
import { valueLists } from './valueLists.ts'

export const subjects: Subject[] = [
  staff,
  session,
  rights,
  settings,
  valueLists,
  uploads,
  menu,
  posts,
  notices,
  mail,
  usage,
  places,
  customers,
]
