import { foldText } from '@quorvelane/domain/arabic';

/**
 * The letters that follow each letter in names of people, cities and clinics, from Arabic and from the ways in which
 * Arabic, English, French and Turkish names are written in Latin letters. Fingers that run over a keyboard soon leave
 * them.
 */
const FOLLOWERS: Readonly<Record<string, string>> = {
  a: 'abcdefghijklmnpqrstuvwxyz',
  b: 'abdehilnorstuy',
  c: 'acehiklorstuy',
  d: 'adeghijlorsuyz',
  e: 'abcdefghiklmnoprstuvwxyz',
  f: 'aefiloruy',
  g: 'adehilnortuy',
  h: 'abdehilmnorstuy',
  i: 'abcdefghjklmnopqrstvyz',
  j: 'adeiou',
  k: 'abehiklorstuy',
  l: 'abcdefghiklmnoprstuvy',
  m: 'abehimoprsuy',
  n: 'acdegijknorstuyz',
  o: 'abcdeghijklmnoprstuvwyz',
  p: 'aehiloprsty',
  q: 'au',
  r: 'abcdefghiklmnorstuvwyz',
  s: 'abcehiklmnopqrstuvwy',
  t: 'acehilorstuwy',
  u: 'abcdefghijklmnqrstyz',
  v: 'aeior',
  w: 'aehilnos',
  x: 'aceiopt',
  y: 'abcdeiklmnorstu',
  z: 'aeimouz',
  ا: 'بتثجحخدذرزسشصضطظعغفقكلمنهوي',
  ب: 'اتحدرزسشصطعغقكلمنهوي',
  ت: 'ابتجحخدذرسشصضطظعغفقكلمنهوي',
  ث: 'ارلمنوي',
  ج: 'ابدرزعلمنهوي',
  ح: 'ابتجدذرزسصضطظفقكلمنهوي',
  خ: 'ابتدرزسشصضطفلموي',
  د: 'ابتثخدرسعفقكلمنهوي',
  ذ: 'ابركلنهوي',
  ر: 'ابتجحخدزسشصضطعغفقكمنهوي',
  ز: 'ابرعقكلمنهوي',
  س: 'ابتجحخدرطعفقكلمنهوي',
  ش: 'ابتحدرطعفقكلمنهوي',
  ص: 'ابحدرطغفقلمنهوي',
  ض: 'احرغلمهوي',
  ط: 'ابرعفلمنهوي',
  ظ: 'افلمهوي',
  ع: 'ابتثجدذرزسشصضطظفقكلمنهوي',
  غ: 'ادرزسصضطفلمنوي',
  ف: 'اتجخدرسضظعقكلهوي',
  ق: 'ابتحدرسصضطعفلمنهوي',
  ك: 'ابتثحدرزسظفلمنهوي',
  ل: 'ابتثجحخدزرسشصضطظعغفقكلمنهوي',
  م: 'ابتثجحخدذرزسشصضطظعغفقكلمنهوي',
  ن: 'ابتجحخدذزسشصضطظعفقكمهوي',
  ه: 'ابتدرشلمنوي',
  و: 'ابتثجحخدذرزسشصضطظعفقكلمنهي',
  ي: 'ابتثجحخدذرزسشصضطظعغفقكلمنهوي',
};

const KEYBOARD_ROWS = ['qwertyuiop', 'asdfghjkl', 'zxcvbnm', 'ضصثقفغعهخحجد', 'شسيبلاتنمكط'];
/** Letters in a row on the keyboard that a word may have: the Arabic for platinum begins with "بلات". */
const LONGEST_RUN = 4;

const isRun = (word: string): boolean => {
  for (let start = 0; start + LONGEST_RUN < word.length; start++) {
    const part = word.slice(start, start + LONGEST_RUN + 1);
    if (KEYBOARD_ROWS.some((row) => row.includes(part))) return true;
  }
  return false;
};

/** Short words and abbreviations have too few letters to be judged. */
const SHORTEST_WORD = 4;
const UNUSUAL_PAIRS = 2;
const UNUSUAL_SHARE = 0.3;

const isMadeUp = (word: string): boolean => {
  if (word.length < SHORTEST_WORD) return false;
  const unusual = [...word.slice(1)].filter((letter, index) => !FOLLOWERS[word.charAt(index)]?.includes(letter)).length;
  return (unusual >= UNUSUAL_PAIRS && unusual / (word.length - 1) >= UNUSUAL_SHARE) || isRun(word);
};

/**
 * Whether somebody hit keys at random instead of writing a name. It recognises two of three such words, and takes less
 * than one name in a hundred for one: what follows from it must not depend on a single name.
 */
export const isNonsense = (text: string): boolean =>
  foldText(text.normalize('NFD').replace(/\p{Diacritic}/gu, ''))
    .split(/[^a-z\u0621-\u064a]+/)
    .some(isMadeUp);
