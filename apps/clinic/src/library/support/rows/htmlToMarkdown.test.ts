/*
 * Checks the conversion from HTML to markdown by pairs of input and exact output, down to the line
 * breaks.
 */
import { expect, it } from 'vitest';
import { htmlToMarkdown } from './htmlToMarkdown';

// The line breaks between `<li>` elements survive next to the one that each item adds, hence the
// blank line in the fourth pair. `&#0;` and `&constructor;` stay as they are, since neither names
// a character known to the decoder.
it.each([
  ['<p>أهلًا</p><p>كيف الحال؟</p>', 'أهلًا\n\nكيف الحال؟'],
  ['واحد<br>اثنان <br/>ثلاثة ', 'واحد  \nاثنان  \nثلاثة'],
  ['<ul><li>أ</li><li>ب</li></ul>', '- أ\n- ب'],
  ['<ul>\n<li>أ</li>\n<li>ب</li>\n</ul>', '- أ\n\n- ب'],
  ['<ol><li>أ</li><li>ب</li></ol>ثم<ol><li>ج</li></ol>', '1. أ\n2. ب\n\nثم\n\n1. ج'],
  ['<h2>عنوان</h2>نص', '## عنوان\n\nنص'],
  ['<blockquote><p>سطر</p><p>آخر</p></blockquote>', '> سطر\n>\n> آخر'],
  ['<a href="https://a.test/x (1)"></a>', '[https://a.test/x (1)](https://a.test/x%20%281%29)'],
  ["<a class=x href='https://a.test?a=1&amp;b=2'><b>هنا</b></a>", '[هنا](https://a.test?a=1&b=2)'],
  ['<a href=https://a.test>هنا</a>', 'هنا'],
  ['<img alt="صورة" src="/a.png"><img>', '![صورة](/a.png)'],
  ['<b> مهم </b><b> </b><strong>جدًا</strong> <i>مائل</i> <del>قديم</del>', '**مهم****جدًا** *مائل* ~~قديم~~'],
  ['<body>نص</body><code>a < b</code>', 'نص`a < b`'],
  ['&lt;b&gt;x&lt;/b&gt; &AMP; &#x1F600; &#65; &#0; &constructor;', '<b>x</b> & 😀 A &#0; &constructor;'],
  ['<pre>a  <b>b</b>\n  c &lt;i&gt;\n</pre>نص', '```\na  b\n  c <i>\n```\n\nنص'],
  ['<div><p></p></div>', ''],
])('%s', (html, markdown) => {
  expect(htmlToMarkdown(html)).toBe(markdown);
});
