/*
 * Checks the text that screen readers get from a message, and the limit on emphases.
 */
import { expect, it } from 'vitest';
import { plainTextOf } from './readMarkdown';

it('gives the plain text of a message', () => {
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

it('reads a limited number of emphases, and keeps further marks as text', () => {
  // Of 400 emphases the first 300 are parsed and lose their asterisks, which leaves 100 as
  // written.
  expect(plainTextOf('*س* '.repeat(400)).match(/\*س\*/g)).toHaveLength(100);
});
