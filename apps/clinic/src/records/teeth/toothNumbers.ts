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

/** The first that is whole wins, and its teeth count for no other. */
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

/** The whole sets among some teeth, by name, and the teeth that belong to none. */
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

/** The quadrants as one reads them: the upper jaw before the lower, the patient's right before the left. */
export const palmerPositions: readonly PalmerMark[] = ['┘', '└', '┐', '┌'];

/** The marks as they are spoken. */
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

/** The characters of a quadrant's teeth, from left to right: they grow away from the midline. */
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

/** Teeth in Palmer's notation where no boxes can be drawn. */
export const palmerToothIdsText = (teeth: readonly ToothId[]) => {
  const groups = groupToothIdsByPosition(teeth);
  const texts = palmerPositions.flatMap((mark) => {
    const group = groups.get(mark);
    return group ? palmerGroupText(mark, group) : [];
  });
  return texts.length > 0 ? isolateLtr(texts.join(' ')) : '';
};

type NumberFormatter = Pick<Intl.NumberFormat, 'format'>;

/** One tooth, its number in the clinic's digits. */
export const toothNumberText = (tooth: ToothId, system: ToothNumberingSystem, numberFormatter: NumberFormatter) => {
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
 * Some teeth as one text: whole sets by name, then the other teeth.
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

/** The number of a tooth that a word of a search stands for, in western digits: "7" for "٠٧". */
export const toothNumberOfWord = (word: string) => {
  const digits = toWesternDigits(word);
  return /^\d{1,2}$/.test(digits) ? String(Number(digits)) : null;
};

/** The teeth that bear the number which somebody searches for; a letter is taken for a name, never for a tooth. */
export const toothIdsMatchingWord = (word: string, system: ToothNumberingSystem): ToothId[] => {
  const number = toothNumberOfWord(word);
  return toothIds.filter((tooth) => toothNumberBySystem[system][tooth].replace(/\D/g, '') === number);
};

/** Where a text holds the tooth numbers of a search, each as a whole: "1" is not found in "11". */
export const findToothNumberMatches = (text: string, searchTerm: string): HighlightRange[] => {
  const numbers = new Set(searchTerm.trim().split(/\s+/).map(toothNumberOfWord));
  return [...text.matchAll(/[\d٠-٩۰-۹]+/g)].flatMap(({ 0: run, index }) =>
    numbers.has(String(Number(toWesternDigits(run)))) ? [[index, index + run.length] as const] : [],
  );
};
