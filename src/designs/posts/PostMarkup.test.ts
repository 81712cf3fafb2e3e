import { expect, test } from 'vitest'
import { PostMarkup } from './PostMarkup'

/** A mention as <…>, good news as !…!, an emoji as (…). */
const drawn = (text: string | undefined) =>
  PostMarkup(text)
    .map(({ text, emoji, look }) =>
      emoji ? `(${emoji})` : look ? { mention: `<${text}>`, goodNews: `!${text}!` }[look] : text,
    )
    .join('')

test.each([
  ['@[王敏]你好[强][强]', '<@王敏>你好(强)(强)'],
  // The bracket that ends a mention is the first after it, not the first of the text.
  ['[待办]明天 @[王敏]来[店里]', '[待办]明天 <@王敏>来[店里]'],
  ['@[王敏]和@[李建华]', '<@王敏>和@[李建华]'],
  ['@[王敏[微笑]]好', '<@王敏>(微笑)好'],
  ['@[王敏', '<@王敏>'],
  ['【喜报】签约【喜报】', '!【喜报】!签约【喜报】'],
  ['<b>1 &lt; 2</b>\r\n[大笑]', '<b>1 &lt; 2</b>\n[大笑]'],
  ['暂无', '暂无'],
  [undefined, ''],
])('%j', (typed, shown) => expect(drawn(typed)).toBe(shown))
