import { expect, it } from 'vitest';
import { answerForInput, hasUnsavedInput, whenInputIsSafe } from './unsavedInput';

it('waits until no open form holds anything unsaved', async () => {
  let isDirty = true;
  let isSafe = false;
  const closeFirst = answerForInput(() => isDirty);
  const closeSecond = answerForInput(() => true);
  const waiting = whenInputIsSafe().then(() => {
    isSafe = true;
  });
  closeSecond();
  await Promise.resolve();
  expect([hasUnsavedInput(), isSafe]).toEqual([true, false]);
  isDirty = false;
  closeFirst();
  await waiting;
  expect([hasUnsavedInput(), isSafe]).toEqual([false, true]);
  await whenInputIsSafe();
});
