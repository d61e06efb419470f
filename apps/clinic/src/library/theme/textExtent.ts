import { FONT_SIZE_DEFAULTS } from './scaling';

export type TextSize = keyof typeof FONT_SIZE_DEFAULTS;

/**
 * The width of letters that `LETTERS` lacks. All widths are multiples of the font size; marks above letters have none.
 */
const LETTER = 0.5;
/** The last letter of a word has its whole shape; before others, many are much narrower. */
const LETTERS: readonly (readonly [letters: string, before: number, last: number])[] = [
  [' اأإآرز.,:،ilI', 0.27, 0.27],
  ['٠١٢٣٤٥٦٧٨٩0123456789', 0.57, 0.57],
  ['بتث', 0.3, 0.92],
  ['لنيىئ', 0.3, 0.74],
  ['ك', 0.45, 0.88],
  ['ف', 0.47, 0.98],
  ['ق', 0.47, 0.75],
  ['عغ', 0.52, 0.62],
  ['دذم', 0.56, 0.62],
  ['جحخ', 0.66, 0.65],
  ['طظ', 0.71, 0.79],
  ['سش', 0.8, 1.2],
  ['صض', 0.9, 1.31],
];
const WIDTHS = new Map(
  LETTERS.flatMap(([letters, before, last]) => [...letters].map((letter) => [letter, { before, last }] as const)),
);
/** Marks above letters, and those that only give a direction. */
const MARKS = /[\p{M}\u2066-\u2069]/gu;
const WORD_ENDS = ' .,:،؛-–()';

/*
 * How much room texts need, in points, where that is to be known before they are drawn. `scale` is `textScalar$`, by
 * which all sizes differ from their table.
 */
export const fontSizeOf = (size: TextSize, scale: number) => FONT_SIZE_DEFAULTS[size][0] * scale;
export const lineHeightOf = (size: TextSize, scale: number) => FONT_SIZE_DEFAULTS[size][1] * scale;
/** The width of a text as a multiple of its font size, accurate to about a tenth. */
export const letterWidthOf = (words: string) => {
  const letters = [...words.replace(MARKS, '')];
  let sum = 0;
  for (const [at, letter] of letters.entries()) {
    const width = WIDTHS.get(letter);
    const isLast = WORD_ENDS.includes(letters[at + 1] ?? ' ');
    sum += width ? width[isLast ? 'last' : 'before'] : LETTER;
  }
  return sum;
};
export const widthOfWords = (words: string, size: TextSize, scale: number) =>
  letterWidthOf(words) * fontSizeOf(size, scale);
