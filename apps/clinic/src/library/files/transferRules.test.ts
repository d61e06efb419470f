/*
 * Checks the retry rules as pure functions of a row, an outcome, a policy and a given time, with
 * no timers. The table compares whole rows after a single outcome; the last test feeds each result
 * back in until the transfer is dead, which ties the backoff to eligibility.
 */
import { expect, it } from 'vitest';
import { isDead, isEligible, newTransfer, reduceOutcome } from './transferRules';
import type { TransferOutcome, TransferRecord } from './vocabulary';

const policy = { maxRetries: 8, pinnedByDefault: false, backoffBaseMs: 1000, backoffMaxMs: 15_000 };
const NOW = 1_000_000;
const row = newTransfer({
  fileId: 'scan',
  collection: 'patient_document',
  kind: 'upload',
  urgency: 'delayed',
  pinned: true,
  isExplicitlyRequested: true,
  sessionId: null,
  now: 0,
});
const error = { code: 'network', message: 'no answer' } as const;
/**
 * Leftovers of an earlier attempt, to show what gets cleared: the old message survives only when a
 * skip without a new one uses up the last retry.
 */
const before = { status: 'processing', progress: 0.4, error: 'before', errorCode: 'storage' } as const;

type Case = [TransferOutcome, number, typeof error | undefined, Partial<TransferRecord>];
it.each<Case>([
  ['success', 2, undefined, { status: 'succeeded', progress: 1, numRetries: 2, nextEligibleAt: null }],
  ['retry', 0, undefined, { status: 'queued', numRetries: 1, nextEligibleAt: NOW + 2000 }],
  ['retry', 3, error, { status: 'queued', error: 'no answer', errorCode: 'network', nextEligibleAt: NOW + 15_000 }],
  ['retry', 7, undefined, { status: 'failed', errorCode: 'unknown', numRetries: 8 }],
  ['skip', 0, error, { status: 'skipped', numRetries: 1, nextEligibleAt: NOW + 2000 }],
  ['skip', 7, undefined, { status: 'failed', error: 'before', errorCode: 'unknown', numRetries: 8 }],
  ['failed', 0, error, { status: 'failed', error: 'no answer', errorCode: 'network', nextEligibleAt: NOW + 2000 }],
  ['failed', 0, undefined, { status: 'failed', errorCode: 'unknown' }],
])('computes the row after the outcome "%s" and %i earlier failures', (outcome, numRetries, reason, expected) => {
  const next = reduceOutcome({ ...row, ...before, numRetries }, outcome, { now: NOW, policy, error: reason });
  // The wait is copied from the result, so only cases that name `nextEligibleAt` check it.
  expect(next).toEqual({
    ...row,
    progress: null,
    error: null,
    errorCode: null,
    updatedAt: NOW,
    numRetries: numRetries + 1,
    nextEligibleAt: next.nextEligibleAt,
    ...expected,
  });
});

it('gives a transfer up after eight attempts, and 74 seconds of backoff between them', () => {
  let now = 0;
  let attempts = 0;
  let failing = row;
  while (!isDead(failing, policy)) {
    now = failing.nextEligibleAt ?? now;
    expect(isEligible(failing, now, policy)).toBe(true);
    // One millisecond early is too early, except for the new row, whose null means no wait.
    expect(isEligible(failing, now - 1, policy)).toBe(failing.nextEligibleAt === null);
    failing = reduceOutcome(failing, 'failed', { now, policy });
    attempts += 1;
  }
  // Seven waits: 2 + 4 + 8 seconds, then four of 15, where the cap holds 16 and more down.
  expect([attempts, now]).toEqual([8, 74_000]);
  expect(isEligible(failing, Number.POSITIVE_INFINITY, policy)).toBe(false);
});
