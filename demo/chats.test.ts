/*
 * Signs in as one employee and tries to read, write and delete chats between two others, expecting
 * each call to be refused.
 */
import { expect, test } from 'vitest'
import { signIn } from './signIn.ts'

test('nobody reads, writes or deletes in the name of a colleague', async () => {
  const { company, ask } = await signIn('王敏')
  const { chatMessages, employees } = company
  // The two colleagues are the second and third employees; neither is the one signed in.
  const [, manager, director] = employees
  const count = chatMessages.length
  const foreign = { strFromygbh: manager!.id, strToygbh: director!.id }
  const received = chatMessages.find(one => one.fromygbh === manager!.id)!
  const page = { PageNo: 1, PageSize: 10 }
  const replies = [
    await ask('GetWebChatListNbFv', { strFromygbh: manager!.id, ...page }),
    await ask('GetWebChatListNbXqFv', { ...foreign, ...page }),
    await ask('GetWebChatListNbHeadXqFv', foreign),
    await ask('AddWebChatNbFv', { ...foreign, strWlnr: '批准了', strFyid: '0', strFylx: '' }),
    await ask('DelWebChatWdjlFv', { strJlid: received.id }, '/filehost'),
  ]
  expect(replies.map(({ code }) => code)).toEqual(Array(5).fill('0003'))
  // A refusal code alone would not show that the message table stayed as it was.
  expect(chatMessages).toHaveLength(count)
})
