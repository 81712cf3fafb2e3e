/*
 * Checks the functions that turn stored paths and the fields of a record into what tiles show, one
 * table row a case. Addresses are compared as whole texts.
 */
import { expect, test } from 'vitest'
import { recordVideo, storedAttachment } from './attachments'
import { storedPicture } from './storedPictures'

test.each([
  ['/uploads/a.jpg', 'picture', 'jpg'],
  ['/uploads/a.b/c.mp4', 'video', 'mp4'],
  ['/uploads/a.m4a', 'audio', 'm4a'],
  ['/uploads/a.pdf', 'other', 'pdf'],
  // Only small letters tell a kind.
  ['/uploads/a.JPG', 'other', 'JPG'],
  ['/uploads/a', 'other', ''],
  [undefined, 'other', ''],
])('%s is a file of the kind %s', (path, kind, extension) => {
  // With no path the default empty text is used, which skips the extension and matches no kind, so
  // the result is `other`.
  expect(storedAttachment(path)).toMatchObject({ kind, extension, address: path ?? '' })
})

test.each([
  ['/uploads/pics/1.png', '/uploads/pics/small/1.png', '/uploads/pics/1.png'],
  ['/uploads/pics/small/1.png', '/uploads/pics/small/1.png', '/uploads/pics/1.png'],
  [
    'https://pics.example/uploads/pics/1.png',
    'https://pics.example/uploads/pics/small/1.png',
    'https://pics.example/uploads/pics/1.png',
  ],
  ['', '', ''],
])('the picture %s has a small and a full address', (path, small, full) => {
  expect(storedPicture(path)).toEqual({ small, full })
})

// Both conditions must hold: 1080 < 1920 with `blz3` 0 is turned, 1080 < 1080 isn't. Missing
// fields become NaN, which fails every comparison.
test.each([
  [{ blz1: '1920', blz2: '1080', blz3: '0' }, true],
  [{ blz1: '1080', blz2: '1080', blz3: '0' }, false],
  [{ blz1: '1920', blz2: '1080', blz3: '1' }, false],
  [{}, false],
])('a video of %j lies on its side: %s', (video, turned) => {
  expect(recordVideo(video).turned).toBe(turned)
})
