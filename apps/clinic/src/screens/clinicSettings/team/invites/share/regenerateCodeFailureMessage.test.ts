/*
 * Feeds errors of different shapes to regenerateCodeFailureMessage and looks for a typical part of
 * each Arabic text, in the feminine.
 */
import { expect, it } from 'vitest';
import { regenerateCodeFailureMessage } from './regenerateCodeFailureMessage';

const formatting = { pluralRules: new Intl.PluralRules('ar'), formatNumber: String };
/**
 * Builds an error in the shape that the function reads, with the code and details under `data`.
 */
const refusal = (code: string, details = {}) => ({ data: { code, ...details } });

// A wait of 61 seconds is rounded up to two minutes, and a negative one gives the text without a
// time. The rate limit wins over a reason sent with it, while "answered" wins over FORBIDDEN.
it.each([
  [new TypeError('Failed to fetch'), 'يلزم الاتصال بالإنترنت. تحققي'],
  [refusal('TOO_MANY_REQUESTS', { retryAfterSeconds: 61 }), 'حاولي مرة أخرى بعد دقيقتين.'],
  [refusal('TOO_MANY_REQUESTS', { retryAfterSeconds: -5 }), 'انتظري قليلًا'],
  [refusal('TOO_MANY_REQUESTS', { inviteReason: 'expired' }), 'انتظري قليلًا'],
  [refusal('FORBIDDEN', { inviteReason: 'answered' }), 'أُجيب عن هذه الدعوة بالفعل'],
  [refusal('BAD_REQUEST', { inviteReason: 'expired' }), 'احذفيها وأنشئي'],
  [refusal('FORBIDDEN'), 'لا تملكينها'],
  [refusal('NOT_FOUND'), 'لم تعد هذه الدعوة موجودة.'],
  [refusal('BAD_REQUEST'), 'انتهت صلاحيتها أو أُجيب عنها. أنشئي'],
  [refusal('INTERNAL_SERVER_ERROR'), 'تعذّر إنشاء رمز جديد. حاولي'],
])('explains why there is no new code, in the feminine: %j', (error, words) => {
  expect(regenerateCodeFailureMessage(error, { gender: 'female', formatting })).toContain(words);
});
