import { expect, it, vi } from 'vitest';
import { answerForInput, giveUpInput, hasUnsavedInput, isInputGivenUp, whenInputIsSafe } from './unsavedInput';

it('waits until no open form holds anything unsaved', async () => {
  vi.useFakeTimers();
  let isDirty = true;
  let isSafe = false;
  const closeFirst = answerForInput(() => isDirty);
  const closeSecond = answerForInput(() => true);
  const waiting = whenInputIsSafe().then(() => {
    isSafe = true;
  });
  closeSecond();
  await vi.advanceTimersByTimeAsync(1000);
  expect([hasUnsavedInput(), isSafe]).toEqual([true, false]);
  isDirty = false;
  closeFirst();
  await vi.advanceTimersByTimeAsync(999);
  expect(isSafe).toBe(false);
  vi.advanceTimersByTime(1);
  await waiting;
  expect([hasUnsavedInput(), isSafe]).toEqual([false, true]);
  await whenInputIsSafe();
});

it('counts input as given up until the page must have reloaded, but not if the restart fails', async () => {
  vi.useFakeTimers();
  await giveUpInput(async () => {});
  expect(isInputGivenUp()).toBe(true);
  vi.advanceTimersByTime(5000);
  expect(isInputGivenUp()).toBe(false);
  vi.useRealTimers();
  await expect(giveUpInput(() => Promise.reject(new Error('no store')))).rejects.toThrow('no store');
  expect(isInputGivenUp()).toBe(false);
});
