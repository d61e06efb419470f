/*
 * Drives the screen of operators through its visible controls, with mocks in place of the server.
 * `server.admins` is the state behind the list: a test changes it to play another owner, and the
 * screen learns of that with its next request. The mocked changes just record their calls and
 * never alter that state. Each test begins with `show`, which renders the screen for a chosen
 * viewer and returns the helpers for menus, sections and focus.
 */
import {
  PlatformPermissionChecker,
  type PlatformPermissionOverride,
  type PlatformRole,
  resolvePlatformPermissions,
} from '@quorvelane/domain/platformPermissions';
import type { AdminCandidate, PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import { focusManager, onlineManager } from '@tanstack/react-query';
import { act, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dismissQuestions } from '#/device/alert/questions';
import { PlatformPermissionCheckerContext } from '#/library/permissions/platformPermissionChecker';
import { session$ } from '#/library/session/state';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { SuperadminAdmins } from './SuperadminAdmins';

// Vitest lifts this above the imports, so the screen's modules load the test's list in place of
// the library's.
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

/** The server's side, as far as these screens see it. */
const server = vi.hoisted(() => ({
  admins: [] as PlatformAdmin[],
  candidates: [] as AdminCandidate[],
  list: vi.fn(),
  searchCandidates: vi.fn(),
  setRoles: vi.fn(),
  setOverride: vi.fn(),
  clearOverride: vi.fn(),
}));
// Lifted above the imports as well, which is why `server` comes from `vi.hoisted`: an ordinary
// constant would not be initialised yet when the factory reads it.
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    platform: {
      admins: {
        list: { query: server.list },
        searchCandidates: { query: server.searchCandidates },
        setRoles: { mutate: server.setRoles },
        setOverride: { mutate: server.setOverride },
        clearOverride: { mutate: server.clearOverride },
      },
    },
  },
}));

const admin = (
  userId: string,
  firstName: string | null,
  roles: PlatformRole[],
  overrides: PlatformPermissionOverride[] = [],
): PlatformAdmin => ({ userId, firstName, lastName: null, email: `${userId}@example.com`, roles, overrides });

/**
 * Drops the `=` padding, which the parts of a JWT don't have.
 */
const encode = (part: object) => btoa(JSON.stringify(part)).replace(/=+$/, '');
/** A session whose second factor was shown just now. */
const signIn = () => {
  // JWT times are in whole seconds, while `Date.now()` gives milliseconds: 5900 becomes 5.
  const amr = [{ method: 'totp', timestamp: Math.floor(Date.now() / 1000) }];
  // The claims sit in the middle part. The user id is the same `nader` that `show` passes to the
  // contexts, so that session and viewer agree.
  session$.set({ access_token: `${encode({})}.${encode({ aal: 'aal2', amr })}.x`, user: { id: 'nader' } } as never);
};

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // The viewer, a second owner, and a supporter with one exception to her role. The order counts:
  // a test replaces `maram` by her index, 2.
  server.admins = [
    admin('nader', 'نادر', ['superadmin_owner']),
    admin('adam', 'آدم', ['superadmin_owner']),
    admin('maram', 'مرام', ['superadmin_support'], [{ on: 'users', action: 'ban', effect: 'allow' }]),
  ];
  server.candidates = [{ userId: 'huda', firstName: null, lastName: null, email: 'huda@example.com' }];
  // Each answer is a copy, as from a real server. Otherwise a later change of `server.admins`
  // could reach rows that the screen already holds, without any request.
  server.list.mockReset().mockImplementation(async () => ({ data: structuredClone(server.admins) }));
  server.searchCandidates.mockReset().mockImplementation(async () => ({ data: server.candidates }));
  // Changes succeed unless a test says otherwise. The reset also drops a one-time refusal that an
  // earlier test left unused.
  for (const change of [server.setRoles, server.setOverride, server.clearOverride]) {
    change.mockReset().mockResolvedValue(undefined);
  }
  clinic = await openTestClinic();
  signIn();
});
afterEach(async () => {
  await clinic.close();
  // The managers of TanStack Query are shared by the whole module, so a test that went offline
  // would leave the next ones offline too.
  onlineManager.setOnline(true);
  dismissQuestions();
  session$.set(null);
});

/**
 * `roles` and `overrides` describe the viewer, not an operator in the list, where `nader` stays an
 * owner. The permissions are resolved by the domain's own function, so the tests follow its real
 * rules.
 */
const show = async (roles: PlatformRole[] = ['superadmin_owner'], overrides: PlatformPermissionOverride[] = []) => {
  const { resolved } = resolvePlatformPermissions({ roles, overrides });
  const checker = new PlatformPermissionChecker({ userId: 'nader', roles, resolved });
  await clinic.show(
    <UserProvider value={{ userId: 'nader' } as UserContextValue}>
      <PlatformPermissionCheckerContext value={checker}>
        <SuperadminAdmins />
      </PlatformPermissionCheckerContext>
    </UserProvider>,
  );
  // Waits for the first answer. A test that changes `server.admins` before calling `show` must
  // therefore keep `maram` in it.
  await screen.findByTestId('admin-row-maram');
  // A layer that leaves takes presses from the page until its animation has ended: it never does here.
  const user = userEvent.setup({ pointerEventsCheck: 0 });
  return {
    user,
    choose: async (userId: string, action: string) => {
      await user.click(screen.getByTestId(`admin-menu-${userId}`));
      // The entries appear only after the menu has opened, hence the waiting lookup.
      await user.click(await screen.findByTestId(`admin-menu-${userId}-${action}`));
    },
    openGroup: async (group: string) => user.click(await screen.findByTestId(`editable-accordion-toggle-${group}`)),
    /** This owner comes back to the window, after another one has changed something. */
    comeBack: () =>
      act(async () => {
        // Going through `false` makes this a real return to the window, on which TanStack Query
        // can refetch.
        focusManager.setFocused(false);
        focusManager.setFocused(true);
      }),
  };
};
/**
 * Looks the box up anew at each call, so that assertions see the current element after a redraw.
 */
const box = (key: string) => screen.findByTestId(`platform-perm-${key}`);
const question = () => screen.findByTestId('question-dialog');

it('shows the operators without any controls to somebody who may only read them', async () => {
  await show(['superadmin_support'], [{ on: 'admins', action: 'read', effect: 'allow' }]);
  expect(screen.getByTestId('admin-row-maram').textContent).toContain('صلاحيّة إضافيّة ممنوحة');
  // The pattern covers the menus of the rows and both forms of the button that adds an operator.
  expect(screen.queryAllByTestId(/^admin-menu|^promote-admin/)).toEqual([]);
});

// Columns: the wording for the title, the operator, the menu entry, and the reason expected in the
// dialog. The viewer is `nader`, so the first case concerns himself.
it.each([
  ['change their own roles', 'nader', 'roles', /أنت/],
  ['remove another owner', 'adam', 'remove', /مالك للمنصّة/],
])('says why an owner can’t %s', async (_what, userId, action, reason) => {
  const { choose } = await show();
  await choose(userId, action);
  within(await question()).getByText(reason);
  expect(server.setRoles).not.toHaveBeenCalled();
});

it('sends what was changed here in its order, and leaves alone what another owner changed meanwhile', async () => {
  const { user, choose, openGroup, comeBack } = await show();
  await choose('maram', 'permissions');
  await openGroup('clinics');
  await openGroup('platform');
  const submit = screen.getByTestId('platform-permissions-submit');
  await user.click(await box('insights.view'));
  // The second click undoes the first. Nothing is left to send, so the button is disabled again
  // although boxes were clicked.
  await user.click(await box('insights.view'));
  expect(submit.getAttribute('aria-disabled')).toBe('true');
  await user.click(await box('insights.view'));
  await user.click(await box('users.update'));
  // Another owner withdraws the right to ban.
  server.admins = [admin('maram', 'مرام', ['superadmin_support'])];
  await comeBack();
  // This box wasn't touched here, so it follows the reloaded list. Waiting for it ensures that the
  // save starts from the new state.
  await waitFor(async () => expect((await box('users.ban')).getAttribute('aria-checked')).toBe('false'));
  // The spaces around the reason must be gone from what is sent.
  await user.type(screen.getByTestId('platform-permissions-reason'), ' مناوبة ');
  await user.click(submit);
  await waitFor(() => expect(server.setOverride).toHaveBeenCalledTimes(2));
  const change = { userId: 'maram', reason: 'مناوبة' };
  // `users.update` was clicked last but goes first: the plan sets the order, not the clicks.
  // `users.ban` is missing, since another owner changed it and nobody touched it here.
  expect(server.setOverride.mock.calls).toEqual([
    [{ ...change, permission: { on: 'users', action: 'update' }, effect: 'deny' }],
    [{ ...change, permission: { on: 'insights', action: 'view' }, effect: 'allow' }],
  ]);
  expect(server.clearOverride).not.toHaveBeenCalled();
});

it('clears an exception that matches the role again, and stops at the first refusal', async () => {
  const { user, choose, openGroup } = await show();
  await choose('maram', 'permissions');
  await openGroup('clinics');
  // The exception allows this, the role doesn't. Switching it off brings back the role's own
  // answer, so the exception is to be cleared, not replaced by a denial.
  await user.click(await box('users.ban'));
  await user.click(await box('users.create'));
  await user.click(await box('passwords.reset'));
  server.setOverride.mockRejectedValueOnce(new Error('لا يمكن تغيير هذه الصلاحية'));
  await user.click(screen.getByTestId('platform-permissions-submit'));
  await screen.findByText('لا يمكن تغيير هذه الصلاحية');
  // The first of the three changes was refused, so the other two were not tried.
  expect([server.setOverride.mock.calls.length, server.clearOverride.mock.calls.length]).toEqual([1, 0]);
  await user.click(screen.getByTestId('platform-permissions-submit'));
  // One refused call and two from the second attempt make 3.
  await waitFor(() => expect(server.setOverride).toHaveBeenCalledTimes(3));
  // No reason was typed, so the default text for clearing is sent.
  expect(server.clearOverride).toHaveBeenCalledExactlyOnceWith({
    userId: 'maram',
    permission: { on: 'users', action: 'ban' },
    reason: 'مواءمة الصلاحية مع الدور',
  });
});

// This viewer may change operators, but has neither `users.create` nor `users.ban`. The first is
// off for `maram` and therefore locked. The second is on, so it can be withdrawn, and locks as
// soon as it is off.
it('lets operators withdraw permissions that they lack themselves, but not grant them', async () => {
  const { user, choose, openGroup } = await show(
    ['superadmin_support'],
    ['read', 'grant'].map((action) => ({ on: 'admins', action, effect: 'allow' })),
  );
  await choose('maram', 'permissions');
  await openGroup('clinics');
  expect((await box('users.create')).getAttribute('aria-disabled')).toBe('true');
  const ban = await box('users.ban');
  await user.click(ban);
  await waitFor(async () => expect((await box('users.ban')).getAttribute('aria-checked')).toBe('false'));
  expect((await box('users.ban')).getAttribute('aria-disabled')).toBe('true');
});

it('sends the roles that were changed here with those that another owner gave meanwhile', async () => {
  const { user, choose, comeBack } = await show();
  await choose('maram', 'roles');
  await user.click(await screen.findByTestId('admin-role-superadmin_support'));
  // The other owner adds the reseller role while support is being unticked here. Both changes must
  // survive: support and reseller, less support, leaves reseller.
  server.admins = [admin('maram', 'مرام', ['superadmin_support', 'superadmin_reseller'])];
  await comeBack();
  await waitFor(() =>
    expect(screen.getByTestId('admin-role-superadmin_reseller').getAttribute('aria-checked')).toBe('true'),
  );
  // Without a reason the form refuses by itself. The single call expected at the end also proves
  // that this press sent nothing.
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('اذكر سبب التغيير');
  await user.type(screen.getByTestId('admin-roles-reason'), 'انتقل إلى المبيعات');
  await user.click(screen.getByTestId('form-submit'));
  await waitFor(() =>
    expect(server.setRoles).toHaveBeenCalledExactlyOnceWith({
      userId: 'maram',
      roles: ['superadmin_reseller'],
      reason: 'انتقل إلى المبيعات',
    }),
  );
});

it('does not give back a role that another owner withdraws while this window stays in front', async () => {
  server.admins[2] = admin('maram', 'مرام', ['superadmin_reseller']);
  const { user, choose } = await show();
  await choose('maram', 'roles');
  await user.click(await screen.findByTestId('admin-role-superadmin_support'));
  await user.type(screen.getByTestId('admin-roles-reason'), 'انتقل إلى الدعم');
  // There is no `comeBack` here, so the screen still shows the reseller role. Only roles read
  // afresh while saving can give the expected result; the shown ones would send reseller along
  // with support.
  server.admins[2] = admin('maram', 'مرام', ['superadmin_support']);
  await user.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(server.setRoles).toHaveBeenCalledOnce());
  expect(server.setRoles.mock.calls[0]?.[0].roles).toEqual(['superadmin_support']);
});

it('does not retry a removal that failed without a network once that is back', async () => {
  const { user, choose } = await show();
  onlineManager.setOnline(false);
  server.setRoles.mockRejectedValueOnce(new Error('لا يوجد اتصال بالخادم.'));
  await choose('maram', 'remove');
  await user.click(within(await question()).getByRole('button', { name: 'إزالة' }));
  await screen.findByText('لا يوجد اتصال بالخادم.');
  // TanStack Query resumes paused changes when the network returns, so a second call would show up
  // in the count below.
  await act(async () => onlineManager.setOnline(true));
  // Removing an operator means setting an empty list of roles; there is no separate request for
  // it.
  expect(server.setRoles).toHaveBeenCalledExactlyOnceWith({
    userId: 'maram',
    roles: [],
    reason: 'إزالة من مشرفي المنصّة',
  });
});

it('searches once after the typing has paused, and says why the server refuses a new operator', async () => {
  const { user } = await show();
  await user.click(screen.getByTestId('promote-admin-fab'));
  await user.type(await screen.findByTestId('admin-candidate-search'), 'huda');
  await user.click(await screen.findByTestId('admin-candidate-huda'));
  // Four letters were typed, yet there is one request with the whole word, and none for `h`, `hu`
  // or `hud`.
  expect(server.searchCandidates).toHaveBeenCalledExactlyOnceWith({ term: 'huda' });
  await user.type(screen.getByTestId('promote-admin-reason'), 'زميلة جديدة');
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('اختر دورًا واحدًا على الأقلّ');
  expect(server.setRoles).not.toHaveBeenCalled();

  await user.click(screen.getByTestId('promote-role-superadmin_support'));
  // Refuses once. The form keeps its entries, so the next press sends the same change and
  // succeeds, which makes two calls.
  server.setRoles.mockRejectedValueOnce(new Error('التحقق بخطوتين غير مفعّل في هذا الحساب.'));
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('التحقق بخطوتين غير مفعّل في هذا الحساب.');
  await user.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(server.setRoles).toHaveBeenCalledTimes(2));
  expect(server.setRoles).toHaveBeenLastCalledWith({
    userId: 'huda',
    roles: ['superadmin_support'],
    reason: 'زميلة جديدة',
  });
  await user.click(screen.getByTestId('promote-admin-fab'));
  // Opening the form again starts with an empty search, not with the one that led to `huda`.
  expect((await screen.findByTestId('admin-candidate-search')).getAttribute('value')).toBe('');
});
