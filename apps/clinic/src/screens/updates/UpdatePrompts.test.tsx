/*
 * Plays through the update prompts with a fake clock, from the offer of an update to the user's
 * answer. The tests write straight into the shared update state, as a check would, and look for
 * dialogs by their titles. Applying and checking are mocked, so only the prompts' own reactions
 * count. The state, the snooze and the offline switch live outside the components, and must be
 * reset after each test.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { QuestionHost } from '#/components/alert/QuestionHost';
import { dismissQuestions } from '#/device/alert/questions';
import { applyUpdate } from '#/library/installOrUpdate/applyUpdate';
import { checkForUpdates, isOtaBundleReady } from '#/library/installOrUpdate/checkForUpdates';
import { type UpdateResult, updateState$ } from '#/library/installOrUpdate/updateState';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { answerForInput } from '#/library/unsavedInput';
import { recommendedPromptSnooze$ } from './RecommendedUpdatePrompt';
import UpdatePrompts from './UpdatePrompts';

vi.mock('#/library/installOrUpdate/applyUpdate', () => ({ applyUpdate: vi.fn(async () => {}) }));
vi.mock('#/library/installOrUpdate/checkForUpdates', () => ({
  checkForUpdates: vi.fn(async () => {}),
  isOtaBundleReady: vi.fn(() => false),
  requiredUpdateRechecks: true,
}));

const RECOMMENDED = 'يتوفّر تحديث مهمّ';
const REQUIRED = 'يلزم تحديث التطبيق';

/**
 * The same id gives the same update key, so a second offer of it falls under an earlier snooze.
 * Another id counts as another update.
 */
const offer = (level: UpdateResult['level'], id = 'b2') =>
  act(() =>
    updateState$.set({
      state: 'done',
      result: { type: 'web', id, status: 'UPDATE', level, missing: [], shouldForceUpdate: level === 'required' },
    }),
  );
/**
 * The async variant also lets promises settle between timers, which the rechecks need: each one
 * awaits a check before it arms the next timer.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
/**
 * The extra 300 ms give dialogs time to open or close. They count towards the snooze, as the first
 * test allows for.
 */
const press = async (name: string) => {
  fireEvent.click(screen.getByRole('button', { name }));
  await pass(300);
};
const isAsked = (title: string) => screen.queryByRole('dialog', { name: title }) !== null;

beforeEach(async () => {
  // Only these are faked; other timing functions stay real. Date is needed because the snooze
  // compares timestamps.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  render(
    <>
      <UpdatePrompts />
      <QuestionHost />
    </>,
  );
});
// Unmounting comes first, so that the resets below do not set off reactions in components that are
// still on the screen.
afterEach(() => {
  cleanup();
  dismissQuestions();
  updateState$.set({ state: 'idle' });
  recommendedPromptSnooze$.set(null);
  isOfflineModeForced$.set(false);
  vi.clearAllMocks();
  vi.useRealTimers();
});

it('recommends an update again six hours after it was put off, and another one at once', async () => {
  await offer('optional');
  expect(isAsked(RECOMMENDED)).toBe(false);
  await offer('recommended');
  await pass(300);
  await press('لاحقًا');
  expect(isAsked(RECOMMENDED)).toBe(false);
  // The press already used up 300 ms, so exactly six hours have passed here. The timer fires one
  // second later; the 1300 ms below cover that second and the dialog's opening.
  await pass(6 * 60 * MINUTE_MS - 300);
  expect(isAsked(RECOMMENDED)).toBe(false);
  await pass(1300);
  expect(isAsked(RECOMMENDED)).toBe(true);
  await press('تحديث الآن');
  expect(applyUpdate).toHaveBeenCalledOnce();
  expect(isAsked(RECOMMENDED)).toBe(false);
  await offer('recommended', 'b3');
  await pass(300);
  await press('لاحقًا');
  // The operators lower the update's level, and raise it again.
  await offer('optional', 'b3');
  // With the level lowered there is no key to match the snooze, so no timer runs during these
  // seven hours. Once the update is recommended again, the snooze proves to be over and the timer
  // waits just its extra second.
  await pass(7 * 60 * MINUTE_MS);
  await offer('recommended', 'b3');
  await pass(1300);
  expect(isAsked(RECOMMENDED)).toBe(true);
});

it('covers everything while an update is required, and checks sooner after failures whether it still is', async () => {
  await offer('required');
  await pass(300);
  // The screen's onClose does nothing, so Escape must leave it open.
  fireEvent.keyDown(screen.getByRole('dialog', { name: REQUIRED }), { key: 'Escape' });
  expect(isAsked(REQUIRED)).toBe(true);

  // An incomplete check without a result counts as a failure and keeps the update required, so the
  // retry delays grow.
  vi.mocked(checkForUpdates).mockImplementation(async () =>
    updateState$.set({ state: 'check_for_updates_done', result: null, incomplete: true }),
  );
  const counts = [];
  // The first check comes after 15 minutes. Its failure sets the next delay to 1 minute, the
  // second failure to 2, which gives checks at 15, 16 and 18 but none at 17.
  for (const minutes of [14, 1, 1, 1, 1]) {
    await pass(minutes * MINUTE_MS);
    counts.push(vi.mocked(checkForUpdates).mock.calls.length);
  }
  // After 15, 16 and 18 minutes.
  expect(counts).toEqual([0, 1, 2, 2, 3]);
  expect(isAsked(REQUIRED)).toBe(true);

  vi.mocked(checkForUpdates).mockImplementation(async () =>
    updateState$.set({ state: 'check_for_updates_done', result: null }),
  );
  // The complete check found nothing, which ends the requirement. A press checks without
  // arguments, while the timer asks for a background check.
  await press('إعادة المحاولة');
  expect(checkForUpdates).toHaveBeenLastCalledWith();
  expect(isAsked(REQUIRED)).toBe(false);
});

it('only recommends a required update without a network, unless it is already downloaded', async () => {
  act(() => isOfflineModeForced$.set(true));
  await offer('required');
  await pass(300);
  expect([isAsked(REQUIRED), isAsked(RECOMMENDED)]).toEqual([false, true]);
  await press('لاحقًا');
  vi.mocked(isOtaBundleReady).mockReturnValue(true);
  await offer('required', 'b3');
  await pass(300);
  expect([isAsked(REQUIRED), isAsked(RECOMMENDED)]).toEqual([true, false]);
  // clearAllMocks forgets calls but keeps return values, so this one is put back by hand.
  vi.mocked(isOtaBundleReady).mockReturnValue(false);
});

it('lets users save what they typed before a required update, and says why one did not start', async () => {
  const tellWhere = vi.fn();
  // Registers an input with unsaved changes; the returned function takes it away again.
  let close = answerForInput(() => true, { tellWhere });
  await offer('required');
  await pass(300);
  await press('تحديث الآن');
  expect(tellWhere).not.toHaveBeenCalled();
  // Going on with editing hides the screen instead of updating. It returns once the input is
  // closed.
  await press('متابعة التعديل');
  expect(tellWhere).toHaveBeenCalledOnce();
  expect(applyUpdate).not.toHaveBeenCalled();
  expect(isAsked(REQUIRED)).toBe(false);
  await act(async () => close());
  await pass(1300);
  expect(isAsked(REQUIRED)).toBe(true);
  close = answerForInput(() => true);
  // Rejects a single time. After the user gives up the input, the error's own message must appear
  // in the status line.
  vi.mocked(applyUpdate).mockRejectedValueOnce(new Error('المتجر لا يُجيب'));
  await press('تحديث الآن');
  await press('إغلاق دون حفظ');
  expect(applyUpdate).toHaveBeenCalledOnce();
  expect(screen.getByRole('status').textContent).toBe('المتجر لا يُجيب');
  close();
});
