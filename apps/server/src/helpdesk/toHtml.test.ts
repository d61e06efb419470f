/*
 * Checks `toHtml` against exact markup for paragraphs, lists, escaping and links.
 */
import { expect, it } from 'vitest';
import { toHtml } from './toHtml.ts';

// In the third case "2." follows a bullet list, so it stays text in a paragraph.
it.each([
  ['أهلًا\nوسهلًا\n\nنعم', '<p>أهلًا<br>وسهلًا</p><p>نعم</p>'],
  ['1. أولًا\n\n2. ثانيًا\n\nشكرًا', '<ol><li>أولًا</li><li>ثانيًا</li></ol><p>شكرًا</p>'],
  ['1. أولًا\n- ورق\n2. ثانيًا\n3. ثالثًا', '<ol><li>أولًا</li></ol><ul><li>ورق</li></ul><p>2. ثانيًا<br>3. ثالثًا</p>'],
  [
    '<b> https://a.test/b?c=1&d.',
    '<p>&lt;b&gt; <a href="https://a.test/b?c=1&amp;d">https://a.test/b?c=1&amp;d</a>.</p>',
  ],
])('sends %j as a helpdesk would', (text, html) => expect(toHtml(text)).toBe(html));
