/*
 * Checks that `errorMessage` shows an Error's own sentence, trimmed, and the fallback for bare
 * codes, blank messages and values that are no Error.
 */
import { expect, it } from 'vitest';
import { errorMessage } from './errorMessage';

it.each([
  ['a sentence', new Error(' الرمز غير صحيح. '), 'الرمز غير صحيح.'],
  ['a bare code', new Error('too_many_requests'), 'تعذّر الحفظ.'],
  ['only spaces', new Error('  '), 'تعذّر الحفظ.'],
  ['a plain text', 'الرمز غير صحيح.', 'تعذّر الحفظ.'],
  ['nothing', undefined, 'تعذّر الحفظ.'],
])('chooses the message for %s', (_, error, message) => {
  expect(errorMessage(error, 'تعذّر الحفظ.')).toBe(message);
});
