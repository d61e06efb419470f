/*
 * Exercises the section and the pill as a user would, with a test clinic database behind them and
 * mocks for Google's API, the device's calendar and the browser used for signing in. Each test
 * starts as 'rana', linked to Google and without permission for the device's calendar, and changes
 * only the answers it needs. Results are read from the rendered checkboxes and dialogs, the ids of
 * the toasts, the reported visibility and the stored rows.
 */
import { act, screen, waitFor, within } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { isMemberSchedulesEnabled$ } from '#/library/flags/featureFlags';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { type CalendarVisibility, defaultCalendarVisibility } from '../filters/calendarScopes';
import { ExternalCalendarsPill } from './ExternalCalendarsPill';
import { ExternalCalendarsSection } from './ExternalCalendarsSection';

const google = vi.hoisted(() => ({ status: vi.fn(), getConnectUrl: vi.fn(), disconnect: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    googleCalendar: {
      status: { query: google.status },
      getConnectUrl: { query: google.getConnectUrl },
      disconnect: { mutate: google.disconnect },
    },
  },
}));
const device = vi.hoisted(() => ({ hasPermission: vi.fn(), askForPermission: vi.fn(), readEvents: vi.fn() }));
vi.mock('#/device/deviceCalendar', () => ({ deviceCalendar: device }));
const open = vi.hoisted(() => vi.fn());
vi.mock('#/device/authBrowser', () => ({ authBrowser: { returnAddress: (path: string) => path, open } }));

const linked = { connected: true, needsReauth: false, googleAccountEmail: 'rana@gmail.test' };

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
// These answers must be set before every test, because the reset in afterEach removes them.
beforeEach(async () => {
  google.status.mockResolvedValue(linked);
  google.getConnectUrl.mockResolvedValue({ url: 'https://google.test' });
  google.disconnect.mockResolvedValue({ success: true });
  open.mockResolvedValue('back');
  device.hasPermission.mockResolvedValue(false);
  device.askForPermission.mockResolvedValue(false);
  clinic = await openTestClinic();
  // 'layla' belongs to the clinic but gets no calendar, so she must not appear among the
  // colleagues who share theirs.
  await clinic.insert(
    'user_organization_associations',
    { id: 'm-rana', user_id: 'rana', organization_id: 'clinic', roles: '["owner"]' },
    { id: 'm-samer', user_id: 'samer', organization_id: 'clinic', roles: '["doctor"]' },
    { id: 'm-layla', user_id: 'layla', organization_id: 'clinic', roles: '["doctor"]' },
  );
  await clinic.insert('user_profiles', { id: 'p-samer', user_id: 'samer', first_name: 'سامر', last_name: 'عيد' });
  // 'nameless' gets no details row below, which makes its name null. 'lectures' belongs to a
  // colleague and is shared with the team.
  await clinic.insert(
    'user_external_calendars',
    { id: 'family', user_id: 'rana', visibility: 'private', is_primary: 0, created_at: '2026-03-01' },
    { id: 'nameless', user_id: 'rana', visibility: 'private', is_primary: 0, created_at: '2026-03-02' },
    { id: 'main', user_id: 'rana', visibility: 'team', is_primary: 1, created_at: '2026-03-01' },
    { id: 'lectures', user_id: 'samer', visibility: 'team', is_primary: 1, created_at: '2026-03-01' },
  );
  await clinic.insert('user_external_calendar_details', { id: 'family', user_id: 'rana', name: 'العائلة' });
  await clinic.insert('user_external_calendar_details', { id: 'main', user_id: 'rana', name: 'رنا' });
});
afterEach(async () => {
  await clinic.close();
  vi.resetAllMocks();
  // Toasts and flags are global state that outlives the clinic, so they are put back by hand.
  toasts$.set([]);
  isOfflineModeForced$.set(false);
  isMemberSchedulesEnabled$.set(false);
});

/**
 * Never emptied between tests, so only its last entry is meaningful.
 */
const seen: CalendarVisibility[] = [];
/**
 * Plays the part of the parent that owns the visibility. Without storing each change, the next
 * press would start from the defaults again and lose the earlier one.
 */
function Calendars({ place }: { place: 'section' | 'pill' }) {
  const [visibility, setVisibility] = useState<CalendarVisibility>(defaultCalendarVisibility);
  const props = {
    calendarVisibility: visibility,
    onCalendarVisibilityChange: (next: CalendarVisibility) => {
      seen.push(next);
      setVisibility(next);
    },
  };
  return (
    <UserProvider value={{ userId: 'rana' } as UserContextValue}>
      {place === 'pill' ? (
        <ExternalCalendarsPill {...props} size="sm" />
      ) : (
        <ExternalCalendarsSection {...props} isOpen />
      )}
    </UserProvider>
  );
}
const show = async (place: 'section' | 'pill') => {
  const user = await clinic.show(<Calendars place={place} />);
  return { user, press: async (name: string | RegExp) => user.click(await screen.findByText(name)) };
};
/** Presses a button in the dialog with this title. */
const answer = async (user: Awaited<ReturnType<typeof show>>['user'], title: string, button: string) => {
  // The search is limited to the dialog because a button in it may have the same text as something
  // outside it.
  const dialog = within(await screen.findByRole('dialog', { name: title }));
  await user.click(dialog.getByRole('button', { name: button }));
  // Waiting for it to close keeps the next lookup from finding this dialog again.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
};
const toasts = () => toasts$.peek().map(({ id }) => id);

it("lists the user's calendars, the primary one first, and colleagues who share theirs, and toggles them", async () => {
  const { press } = await show('section');
  await screen.findByText('سامر عيد');
  const boxes = screen.getAllByRole('checkbox');
  // 'main' leads as the primary calendar. The other two are both secondary, and the one without a
  // name sorts before the named one. The device and the colleagues follow as children of the list.
  expect(boxes.map((box) => box.getAttribute('aria-label'))).toEqual([
    'رنا',
    'تقويم بدون اسم',
    'العائلة',
    'تقويم الجهاز',
    'سامر عيد',
  ]);
  await press('العائلة');
  await press('سامر عيد');
  // Both presses are present in the last report, which shows that the second change kept the
  // first.
  expect(seen.at(-1)).toEqual({
    showLocalDeviceCalendar: false,
    hiddenOwnExternalCalendarIds: ['family'],
    hiddenRemoteCalendarUserIds: ['samer'],
  });
});

it("shows the device's calendar only with its owner's permission", async () => {
  const { press } = await show('section');
  const isShown = () => screen.getByRole('checkbox', { name: 'تقويم الجهاز' }).getAttribute('aria-checked');
  await press('تقويم الجهاز');
  // The request is refused, so the toast appears and the box must stay unticked.
  await waitFor(() => expect(toasts()).toEqual(['device-calendar-permission-denied']));
  expect(isShown()).toBe('false');
  // hasPermission still answers false, so the tick below can only come from the answer to this
  // request.
  device.askForPermission.mockResolvedValue(true);
  await press('تقويم الجهاز');
  await waitFor(() => expect(isShown()).toBe('true'));
});

it('reports the link once the server confirms it, not when Google’s page has opened', async () => {
  google.status.mockResolvedValue({ connected: false });
  const { press } = await show('section');
  await press('ربط تقويم Google');
  // The first call comes from showing the section, the second from checking the link after the
  // browser has returned. That check still finds no link, so no success may be reported.
  await waitFor(() => expect(google.status).toHaveBeenCalledTimes(2));
  expect(toasts()).toEqual([]);
  // Only the server's answer changes here; the browser returns the same result as before.
  google.status.mockResolvedValue(linked);
  await press('ربط تقويم Google');
  await waitFor(() => expect(toasts()).toEqual(['google-calendar-connected']));
  await waitFor(() => expect(screen.queryByText('ربط تقويم Google')).toBeNull());
});

it('reports that the server cannot be reached', async () => {
  google.status.mockResolvedValue({ connected: false });
  google.getConnectUrl.mockRejectedValue(new Error('Failed to fetch'));
  const { press } = await show('section');
  await press('ربط تقويم Google');
  await waitFor(() => expect(toasts()).toEqual(['google-calendar-connect-error']));
  // The address is fetched before the browser opens, so a failed fetch must leave it closed.
  expect(open).not.toHaveBeenCalled();
});

it('disconnects only after a confirmation, and never without a network', async () => {
  const { user, press } = await show('section');
  const disconnect = async () => {
    await user.click(await screen.findByTestId('external-calendars-options'));
    await press('فصل تقويم Google الخاص بي');
  };
  const question = 'فصل ارتباط تقاويم Google الخاصّة بك';
  // Three attempts follow: one cancelled, one offline and one confirmed. Only the last may reach
  // the server.
  await disconnect();
  await answer(user, question, 'إلغاء');
  act(() => isOfflineModeForced$.set(true));
  await disconnect();
  // Offline, a request to reconnect takes the place of the question, so there is nothing to
  // confirm.
  await answer(user, 'يُرجى إعادة الاتصال بالإنترنت', 'حسنًا');
  // Covers both attempts above, as the mock has not been cleared between them.
  expect(google.disconnect).not.toHaveBeenCalled();

  act(() => isOfflineModeForced$.set(false));
  await disconnect();
  await answer(user, question, 'فصل الارتباط بتقويم Google');
  // A single toast also shows that the first two attempts reported nothing.
  await waitFor(() => expect(toasts()).toEqual(['google-calendar-disconnected']));
});

it('warns on the pill when the link is lost, and reconnects', async () => {
  // The account still counts as connected; only needsReauth tells that the link is lost.
  google.status.mockResolvedValue({ ...linked, needsReauth: true });
  const { user, press } = await show('pill');
  await screen.findByTestId('external-calendars-reconnect-warning');
  // The warning is part of the button's accessible name, so it does not depend on seeing the icon.
  await user.click(screen.getByRole('button', { name: 'تقاويمي الخارجية (يتطلب إعادة الربط)' }));
  await press('إعادة الاتصال');
  // The menu item pressed above has the same text as this button, but it only opens the dialog;
  // the browser opens after this answer.
  await answer(user, 'فُقد الارتباط بتقويم Google الخاص بك', 'إعادة الاتصال');
  await waitFor(() => expect(open).toHaveBeenCalledWith('https://google.test'));
});

it('saves the sharing settings, and tracks only changes', async () => {
  isMemberSchedulesEnabled$.set(true);
  const { user, press } = await show('section');
  const openDialog = async () => {
    await user.click(await screen.findByTestId('external-calendars-options'));
    await press('تعديل إعدادات المشاركة');
    return within(await screen.findByRole('dialog'));
  };
  const HOURS = 'مشاركة أوقات دوامي مع العيادات الأخرى التي أعمل فيها';
  // The form closes itself after saving, so the closed dialog is the sign that the sync may
  // follow.
  const save = async (dialog: ReturnType<typeof within>) => {
    await user.click(dialog.getByTestId('form-save'));
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
    await clinic.sync();
  };
  const dialog = await openDialog();
  // No row in member_availability_sharing has been inserted, so a missing row counts as sharing.
  expect(dialog.getByRole('checkbox', { name: HOURS }).getAttribute('aria-checked')).toBe('true');
  await user.click(dialog.getByRole('checkbox', { name: 'العائلة' }));
  // A row that says the same as before leaves what was ticked.
  await clinic.sync();
  await save(dialog);
  const shared = await clinic.db
    .selectFrom('user_external_calendars')
    .where('user_id', '=', 'rana')
    .where('visibility', '=', 'team')
    .select('id')
    .orderBy('id')
    .execute();
  // 'family' has joined 'main', 'nameless' is still private, and 'lectures' is left out because it
  // belongs to 'samer'.
  expect(shared.map(({ id }) => id)).toEqual(['family', 'main']);
  // A calendar changed but the working hours did not, so saving must not track a change of
  // schedule sharing.
  expect(clinic.track).not.toHaveBeenCalled();

  // The first dialog has been removed, so its queries cannot be used again.
  const again = await openDialog();
  await user.click(again.getByRole('checkbox', { name: HOURS }));
  await save(again);
  expect(clinic.track).toHaveBeenCalledWith('schedule:sharing_changed', { enabled: false });
  // Switching off is stored as a row with 0, since having no row would mean on.
  expect(await clinic.db.selectFrom('member_availability_sharing').select('enabled').execute()).toEqual([
    { enabled: 0 },
  ]);
});
