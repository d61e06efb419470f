/*
 * Checks with fake timers how waiting for unsaved input ends, and how long an agreement to lose it
 * counts. Registered forms live in a map shared by the whole module, so a form left open by one
 * test is still asked in the next.
 */
import { expect, it, vi } from 'vitest';
import {
  answerForInput,
  giveUpInput,
  hasUnsavedInput,
  isInputGivenUp,
  whenInputIsSafe,
  whenPageIsSaved,
} from './unsavedInput';

it('waits until no form holds anything unsaved, also where a saved one stays open', async () => {
  vi.useFakeTimers();
  let isDirty = true;
  let isSafe = false;
  answerForInput(() => isDirty);
  const closeOther = answerForInput(() => true);
  const waiting = whenInputIsSafe().then(() => {
    isSafe = true;
  });
  closeOther();
  await vi.advanceTimersByTimeAsync(3000);
  expect([hasUnsavedInput(), isSafe]).toEqual([true, false]);
  isDirty = false;
  // The form that follows another may not be open yet.
  await vi.advanceTimersByTimeAsync(999);
  // It is 3999 ms now. The look at 3250 ms found nothing unsaved, and the pause of 1000 ms after
  // it lasts until 4250 ms.
  expect(isSafe).toBe(false);
  await vi.advanceTimersByTimeAsync(1000);
  await waiting;
  expect([hasUnsavedInput(), isSafe]).toEqual([false, true]);
  await whenInputIsSafe();
  vi.useRealTimers();
});

it('opens the page last that was asked for last, and looks at nothing any more after that', async () => {
  vi.useFakeTimers();
  let isDirty = true;
  const isUnsaved = vi.fn(() => isDirty);
  const close = answerForInput(isUnsaved);
  const opened: string[] = [];
  void whenPageIsSaved().then(() => opened.push('first'));
  await vi.advanceTimersByTimeAsync(100);
  // Joins the wait that the first call began, so both callbacks run in the order in which they
  // were added.
  void whenPageIsSaved().then(() => opened.push('second'));
  await vi.advanceTimersByTimeAsync(200);
  isDirty = false;
  await vi.advanceTimersByTimeAsync(3000);
  expect(opened).toEqual(['first', 'second']);
  expect(vi.getTimerCount()).toBe(0);
  close();
  vi.useRealTimers();
});

it('counts input as given up until the page must have reloaded, but not if the restart fails', async () => {
  vi.useFakeTimers();
  await giveUpInput(async () => {});
  expect(isInputGivenUp()).toBe(true);
  // The restart succeeded, so only the timer takes the agreement back.
  vi.advanceTimersByTime(5000);
  expect(isInputGivenUp()).toBe(false);
  vi.useRealTimers();
  // A failed restart takes the agreement back at once, without a timer, and passes its error on.
  await expect(giveUpInput(() => Promise.reject(new Error('no store')))).rejects.toThrow('no store');
  expect(isInputGivenUp()).toBe(false);
});
