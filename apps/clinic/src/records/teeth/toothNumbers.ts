import { isolateLtr, toWesternDigits } from '@quorvelane/domain/arabic';
import type { HighlightRange } from '#/utils/highlightSegments';
import {
  isPrimaryToothId,
  isUpperToothId,
  lowerToothIds,
  type PalmerMark,
  permanentToothIds,
  primaryToothIds,
  type ToothId,
  type ToothNumberingSystem,
  toothIds,
  toothNumberBySystem,
  upperToothIds,
} from './toothIds';

const permanent = (tooth: ToothId) => !isPrimaryToothId(tooth);

/** Complete sets, the largest first. The teeth of a set that was found don't count for the following ones. */
const WHOLE_SETS: readonly (readonly [label: string, teeth: readonly ToothId[]])[] = [
  ['كل الأسنان الدائمة والمؤقّتة', toothIds],
  ['كل الأسنان الدائمة', permanentToothIds],
  ['كل الأسنان العلوية', upperToothIds],
  ['كل الأسنان السفلية', lowerToothIds],
  ['كل الأسنان المؤقّتة', primaryToothIds],
  ['كل الأسنان العلوية الدائمة', upperToothIds.filter(permanent)],
  ['كل الأسنان السفلية الدائمة', lowerToothIds.filter(permanent)],
  ['كل الأسنان العلوية المؤقّتة', primaryToothIds.filter(isUpperToothId)],
  ['كل الأسنان السفلية المؤقّتة', lowerToothIds.filter(isPrimaryToothId)],
];

/** The names of the complete sets among some teeth, and the remaining teeth. */
export const summarizeToothIds = (teeth: readonly ToothId[]) => {
  const left = new Set(teeth);
  const labels: string[] = [];
  for (const [label, set] of WHOLE_SETS) {
    if (!set.every((tooth) => left.has(tooth))) continue;
    labels.push(label);
    for (const tooth of set) left.delete(tooth);
  }
  return { labels, remaining: [...left].sort() };
};

/** The quadrants in reading order: upper jaw before lower, the patient's right before left. */
export const palmerPositions: readonly PalmerMark[] = ['┘', '└', '┐', '┌'];

/** The marks' names for screen readers. */
export const palmerPositionNames: Readonly<Record<PalmerMark, string>> = {
  '┘': 'أعلى اليمين',
  '└': 'أعلى اليسار',
  '┐': 'أسفل اليمين',
  '┌': 'أسفل اليسار',
};

export const isLeft = (mark: PalmerMark) => mark === '└' || mark === '┌';

/** A tooth's character within its quadrant: "6", or "D" in the primary dentition. */
export const getPalmerText = (tooth: ToothId) => toothNumberBySystem.palmer[tooth].slice(1);

export const groupToothIdsByPosition = (teeth: readonly ToothId[]): ReadonlyMap<PalmerMark, readonly ToothId[]> => {
  const groups = new Map<PalmerMark, ToothId[]>();
  for (const tooth of teeth) {
    const mark = toothNumberBySystem.palmer[tooth].charAt(0) as PalmerMark;
    groups.set(mark, [...(groups.get(mark) ?? []), tooth]);
  }
  return groups;
};

/** The characters of a quadrant's teeth, from left to right. They ascend away from the midline. */
export const sortPalmerTexts = (teeth: readonly ToothId[], mark: PalmerMark) => {
  const texts = teeth.map(getPalmerText).sort();
  return isLeft(mark) ? texts : texts.reverse();
};

const LOW_LINE = '\u0332';
const OVERLINE = '\u0305';
const CORNERS: Readonly<Record<PalmerMark, readonly [line: string, bracket: string]>> = {
  '┘': [LOW_LINE, '⌋'],
  '└': [LOW_LINE, '⌊'],
  '┐': [OVERLINE, '⌉'],
  '┌': [OVERLINE, '⌈'],
};

export const palmerGroupText = (mark: PalmerMark, teeth: readonly ToothId[]) => {
  const [line, bracket] = CORNERS[mark];
  const texts = sortPalmerTexts(teeth, mark).map((text) => text + line);
  return (isLeft(mark) ? [bracket, ...texts] : [...texts, bracket]).join('');
};

/** Teeth in Palmer's notation as plain text, where no boxes can be drawn. */
const palmerToothIdsText = (teeth: readonly ToothId[]) => {
  const groups = groupToothIdsByPosition(teeth);
  const texts = palmerPositions.flatMap((mark) => {
    const group = groups.get(mark);
    return group ? palmerGroupText(mark, group) : [];
  });
  return texts.length > 0 ? isolateLtr(texts.join(' ')) : '';
};

type NumberFormatter = Pick<Intl.NumberFormat, 'format'>;

/** A tooth's number, in the digits of the locale. */
export const toothNumberText = (tooth: ToothId, system: ToothNumberingSystem, numberFormatter: NumberFormatter) => {
  if (system === 'palmer') return palmerToothIdsText([tooth]);
  const text = toothNumberBySystem[system][tooth];
  return /^\d+$/.test(text) ? numberFormatter.format(Number(text)) : text;
};

type FormatOptions = {
  value: readonly ToothId[];
  numberingSystem: ToothNumberingSystem;
  numberFormatter: NumberFormatter;
  listFormatter: Pick<Intl.ListFormat, 'format'>;
};

/**
 * A list of teeth as text: complete sets by name, then the other teeth.
 *
 *     formatToothIds({ value: ['Tooth36', 'Tooth37'], ... }) // '٣٦ و٣٧'
 */
export const formatToothIds = ({ value, numberingSystem, numberFormatter, listFormatter }: FormatOptions) => {
  const { labels, remaining } = summarizeToothIds(value);
  const numbers =
    numberingSystem === 'palmer'
      ? [palmerToothIdsText(remaining)].filter(Boolean)
      : remaining.map((tooth) => toothNumberText(tooth, numberingSystem, numberFormatter));
  return listFormatter.format([...labels, ...numbers]);
};

/** The tooth number in a search word, in western digits: "7" for "٠٧"; null if the word is none. */
export const toothNumberOfWord = (word: string) => {
  const digits = toWesternDigits(word);
  return /^\d{1,2}$/.test(digits) ? String(Number(digits)) : null;
};

/** The teeth that have the searched number. Letters never match: they are taken for a part of a name. */
export const toothIdsMatchingWord = (word: string, system: ToothNumberingSystem): ToothId[] => {
  const number = toothNumberOfWord(word);
  return toothIds.filter((tooth) => toothNumberBySystem[system][tooth].replace(/\D/g, '') === number);
};

/** The places of searched tooth numbers in a text. Only whole numbers match: "1" is not found in "11". */
export const findToothNumberMatches = (text: string, searchTerm: string): HighlightRange[] => {
  const numbers = new Set(searchTerm.trim().split(/\s+/).map(toothNumberOfWord));
  return [...text.matchAll(/[\d٠-٩۰-۹]+/g)].flatMap(({ 0: run, index }) =>
    numbers.has(String(Number(toWesternDigits(run)))) ? [[index, index + run.length] as const] : [],
  );
};
