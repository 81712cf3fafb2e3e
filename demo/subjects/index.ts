/*
 * Gathers the subjects into one array, through which the rest of the program can reach them
 * without importing each module. A subject, as followUps, followUpTasks and knowledge show, brings
 * functions that build its tables and the operations that answer requests on them. There is no
 * logic here: a new subject needs an import and an entry in the array, and one that is imported
 * but not listed stays out of it.
 */
import type { Subject } from '../company.ts'
import { aiHistory } from './aiHistory.ts'
import { aiNotes } from './aiNotes.ts'
import { albums } from './albums.ts'
import { applications } from './applications.ts'
import { applicationTypes } from './applicationTypes.ts'
import { appointments } from './appointments.ts'
import { assessments } from './assessments.ts'
import { assistant } from './assistant.ts'
import { calls } from './calls.ts'
import { cards } from './cards.ts'
import { chats } from './chats.ts'
import { clockRecords } from './clockRecords.ts'
import { contacts } from './contacts.ts'
import { customerDetail } from './customerDetail.ts'
import { customerForm } from './customerForm.ts'
import { customers } from './customers.ts'
import { directory } from './directory.ts'
import { downloads } from './downloads.ts'
import { enterprises } from './enterprises.ts'
import { exams } from './exams.ts'
import { finance } from './finance.ts'
import { followUps } from './followUps.ts'
import { followUpTasks } from './followUpTasks.ts'
import { knowledge } from './knowledge.ts'
import { leaves } from './leaves.ts'
import { mail } from './mail.ts'
import { maps } from './maps.ts'
import { market } from './market.ts'
import { media } from './media.ts'
import { menu } from './menu.ts'
import { nearby } from './nearby.ts'
import { notices } from './notices.ts'
import { objects } from './objects.ts'
import { outings } from './outings.ts'
import { places } from './places.ts'
import { plans } from './plans.ts'
import { postChanges } from './postChanges.ts'
import { posters } from './posters.ts'
import { posts } from './posts.ts'
import { processes } from './processes.ts'
import { questions } from './questions.ts'
import { recordDetail } from './recordDetail.ts'
import { recordEntries } from './recordEntries.ts'
import { recordForms } from './recordForms.ts'
import { recordLists } from './recordLists.ts'
import { records } from './records.ts'
import { recordSaves } from './recordSaves.ts'
import { recordTags } from './recordTags.ts'
import { reminders } from './reminders.ts'
import { rights } from './rights.ts'
import { session } from './session.ts'
import { settings } from './settings.ts'
import { sharedRecords } from './sharedRecords.ts'
import { shifts } from './shifts.ts'
import { signIns } from './signIns.ts'
import { smartTasks } from './smartTasks.ts'
import { staff } from './staff.ts'
import { summaries } from './summaries.ts'
import { taskMedia } from './taskMedia.ts'
import { toDos } from './toDos.ts'
import { uploads } from './uploads.ts'
import { usage } from './usage.ts'
import { valueLists } from './valueLists.ts'
import { viewings } from './viewings.ts'
import { visitorMessages } from './visitorMessages.ts'
import { visits } from './visits.ts'
import { webPages } from './webPages.ts'

/**
 * The order is by topic and not alphabetical like the imports, so a new entry belongs beside its
 * relatives. Before moving or removing one, look at what the table functions read from company:
 * followUps builds on employees, customers, records, forms and calls, followUpTasks also on
 * valueLists, and knowledge on employees. Those tables have to be filled before the functions that
 * use them run, otherwise seeding breaks or, as with calls in followUps, leaves rows out.
 * Operations cross subjects too: followUps changes reminders, and both it and followUpTasks ask
 * rights and staff.
 */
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
  knowledge,
  directory,
  usage,
  places,
  nearby,
  market,
  objects,
  customerForm,
  customers,
  customerDetail,
  contacts,
  calls,
  followUps,
  reminders,
  albums,
  media,
  recordForms,
  records,
  recordLists,
  recordSaves,
  recordDetail,
  recordTags,
  recordEntries,
  sharedRecords,
  maps,
  signIns,
  clockRecords,
  shifts,
  leaves,
  outings,
  downloads,
  webPages,
  followUpTasks,
  smartTasks,
  taskMedia,
  appointments,
  viewings,
  visits,
  postChanges,
  aiNotes,
  aiHistory,
  chats,
  assistant,
  plans,
  summaries,
  questions,
  exams,
  toDos,
  enterprises,
  finance,
  processes,
  applicationTypes,
  applications,
  posters,
  visitorMessages,
  assessments,
  cards,
]
