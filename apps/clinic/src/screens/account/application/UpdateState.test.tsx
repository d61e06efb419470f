/*
 * Drives the update section by writing its observables and reading the buttons, toasts and
 * progress bar that result. The check and the applying of an update are mocked: a fake check does
 * nothing but put a chosen state into updateState$, which is where the component looks for the
 * outcome. Timers are faked so that the short message about being up to date can be made to
 * expire.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { applyUpdate } from '#/library/installOrUpdate/applyUpdate';
import { checkForUpdates } from '#/library/installOrUpdate/checkForUpdates';
import { installState$, type UpdateState as State, updateState$ } from '#/library/installOrUpdate/updateState';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isOfflineModeAllowed$, isOfflineModeForced$ } from '#/library/session/offline';
import { UpdateState } from './UpdateState';

vi.mock('#/library/installOrUpdate/applyUpdate', () => ({ applyUpdate: vi.fn(async () => {}) }));
// With manual checks possible, the check button is rendered, and failures appear as toasts instead
// of as a line of text.
vi.mock('#/library/installOrUpdate/checkForUpdates', () => ({
  canCheckForUpdatesManually: true,
  checkForUpdates: vi.fn(),
}));

const CHECK = 'تحقق من وجود التحديثات';
/**
 * The state is done and its result is an available update, which the component treats as
 * installable.
 */
const found: State = {
  state: 'done',
  result: { type: 'web', id: 'b2', status: 'UPDATE', level: 'optional', missing: [], shouldForceUpdate: false },
};
const answerWith = (state: State) => vi.mocked(checkForUpdates).mockImplementation(async () => updateState$.set(state));
/**
 * The async act lets the awaited check and the state changes after it finish before the test goes
 * on. fireEvent needs no timers, which matters while setTimeout is faked.
 */
const press = (name: string) => act(async () => void fireEvent.click(screen.getByRole('button', { name })));
const buttons = () => screen.queryAllByRole('button').map(({ textContent }) => textContent);

beforeEach(() => {
  // Only the two timer functions the component uses are replaced; the rest of the clock stays
  // real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The latn extension asks for western digits, which the download sizes are matched against
  // below.
  render(
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <UpdateState />
    </LocaleProvider>,
  );
});
afterEach(() => {
  // Unmounting comes first, so the resets after it don't re-render a mounted component.
  cleanup();
  updateState$.set({ state: 'idle' });
  installState$.set({ state: 'idle' });
  toasts$.set([]);
  isOfflineModeAllowed$.set(true);
  isOfflineModeForced$.set(false);
  vi.useRealTimers();
});

it('says briefly that there is no update, reports a failed check, and offers a found update', async () => {
  answerWith({ state: 'check_for_updates_done', result: null });
  await press(CHECK);
  expect(buttons()).toEqual(['لا تتوفر تحديثات جديدة']);
  // Exactly the time the message stays, after which the button offers a check again.
  act(() => void vi.advanceTimersByTime(4000));
  const failed: State[] = [
    { state: 'check_for_updates_error', error: null },
    { state: 'check_for_updates_done', result: null, incomplete: true },
  ];
  for (const state of failed) {
    // Otherwise the toast of the first failure could satisfy the expectation for the second.
    toasts$.set([]);
    answerWith(state);
    await press(CHECK);
    expect(buttons()).toEqual([CHECK]);
    expect(toasts$.peek()).toMatchObject([{ text: 'فشل البحث عن التحديثات.' }]);
  }
  answerWith(found);
  await press(CHECK);
  await press('تطبيق التحديث');
  expect(applyUpdate).toHaveBeenCalledOnce();
});

it('checks nothing without a network, and is hidden while offline mode is off', () => {
  act(() => isOfflineModeForced$.set(true));
  expect(screen.getByRole<HTMLButtonElement>('button').disabled).toBe(true);
  // A found update replaces the check button, even while the network is off.
  act(() => updateState$.set(found));
  expect(buttons()).toEqual(['تطبيق التحديث']);
  act(() => isOfflineModeAllowed$.set(false));
  expect(buttons()).toEqual([]);
});

it('shows the progress of a download, that of an update first', () => {
  // 3 of 12 MiB is a quarter, matching the progress of 0.25 and the 25 on the bar.
  const details = { loadedBytes: 3 * 1024 ** 2, totalBytes: 12 * 1024 ** 2 };
  act(() => installState$.set({ state: 'in_progress', progress: 0.25, progressDetails: details }));
  expect(screen.getByRole('progressbar').getAttribute('aria-valuenow')).toBe('25');
  expect(document.body.textContent).toMatch(/3\.0.*12\.0/);
  // Both states are now in progress. The bar goes from 25 to 50, so the update's download is the
  // one shown.
  act(() => updateState$.set({ state: 'in_progress', progress: 0.5 }));
  expect(screen.getByRole('progressbar').getAttribute('aria-valuenow')).toBe('50');
});
