/*
 * Pins the name shown: missing ones take the fallback, a deleted object's stays empty.
 */
import { expect, test } from 'vitest'
import { objectName } from './linkedObject'

test.each([
  ['李建国', '李建国'],
  [undefined, '详情'],
  ['暂无', '详情'],
  ['对象已删除', ''],
])('an object called %s reads "%s"', (name, shown) => expect(objectName(name, '详情')).toBe(shown))
