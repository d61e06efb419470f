import { expect, it } from 'vitest';
import { createLocaleFormatters } from '#/library/locale/createLocaleFormatters';
import {
  lowerToothIds,
  permanentToothIds,
  primaryToothIds,
  type ToothId,
  type ToothNumberingSystem,
  toothIds,
  upperToothIds,
} from './toothIds';
import { findToothNumberMatches, formatToothIds, toothIdsMatchingWord, toothNumberOfWord } from './toothNumbers';

const teeth = (...numbers: number[]) => numbers.map((number) => `Tooth${number}` as ToothId);
const quadrants = (digits: string) => toothIds.filter((tooth) => digits.includes(tooth.charAt(5)));

const { numberFormatter, listFormatterOf } = createLocaleFormatters({ locale: 'ar-SY-u-nu-arab' });
const write = (value: readonly ToothId[], numberingSystem: ToothNumberingSystem) =>
  formatToothIds({ value, numberingSystem, numberFormatter, listFormatter: listFormatterOf('conjunction') });

const ltr = (text: string) => `\u2066${text}\u2069`;
const under = (text: string) => text.replace(/./g, '$&\u0332');
const over = (text: string) => text.replace(/./g, '$&\u0305');

it.each<[readonly ToothId[], fdi: string, universal: string, palmer: string]>([
  [[], '', '', ''],
  [teeth(16, 16), '١٦', '٣', ltr(`${under('6')}⌋`)],
  [teeth(37, 36), '٣٦ و٣٧', '١٩ و١٨', ltr(`⌈${over('67')}`)],
  [teeth(46, 21, 12, 11), '١١ و١٢ و٢١ و٤٦', '٨ و٧ و٩ و٣٠', ltr(`${under('21')}⌋ ⌊${under('1')} ${over('6')}⌉`)],
  [teeth(51, 12, 11), '١١ و١٢ و٥١', '٨ و٧ وE', ltr(`${under('A21')}⌋`)],
  [teeth(61, 22, 21, 85), '٢١ و٢٢ و٦١ و٨٥', '٩ و١٠ وF وT', ltr(`⌊${under('12A')} ${over('E')}⌉`)],
  [quadrants('3'), '٣١ و٣٢ و٣٣ و٣٤ و٣٥ و٣٦ و٣٧ و٣٨', '٢٤ و٢٣ و٢٢ و٢١ و٢٠ و١٩ و١٨ و١٧', ltr(`⌈${over('12345678')}`)],
  [
    [...teeth(31), ...quadrants('12')],
    'كل الأسنان العلوية الدائمة و٣١',
    'كل الأسنان العلوية الدائمة و٢٤',
    `كل الأسنان العلوية الدائمة و${ltr(`⌈${over('1')}`)}`,
  ],
])('writes %j in the three systems', (value, ...texts) => {
  expect([write(value, 'iso_3950'), write(value, 'uns'), write(value, 'palmer')]).toEqual(texts);
});

it.each<[readonly ToothId[], string]>([
  [toothIds, 'كل الأسنان الدائمة والمؤقّتة'],
  [permanentToothIds, 'كل الأسنان الدائمة'],
  [primaryToothIds, 'كل الأسنان المؤقّتة'],
  [upperToothIds, 'كل الأسنان العلوية'],
  [lowerToothIds, 'كل الأسنان السفلية'],
  [quadrants('12'), 'كل الأسنان العلوية الدائمة'],
  [quadrants('34'), 'كل الأسنان السفلية الدائمة'],
  [quadrants('56'), 'كل الأسنان العلوية المؤقّتة'],
  [quadrants('78'), 'كل الأسنان السفلية المؤقّتة'],
  [quadrants('123456'), 'كل الأسنان الدائمة وكل الأسنان العلوية المؤقّتة'],
  [quadrants('125678'), 'كل الأسنان العلوية وكل الأسنان السفلية المؤقّتة'],
  [quadrants('1278'), 'كل الأسنان العلوية الدائمة وكل الأسنان السفلية المؤقّتة'],
])('names the complete sets among %j, in every system', (value, text) => {
  for (const system of ['iso_3950', 'uns', 'palmer'] as const) expect(write(value, system)).toBe(text);
});

it.each<[word: string, number: string | null, fdi: ToothId[], universal: ToothId[], palmer: ToothId[]]>([
  ['16', '16', teeth(16), teeth(28), []],
  ['٢١', '21', teeth(21), teeth(34), []],
  ['۰۳', '3', [], teeth(16), teeth(13, 23, 33, 43)],
  ['55', '55', teeth(55), [], []],
  ['9', '9', [], teeth(21), []],
  ['00', '0', [], [], []],
  ['123', null, [], [], []],
  ['-1', null, [], [], []],
  ['A', null, [], [], []],
  ['', null, [], [], []],
])('reads the word "%s" as tooth number %s', (word, number, ...found) => {
  expect(toothNumberOfWord(word)).toBe(number);
  expect((['iso_3950', 'uns', 'palmer'] as const).map((system) => toothIdsMatchingWord(word, system))).toEqual(found);
});

it.each([
  ['١١ و١٢', 'سامر 12', ['١٢']],
  ['11, 12 و۱۱', ' ١١ ', ['11', '۱۱']],
  ['11 و21', '1', []],
  ['11 و21', 'حشوة', []],
  ['', '11', []],
  ['11', '', []],
])('highlights in "%s" the numbers of the search "%s"', (text, searchTerm, marked) => {
  expect(findToothNumberMatches(text, searchTerm).map(([start, end]) => text.slice(start, end))).toEqual(marked);
});
