/*
 * Checks by tables of examples how Arabic text is folded, searched, marked and kept in order.
 * Expected results are written as readable text: square brackets stand around a match and angles
 * around an isolated number, and small conversions translate between these and the real ranges or
 * invisible characters.
 */
import { expect, it } from 'vitest';
import {
  cleanSearchTerm,
  findArabicTolerantMatches,
  keepNumbersInOrder,
  normalizeArabic,
  toWesternDigits,
} from './arabic.ts';

const mark = (text: string, term: string) => {
  let shown = '';
  let position = 0;
  // Relies on ranges that are sorted and don't overlap. For "ررر" and "رر" the matches 0-2 and 1-3
  // arrive merged as 0-3, which gives one pair of brackets.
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
  ['ياسر الياس', 'الياس', 'ياسر [الياس]'],
  ['ياسر', 'الياس', '[ياس]ر'],
  ['ياسر', 'إلياس', 'ياسر'],
  ['الخطيب', 'اَلْخطيب', '[الخطيب]'],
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

// Between angles: what is kept from left to right.
it.each([
  'اتصل على <011-223344>، أو ٠٩٤٤١٢٣٤٥٦',
  '<٠١١-٢٢٣٣٤٤> اتصل',
  'هاتف <+963 11 223344> مساءً',
  'هاتف <(011) 223344>، (<0944-123-456>)',
  'هاتف <0944 123456> <0933 222333>',
  'موعد <2026-12-29> أو <٢٠٢٦-١٢-٢٩> الساعة 10:30',
  'بعد <3-4> أيام، من <10:00-11:30>، السعر <1,500-2,000>',
  'بعد ٣-٤ أيام، من ١٠:٠٠-١١:٣٠، في ٢٠٢٥-٢٠٢٦',
  'الأسنان 36 37 38، الضغط 120/80، في 29/12/2026، نصف 1.5',
  'أطفال (٠-١٢)، الجرعة ٠٫٥-١ ملغ، السعر ١٬٥٠٠-٢٬٠٠٠',
  'لون Vita A3-10، سيراميك <3-5>',
  'رقمه \u2066011 22-33\u2069 عندنا',
])('keeps typed numbers in order: %s', (marked) => {
  // Without its angles the example is what somebody would have typed.
  const typed = marked.replace(/[<>]/g, '');
  const kept = keepNumbersInOrder(typed);
  expect(kept.replaceAll('\u2066\u202d', '<').replaceAll('\u202c\u2069', '>')).toBe(marked);
  // A second pass must change nothing, or text that is handled twice would collect nested marks.
  expect(keepNumbersInOrder(kept)).toBe(kept);
});
