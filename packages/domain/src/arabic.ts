/*
 * How people type Arabic and how it is found again: one table of folds makes the search index, its queries and
 * the marks in a text, so that all of them agree.
 */

const codes = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => String.fromCharCode(first + index));

/** Vowel signs, hamza and madda above or below, small alef, tatweel: typed or left out at will. */
const MARKS = [...codes(0x64b, 0x655), '\u0670', '\u0640'];

/** Letters that are written one for another. */
const LETTERS: readonly (readonly [string, string])[] = [
  ['أ', 'ا'],
  ['إ', 'ا'],
  ['آ', 'ا'],
  ['ٱ', 'ا'],
  ['ى', 'ي'],
  ['ی', 'ي'],
  ['ئ', 'ي'],
  ['ء', 'ي'],
  ['ؤ', 'و'],
  ['ة', 'ه'],
  ['ک', 'ك'],
];

/** Arabic and Persian digits with their ASCII digits. */
export const NON_ASCII_DIGIT_FOLDS: readonly (readonly [string, string])[] = [
  ...codes(0x660, 0x669),
  ...codes(0x6f0, 0x6f9),
].map((digit, index) => [digit, String(index % 10)]);

const replaceEach = (folds: readonly (readonly [string, string])[]) => {
  const map = new Map(folds);
  const known = new RegExp(`[${[...map.keys()].join('')}]`, 'g');
  return (text: string) => text.replace(known, (character) => map.get(character) ?? character);
};

export const toWesternDigits = replaceEach(NON_ASCII_DIGIT_FOLDS);

/** Without the invisible direction marks that come along with numbers and addresses copied from Arabic text. */
export const dropDirectionMarks = (text: string) => text.replace(/[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g, '');

/** Keeps digits and addresses from left to right within an Arabic sentence. */
export const isolateLtr = (text: string) => `\u2066${text}\u2069`;

/** Keeps a name, a file number or a time apart from the sentence around it, whichever its direction. */
export const isolate = (text: string) => `\u2068${text}\u2069`;

/** Makes a line run from right to left even if it begins with Latin letters. */
export const arabicLine = (text: string) => `\u200f${text}`;

const DIGIT = '[\\d٠-٩]';
/**
 * A phone number with the spaces between its groups. It begins with a plus or a zero: without that, its groups would
 * look like several numbers. A second phone number after it doesn't belong to it.
 */
const PHONE_NUMBER = `(?:\\((?=\\+?${DIGIT}+\\)[ -]?${DIGIT}))?[+0٠](?:(?! [+0٠](?:[ -]?${DIGIT}){7})[-/(). ]{0,2}${DIGIT}){6,14}(?!${DIGIT})`;
const JOINED_NUMBERS = `${DIGIT}+(?:[-/.:,٫٬]${DIGIT}+)+`;
// Passed over: text among Latin letters, which runs from left to right anyway, and text that is isolated already.
const IN_ORDER = '\\p{Script=Latin}[^\\p{Script=Arabic}٠-٩\\n]*|[\\u2066-\\u2068][^\\u2069]*';
const TYPED_NUMBERS = new RegExp(`${IN_ORDER}|(${PHONE_NUMBER}|${JOINED_NUMBERS})`, 'gu');
/** Also nothing and fractions, but no part of a phone number, which begins with a zero. */
const ARABIC_AMOUNT = '(?:٠|[١-٩][٠-٩]{0,3})(?:[٫٬][٠-٩]{1,3})*';
/** A range in Arabic digits, such as "١٠-١٢": it runs from the right wherever it stands, as people read it. */
const ARABIC_RANGE = new RegExp(`^(?:(?:${ARABIC_AMOUNT}|[٠-٩]{1,2}:[٠-٩]{2})(?:-(?!$)|$)){2}$`);

/**
 * What somebody typed, with its phone numbers and dates as they were typed: after an Arabic word, "011-223344" would be
 * read as "223344-011".
 */
export const keepNumbersInOrder = (text: string): string =>
  /[\d٠-٩]/.test(text)
    ? text.replace(TYPED_NUMBERS, (found: string, number: string | undefined) =>
        // Only these characters would put the numbers beside them into another order.
        !number || !/[-+() ]/.test(number) || ARABIC_RANGE.test(number)
          ? found
          : // Isolated alone, the groups of Arabic digits would still run from the right.
            isolateLtr(`\u202d${number}\u202c`),
      )
    : text;

/**
 * The text as the search index holds it.
 *
 *     normalizeArabic('مدرسة الأمّ') // 'مدرسه الام'
 */
export const normalizeArabic = replaceEach([...MARKS.map((mark) => [mark, ''] as const), ...LETTERS]);

/** For comparing short texts with what somebody typed: spellings, digits and capitals no longer matter. */
export const foldText = (text: string) => toWesternDigits(normalizeArabic(text)).toLowerCase();

const ARTICLE = /^ا[\u064b-\u0652]*ل(?=..)/;

/**
 * A word without its article, which people write before a name or leave out. To be called before the word is folded: an
 * article has no hamza, so "إلياس" has none.
 */
export const withoutArticle = (word: string) => word.replace(ARTICLE, '');

/** Each typed word as it is folded, and the same without its article. */
export const foldWords = (typed: string): (readonly [word: string, bare: string])[] =>
  typed.split(/\s+/).map((word) => [foldText(word), foldText(withoutArticle(word))]);

/** Whether a folded text holds each of these words, with its article or without. */
export const holdsWords = (text: string, words: ReturnType<typeof foldWords>) =>
  words.every(([word, bare]) => text.includes(word) || ` ${text}`.includes(` ${bare}`));

export const isArabicLocale = (locale: string) => locale.toLowerCase().startsWith('ar');

const SHADDA = '\u0651';
/** Stands in the index for a word that is all marks: without it, highlights would move to the next word. */
const ONLY_MARKS = '\ue002';
const SEPARATORS = ['-', '\n', '\t', '.', ',', '،', '؛', '/', '(', ')', ':', '"', ...'\u200c\u200d\u200e\u200f'];

const chain = (expression: string, folds: readonly (readonly [string, string])[]) =>
  folds.reduce((sql, [from, to]) => `replace(${sql},'${from}','${to}')`, expression);

/** The column without marks: all become a shadda, a word of nothing else the placeholder, and the rest is removed. */
const withoutMarks = (column: string) => {
  const alike = chain(column, [
    ...MARKS.filter((mark) => mark !== SHADDA).map((mark) => [mark, SHADDA] as const),
    ...SEPARATORS.map((separator) => [separator, ' '] as const),
  ]);
  const single = [SHADDA.repeat(4), SHADDA.repeat(2), SHADDA.repeat(2)].map((run) => [run, SHADDA] as const);
  // Twice: two such words share the blank between them.
  const placeholder = [` ${SHADDA} `, ` ${ONLY_MARKS} `] as const;
  return `trim(replace(${chain(`' '||${alike}||' '`, [...single, placeholder, placeholder])},'${SHADDA}',''))`;
};

/**
 * Folds spellings and digits in SQL, for the triggers that feed the search index. Most texts have neither marks nor
 * Arabic digits and skip the longer part.
 */
export const foldArabicSql = (expression: string): string => {
  const marks = `case when t glob '*[${MARKS.join('')}]*' then ${withoutMarks('t')} else t end`;
  const digits = `case when b glob '*[٠-٩۰-۹]*' then ${chain('b', NON_ASCII_DIGIT_FOLDS)} else b end`;
  return `(select ${digits} from (select ${chain('a', LETTERS)} b from (select ${marks} a from (select ${expression} t))))`;
};

/**
 * A key that is equal for names which are easily taken for each other, as SQL that an index can hold: neither spelling
 * nor the article tells them apart, nor whether a name is written in one word or in two.
 */
export const soundSql = (expression: string): string =>
  `lower(${chain(expression, [...MARKS.map((mark) => [mark, ''] as const), ...LETTERS, ['ال', ''], [' ', '']])})`;

/**
 * The words of what somebody typed into a search box, ready to be matched: what the search engine would read as
 * its own language is gone, and so are words that fold to nothing. Empty: there is nothing to search for.
 *
 *     cleanSearchTerm('د. سامر') // 'د سامر'
 */
export const cleanSearchTerm = (term: string): string =>
  term
    .replace(/[^\p{L}\p{M}\p{N}\u0640]+/gu, ' ')
    .split(' ')
    .filter((word) => normalizeArabic(word) !== '')
    .join(' ')
    // In capitals, AND, OR and NOT would be operators.
    .toLowerCase();

type Range = [start: number, end: number];

const foldCharacter = (character: string) => (/\s/.test(character) ? ' ' : foldText(character));

/** The ranges of `text`, in code units, that match the words of `term` however they are spelled. */
export const findArabicTolerantMatches = (text: string, term: string): Range[] => {
  if (!text || !term.trim()) return [];
  let folded = '';
  const sources: Range[] = [];
  const removedAt = new Map<number, number>();
  let position = 0;
  for (const character of text) {
    const end = position + character.length;
    const part = foldCharacter(character);
    if (part === '') removedAt.set(position, end);
    for (const _ of part.split('')) sources.push([position, end]);
    folded += part;
    position = end;
  }

  const ranges: Range[] = [];
  for (const [typed, bare] of foldWords(term)) {
    const word = folded.includes(typed) ? typed : bare;
    if (!word) continue;
    for (let at = folded.indexOf(word); at >= 0; at = folded.indexOf(word, at + 1)) {
      if (word !== typed && at > 0 && folded[at - 1] !== ' ') continue;
      const start = sources[at]?.[0] ?? 0;
      let end = sources[at + word.length - 1]?.[1] ?? start;
      // Marks on the last letter belong to it.
      for (let next = removedAt.get(end); next !== undefined; next = removedAt.get(end)) end = next;
      ranges.push([start, end]);
    }
  }

  const merged: Range[] = [];
  for (const [start, end] of ranges.sort((a, b) => a[0] - b[0])) {
    const last = merged.at(-1);
    if (last && start <= last[1]) last[1] = Math.max(last[1], end);
    else merged.push([start, end]);
  }
  return merged;
};
