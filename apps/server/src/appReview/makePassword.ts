import { randomInt } from 'node:crypto';

const CONSONANTS = 'bdfghjklmnprstz';
const VOWELS = 'aeiou';

const pick = (letters: string) => letters[randomInt(letters.length)] ?? '';
/** "cvc": a consonant, a vowel, a consonant. */
const makeWord = (form: string) => {
  const word = [...form].map((kind) => pick(kind === 'c' ? CONSONANTS : VOWELS)).join('');
  return `${word.slice(0, 1).toUpperCase()}${word.slice(1)}`;
};

/** "Marsa-4817-Tali": easily read out and typed on a phone, and one of six million millions. */
export const makePassword = (): string =>
  [makeWord('cvccv'), String(randomInt(10_000)).padStart(4, '0'), makeWord('cvcv')].join('-');
