/*
 * Checks on JSON strings whose choice and status survive a merge; `toBe` compares text, so the
 * merge must keep the order of keys too.
 */
import { expect, it } from 'vitest';
import { mergeAnswers } from './mergeAnswers.ts';

it('leaves a choice to whoever changed it, when another device only saves it without its label', () => {
  const choose = (code: string, display?: string) =>
    JSON.stringify({ item: [{ linkId: 'smokes', answer: [{ valueCoding: { code, display } }] }] });
  // The sent `no` differs from the known one only by its label, so it counts as untouched and the
  // stored `yes` stays.
  expect(mergeAnswers(choose('no'), choose('no', 'لا'), choose('yes'))).toBe(choose('yes'));
  expect(mergeAnswers(choose('no'), choose('yes', 'نعم'), choose('yes', 'نعم'))).toBe(choose('no'));
});

it('takes a form that was completed meanwhile for no other one, when a device saves it half filled in', () => {
  const write = (status: string, name?: string) =>
    JSON.stringify({ status, item: [{ linkId: 'name', answer: name && [{ valueString: name }] }] });
  const completed = write('completed', 'سلمى');
  // The sent status equals the known one, so the stored `completed` stays.
  expect(mergeAnswers(write('in-progress', 'سلمى'), write('in-progress'), completed)).toBe(completed);
  expect(mergeAnswers(completed, write('in-progress'), write('in-progress', 'سلمى'))).toBe(completed);
});
