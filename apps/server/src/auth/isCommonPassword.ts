import { toDigits } from './contacts.ts';

/** Rows of keyboards, and columns as fingers go down them. */
const RUNS = [
  'qwertyuiop',
  'asdfghjkl',
  'zxcvbnm',
  '1q2w3e4r5t6y7u8i9o0p',
  '1qaz2wsx3edc4rfv5tgb',
  'ضصثقفغعهخحجد',
  'شسيبلاتنمكط',
];

/** Common words, also with digits after them. */
const WORDS =
  /^(pass(word|w0rd)?|p@ssw0rd|admin|administrator|welcome|login|secret|iloveyou|letmein|monkey|dragon|football|sunshine|princess|master|qwerty|azerty|test|guest|user|abc|aa|a|clinic|dental|dentist|doctor|quorvelane|عيادة|دكتور|طبيب)[\d.!@#_-]*$/;

const DIGITS =
  /^(\d{1,3})\1+$|^(\d)\2(\d)\3(\d)\4|^(147258|159357|159753|142536|258456|789456|456789|741852|102030|010203)/;

/** Goes up, down or nowhere by one step each time, as 456789, 987654 or aaaaaa. */
const isStaircase = (text: string): boolean => {
  const steps = new Set(
    Array.from(text.slice(1), (letter, at) => (letter.charCodeAt(0) - text.charCodeAt(at) + 10) % 10),
  );
  return steps.size === 1 && [0, 1, 9].some((step) => steps.has(step));
};

/** Whether the password is among those that strangers try first. */
export const isCommonPassword = (password: string): boolean => {
  const text = password
    .trim()
    .toLowerCase()
    .replace(/[٠-٩۰-۹]/g, toDigits);
  return isStaircase(text) || DIGITS.test(text) || WORDS.test(text) || RUNS.some((run) => run.includes(text));
};
