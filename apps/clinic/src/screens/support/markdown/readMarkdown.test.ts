import { expect, it } from 'vitest';
import { plainTextOf } from './readMarkdown';

it('reads a message without the marks in it', () => {
  const text = [
    '**شكرًا**، في [الشرح](https://a.test/b) و[https://a.test](https://a.test):  ',
    'سطر ثانٍ',
    '',
    '1. أعيدي _التشغيل_',
    '2. `A5` <b>',
    '',
    '> اقتباس',
    '',
    '| أ | ب |\n|---|---|\n| ١ | ٢ |',
  ].join('\n');
  expect(plainTextOf(text).split('\n')).toEqual([
    'شكرًا، في الشرح وhttps://a.test:',
    'سطر ثانٍ',
    'أعيدي التشغيل',
    'A5 <b>',
    'اقتباس',
    'أ',
    'ب',
    '١',
    '٢',
  ]);
});

it('reads no more marks than anybody would write, and keeps the rest as it stands', () => {
  expect(plainTextOf('*س* '.repeat(400)).match(/\*س\*/g)).toHaveLength(100);
});
