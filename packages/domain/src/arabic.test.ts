import { expect, it } from 'vitest';
import { cleanSearchTerm, findArabicTolerantMatches, normalizeArabic, toWesternDigits } from './arabic.ts';

const mark = (text: string, term: string) => {
  let shown = '';
  let position = 0;
  for (const [start, end] of findArabicTolerantMatches(text, term)) {
    shown += `${text.slice(position, start)}[${text.slice(start, end)}]`;
    position = end;
  }
  return shown + text.slice(position);
};

it.each([
  ['محمّد الخطيب', 'محمد', '[محمّد] الخطيب'],
  ['أحمد', 'احم', '[أحم]د'],
  ['مدرسة الأمل', 'مدرسه امل', '[مدرسة] ال[أمل]'],
  ['وائل', 'وايل', '[وائل]'],
  ['غرفة ١٢٣', '23', 'غرفة ١[٢٣]'],
  ['ab١۲', 'B12', 'a[b١۲]'],
  ['ررر', 'رر', '[ررر]'],
  ['سارة', '  ', 'سارة'],
  ['سارة', 'ّ', 'سارة'],
])('in "%s" the term "%s" marks "%s"', (text, term, shown) => {
  expect(mark(text, term)).toBe(shown);
});

it.each([
  ['+963944', '963944'],
  ['د. سامر', 'د سامر'],
  ['أحمد-علي', 'أحمد علي'],
  ['first_name:احمد', 'first name احمد'],
  ['NOT', 'not'],
  [' ّ ', ''],
  ['"(', ''],
  ['محمد ّ علي', 'محمد علي'],
])('what is typed as "%s" is searched as "%s"', (typed, searched) => {
  expect(cleanSearchTerm(typed)).toBe(searched);
});

it('folds spellings and digits to one', () => {
  expect(normalizeArabic('إِبْراهيمُ المُؤْمِن، هدى')).toBe('ابراهيم المومن، هدي');
  expect(toWesternDigits('٠٩۴۵-7')).toBe('0945-7');
});
