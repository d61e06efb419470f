import { FONT_SIZE_DEFAULTS } from './scaling';

export type TextSize = keyof typeof FONT_SIZE_DEFAULTS;

/** How wide letters are in the size of their text, the marks above and below them left out. */
const LETTER = 0.5;
const OTHER_LETTERS: readonly (readonly [letters: string, width: number])[] = [
  ['سشصض', 0.93],
  ['جحخغطظ', 0.7],
  [' اأإآرةءليز.,:،ilI', 0.28],
];
const MARKS = /\p{M}/gu;

const widthOfLetter = (letter: string) => OTHER_LETTERS.find(([letters]) => letters.includes(letter))?.[1] ?? LETTER;

/*
 * How much room texts need, in points, where that is to be known before they are drawn. `scale` is `textScalar$`, by
 * which all sizes differ from their table.
 */
export const fontSizeOf = (size: TextSize, scale: number) => FONT_SIZE_DEFAULTS[size][0] * scale;
export const lineHeightOf = (size: TextSize, scale: number) => FONT_SIZE_DEFAULTS[size][1] * scale;
/** To about a tenth. */
export const widthOfWords = (words: string, size: TextSize, scale: number) =>
  [...words.replace(MARKS, '')].reduce((sum, letter) => sum + widthOfLetter(letter), 0) * fontSizeOf(size, scale);
