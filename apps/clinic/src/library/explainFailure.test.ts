/*
 * Checks which failures are shown in their own words and which only as the outcome with a
 * technical reason behind it. Errors are built by hand, either thrown locally or shaped like a
 * refusal of the server, and passed to `userMessageOf` and `explainFailure`.
 */
import { TRPCClientError } from '@trpc/client';
import { expect, it } from 'vitest';
import { UserFacingError } from '../utils/UserFacingError';
import { explainFailure, userMessageOf } from './explainFailure';

/**
 * The client error takes its `data` from this nested result, which is where `isUserFacing` is
 * looked up.
 */
const refusal = (message: string, details: object) =>
  new TRPCClientError(message, { result: { error: { message, code: -32001, data: details } } as never });

it('passes no technical message off as a sentence for the user, whatever it quotes', () => {
  const failure = new Error('UNIQUE constraint failed: patient_profiles.first_name "هبة الحلبي"');
  expect(userMessageOf(failure)).toBeUndefined();
  expect(explainFailure(failure, 'لم يُحفظ المريض')).toMatch(/^لم يُحفظ المريض، ويمكن إعادة المحاولة\. \(UNIQUE/);
  expect(userMessageOf(refusal('forbidden', { code: 'FORBIDDEN' }))).toBeUndefined();
});

it.each([
  new UserFacingError('حُذف هذا الموعد'),
  refusal('الرمز غير صحيح', { code: 'BAD_REQUEST', isUserFacing: true }),
])('shows a sentence for the user as it stands: %s', (failure) => {
  expect(explainFailure(failure, 'لم يُحفظ المريض')).toBe(failure.message);
});

it('says how long to wait where the server names it, also beside a sentence of its own', () => {
  // 3000 seconds are 50 minutes. The wait is looked up before `isUserFacing`, so it replaces the
  // server's own sentence.
  const details = { code: 'TOO_MANY_REQUESTS', retryAfterSeconds: 3000 };
  for (const failure of [refusal('too_many_requests', details), refusal('كفى', { ...details, isUserFacing: true })]) {
    expect(explainFailure(failure, 'لم يُرسل الرمز')).toMatch(/يرجى إعادة المحاولة بعد ٥٠ دقيقة\.$/);
  }
});

it('says that the device is full, also where the browser only names the fault', () => {
  // The message is empty, so only the name can tell the fault.
  const failure = new DOMException('', 'QuotaExceededError');
  expect(explainFailure(failure, 'لم يُحفظ المريض')).toBe('لم يُحفظ المريض: لا توجد مساحة كافية على هذا الجهاز.');
});
