/*
 * Renders the list of a clinic's members against a test database and drives it like a user: open a
 * member's menu, choose an action, answer the question that follows. Only the tRPC calls are
 * faked, so expectations fall on the texts shown, the toasts and the arguments of those calls.
 * Each test starts from the same six members with rana as the viewer, and varies the viewer's
 * rights through the permission checker that it hands to `show`. Extra rows have to be inserted
 * before `show`, which renders the list and returns the means to act on it.
 */
import { screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { dismissQuestions, questions$ } from '#/device/alert/questions';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { ConnectivityProviderBridge } from '#/library/permissions/ConnectivityProviderBridge';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { permissionCheckerOf } from '#test/permissionCheckerOf';
import { Members } from './Members';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
/**
 * `vi.mock` is moved above the imports, so its factory can use these functions only because
 * `vi.hoisted` is moved up as well.
 */
const server = vi.hoisted(() => ({ setMemberDisabled: vi.fn(), setRoles: vi.fn(), countInvites: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    teamMembers: { setMemberDisabled: { mutate: server.setMemberDisabled }, setRoles: { mutate: server.setRoles } },
    invite: { pendingCountForMember: { query: server.countInvites } },
  },
}));

/**
 * `TRPCClientError` copies `data` from the `error` inside `result`, so a caller can read the
 * fields given here as in an answer from the server. An error made without `result`, as for a
 * failed fetch, has no `data`.
 */
const refusal = (data: object, message = '') =>
  new TRPCClientError(message, { result: { error: { code: -32600, message, data } as never } });

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // The reset also drops one-time answers that a test queued but didn't use up. It has to come
  // before the default answer, which it would otherwise remove.
  for (const call of Object.values(server)) call.mockReset().mockResolvedValue(undefined);
  // Disabling reads `count` from the answer. With `undefined` that would throw, and the number
  // would silently come from the device instead.
  server.countInvites.mockResolvedValue({ count: 0 });
  clinic = await openTestClinic();
  // The ids return in the test ids of the rows, as membership ids in calls and as user ids in
  // invitations. The roles are chosen for the rules below: sami has the role that can't be taken
  // away, huda the one that can be exchanged, adam is a second owner, and yara, with the id
  // "left", is disabled already.
  await addMember(clinic.db, { id: 'rana', first_name: 'رنا', roles: ['owner', 'doctor'] });
  await addMember(clinic.db, { id: 'sami', first_name: 'سامر', roles: ['doctor'] });
  await addMember(clinic.db, { id: 'huda', first_name: 'هدى', roles: ['assistant'] });
  await addMember(clinic.db, { id: 'adam', first_name: 'آدم', roles: ['owner'] });
  await addMember(clinic.db, { id: 'left', first_name: 'يارا', roles: ['assistant'], disabled_at: '2026-01-01' });
  await addMember(clinic.db, { id: 'nameless', first_name: null });
});
// Toasts, questions and the forced offline mode live in modules rather than in the rendered tree,
// so they would leak into the next test.
afterEach(async () => {
  toasts$.set([]);
  dismissQuestions();
  isOfflineModeForced$.set(false);
  await clinic.close();
});

/**
 * The viewer's id stays "rana" whatever the checker says. A test can therefore make her an
 * administrator without touching her row, which still lists her as owner and doctor.
 */
const show = async (checker = permissionCheckerOf(['owner', 'doctor'])) => {
  await clinic.show(
    <UserProvider value={{ userId: 'rana' } as UserContextValue}>
      <PermissionCheckerContext value={checker}>
        <ConnectivityProviderBridge>
          <AbilityCheckerProvider>
            <Members />
          </AbilityCheckerProvider>
        </ConnectivityProviderBridge>
      </PermissionCheckerContext>
    </UserProvider>,
  );
  // `choose` looks for the menu button without waiting, so the rows have to be there before this
  // function returns.
  await screen.findByTestId('member-rana');
  // A closing layer catches presses until its animation has ended, which never happens here.
  const user = userEvent.setup({ pointerEventsCheck: 0 });
  return {
    user,
    // The item is awaited, unlike the button, because it appears only once the menu has opened.
    choose: async (member: string, action: string) => {
      await user.click(screen.getByTestId(`member-menu-${member}`));
      await user.click(await screen.findByTestId(`member-menu-${member}-${action}`));
    },
  };
};
/**
 * Waits for the dialog, since disabling reads counts before it asks.
 */
const question = () => screen.findByTestId('question-dialog');
const answer = async (user: { click: (button: Element) => Promise<void> }, name: string) =>
  user.click(within(await question()).getByRole('button', { name }));

// Two of the three overrides must leave no trace. The stranger is no member, so there are still
// six rows, and adam's refusal isn't in force for an owner. Only huda's extra permission is shown.
it('lists the viewer first and who has no name last, each with roles and with the permissions that differ', async () => {
  for (const user_id of ['huda', 'stranger']) {
    const override = {
      id: user_id,
      user_id,
      organization_id: 'clinic',
      on: 'insights',
      action: 'view',
      effect: 'allow',
    };
    await clinic.insert('permission_overrides', override);
  }
  const denied = { organization_id: 'clinic', on: 'insights', action: 'view', effect: 'deny' };
  // From before he became an owner.
  await clinic.insert('permission_overrides', { ...denied, id: 'adam', user_id: 'adam' });
  await show();
  // The menu buttons have test ids that begin with "member-" too, and the lookahead keeps them out
  // of the rows.
  const rows = screen.getAllByTestId(/^member-(?!menu)/).map(({ textContent }) => textContent);
  expect(rows).toHaveLength(6);
  expect(rows[0]).toContain('طبيب / مالك');
  expect(rows.at(-1)).toContain('مجهول الاسم');
  expect(screen.getByTestId('member-left').textContent).toContain('معطَّل');
  expect(screen.getAllByText('صلاحيّة إضافيّة ممنوحة')).toHaveLength(1);
  expect(screen.getByTestId('member-huda').textContent).toContain('صلاحيّة إضافيّة ممنوحة');
  expect(screen.queryByText('صلاحيّة افتراضيّة محذوفة')).toBeNull();
});

/**
 * By default an invitation that counts for huda: pending, in this clinic and far from expiry. A
 * test spoils one of these conditions at a time through `row`.
 */
const invitation = (id: string, row: object = {}) =>
  clinic.insert('user_organization_invites', {
    id,
    organization_id: 'clinic',
    inviter_user_id: 'huda',
    status: 'pending',
    expires_at: '2999-01-01T00:00:00.000Z',
    ...row,
  });

// The last column is compared with the end of the message, so the case "none" also proves that no
// sentence about invitations follows. The device holds two countable invitations in all three
// cases; the number 2 may appear only when the server's answer fails.
it.each<[string, () => void, string]>([
  ['none', () => {}, 'بعد التعطيل.'],
  [
    'one',
    () => server.countInvites.mockResolvedValue({ count: 1 }),
    'بعد التعطيل. وستُغلق الدعوة التي أرسلها أو حدّد صلاحياتها وما زالت قيد الانتظار.',
  ],
  [
    'as many as the device knows, without the server',
    () => server.countInvites.mockRejectedValue(new Error('away')),
    'بعد التعطيل. وستُغلق الدعوات (2) التي أرسلها أو حدّد صلاحياتها وما زالت قيد الانتظار.',
  ],
])('says how many invitations will be closed with a member: %s', async (_name, prepare, end) => {
  prepare();
  await invitation('one');
  await invitation('two');
  // This one and the next two each miss one condition of the count on the device: the expiry, the
  // status and the clinic. If one of them slipped through, the last case would say 3.
  await invitation('expired', { expires_at: '2020-01-01T00:00:00.000Z' });
  await invitation('answered', { status: 'accepted' });
  await invitation('elsewhere', { organization_id: 'other' });
  const { choose } = await show();
  await choose('huda', 'disable');
  expect(
    within(await question())
      .getByText(/^لن يتمكن "هدى"/)
      .textContent?.endsWith(end),
  ).toBe(true);
});

// The server's answer is held back, so the first choice is still waiting for it when the second
// comes. Without the guard in `askToDisable`, both would go on to ask.
it('asks only once about a member if that is chosen again before the question has come', async () => {
  let answerCount = (_: { count: number }) => {};
  // A promise runs its function at once, so `answerCount` is already the real `resolve` when the
  // test calls it.
  server.countInvites.mockReturnValue(new Promise((resolve) => (answerCount = resolve)));
  const { choose } = await show();
  await choose('huda', 'disable');
  await choose('huda', 'disable');
  answerCount({ count: 0 });
  await question();
  expect(questions$.peek()).toHaveLength(1);
});

it('tells of a doctor’s coming appointments, and what the clinic owes them, before disabling them', async () => {
  // An hour from now, so that the visits are still to come whenever the test runs.
  const soon = new Date(Date.now() + 3_600_000).toISOString();
  const visit = { starts_at: soon, ends_at: soon, status: 'scheduled', assigned_organization_member_id: 'sami' };
  // Only a1 and a2 count, which gives the 2 in the message. "over" keeps its end in an hour, so
  // its start alone rules it out; "off" is cancelled and "hers" belongs to rana.
  await clinic.insert(
    'patient_appointments',
    { ...visit, id: 'a1' },
    { ...visit, id: 'a2' },
    { ...visit, id: 'over', starts_at: '2026-01-01' },
    { ...visit, id: 'off', status: 'cancelled' },
    { ...visit, id: 'hers', assigned_organization_member_id: 'rana' },
  );
  // The share is reckoned from what the patient has paid and not from the price: half of 500 is
  // 250, where half of 1000 would be 500. Nothing has been paid out to sami, so the whole 250 is
  // still owed.
  await clinic.insert('treatments', {
    id: 'crown',
    amount: 1000,
    currency: 'USD',
    assigned_organization_member_id: 'sami',
    assigned_organization_member_profit_share: 0.5,
  });
  const paid = { kind: 'paid_by_patient_to_organization', amount: 500, currency: 'USD', paid_at: '2026-01-01' };
  await clinic.insert('transactions', { ...paid, id: 'paid', treatment_id: 'crown' });
  const { user, choose } = await show();
  await choose('sami', 'disable');
  await screen.findByText(/مواعيده القادمة \(2\) تبقى في التقويم.*ما زال له عند العيادة 250/);
  await answer(user, 'تعطيل "سامر"');
  // The toast with a button comes only after the server has accepted, and only because there are
  // visits to take over.
  await waitFor(() => expect(toasts$.get()).toMatchObject([{ action: { label: 'إظهار' } }]));
});

// The refusal is queued for one call, so the second attempt gets the default answer and succeeds.
// The test never changes the rows in the database; the new status of huda, and later of yara, can
// only come from what the hook remembers.
it('shows a member as disabled before the row is synced, and only the reason when the server refuses', async () => {
  const { user, choose } = await show();
  server.setMemberDisabled.mockRejectedValueOnce(
    refusal({ isUserFacing: true }, 'لا يمكن تعطيل المالك الوحيد للعيادة.'),
  );
  await choose('huda', 'disable');
  await answer(user, 'تعطيل "هدى"');
  await waitFor(() =>
    expect(toasts$.get()).toMatchObject([{ text: 'لا يمكن تعطيل المالك الوحيد للعيادة.', tone: 'error' }]),
  );
  expect(screen.getByTestId('member-huda').textContent).not.toContain('معطَّل');

  await choose('huda', 'disable');
  await answer(user, 'تعطيل "هدى"');
  await waitFor(() => expect(screen.getByTestId('member-huda').textContent).toContain('معطَّل'));
  expect(server.setMemberDisabled).toHaveBeenLastCalledWith({
    organizationId: 'clinic',
    membershipId: 'huda',
    disabled: true,
  });

  await choose('left', 'enable');
  await answer(user, 'تفعيل "يارا"');
  await waitFor(() => expect(screen.getByTestId('member-left').textContent).not.toContain('معطَّل'));
});

// The question appears here only to give the reason. `getByText` throws when the text is missing,
// so it serves as the assertion.
it.each<[string, string, string, string]>([
  ['disable oneself', 'rana', 'disable', 'لا يمكنك تعطيل عضويتك في العيادة.'],
  ['change the roles of a disabled member', 'left', 'roles', 'لا يمكن تعديل دور عضو معطَّل.'],
  ['disable an owner as an administrator', 'adam', 'disable', 'تعطيل المالك وتفعيله متاحان لمالك آخر فقط.'],
])('says why it is impossible to %s', async (_name, member, action, reason) => {
  // An administrator is needed for adam alone, since another owner could disable him. The other
  // two refusals hold even for an owner.
  const { choose } = await show(permissionCheckerOf(member === 'adam' ? ['admin'] : ['owner']));
  await choose(member, action);
  within(await question()).getByText(reason);
});

// The second argument takes single permissions away from the role. `getByRole` fails on more than
// one button, so the dialog must offer nothing but closing it.
it('explains to members who may only read the team why they can change nobody', async () => {
  const { choose } = await show(permissionCheckerOf(['admin'], ['team_members.write', 'team_members.delete']));
  for (const action of ['roles', 'permissions', 'disable']) {
    await choose('huda', action);
    const dialog = await question();
    within(dialog).getByText(/^ليس لديك صلاحية لتنفيذ/);
    within(dialog).getByRole('button').click();
    // The next round would otherwise find the dialog of the previous action and check the wrong
    // one.
    await waitFor(() => expect(screen.queryByTestId('question-dialog')).toBeNull());
  }
});

// Roles and permissions must be stopped here as well, before their editors open. The pattern takes
// both grammatical forms in which the texts name the connection.
it('says that a change needs a connection as soon as it is chosen', async () => {
  isOfflineModeForced$.set(true);
  const { user, choose } = await show();
  for (const action of ['roles', 'permissions', 'disable']) {
    await choose('huda', action);
    within(await question()).getByText(/الاتصال بالإنترنت|اتصالاً بالإنترنت/);
    await answer(user, 'حسناً');
    await waitFor(() => expect(screen.queryByTestId('question-dialog')).toBeNull());
  }
});

/**
 * A tile counts as fixed whether it is marked by `aria-disabled` or is a button that is really
 * disabled.
 */
const tiles = () =>
  screen.getAllByRole('checkbox').map((tile) => ({
    role: tile.getAttribute('data-testid')?.replace('role-', ''),
    isTicked: tile.getAttribute('aria-checked') === 'true',
    isFixed: tile.getAttribute('aria-disabled') === 'true' || (tile as HTMLButtonElement).disabled === true,
  }));
const save = () => screen.getByTestId('form-submit');
const isSaveable = () => save().getAttribute('aria-disabled') !== 'true';

it('keeps the role of a doctor, and refuses impossible combinations', async () => {
  const { user, choose } = await show();
  await choose('sami', 'roles');
  await screen.findByText('دور أساسي — لا يمكن إلغاؤه.');
  // Compares the whole list, which also shows that a doctor isn't offered the role of an
  // assistant.
  expect(tiles()).toEqual([
    { role: 'doctor', isTicked: true, isFixed: true },
    { role: 'owner', isTicked: false, isFixed: false },
    { role: 'admin', isTicked: false, isFixed: false },
  ]);
  // Ticking the owner asks first, and the tile stays empty after a cancellation.
  await user.click(screen.getByTestId('role-owner'));
  await answer(user, 'إلغاء');
  expect(tiles()[1]).toMatchObject({ isTicked: false });
  await user.click(screen.getByTestId('role-owner'));
  await answer(user, 'ترقية إلى مالك');
  // Owner and administrator can both be ticked, but saving them together is refused on the device.
  // That the server is called just once in the end proves that this attempt never reached it.
  await user.click(screen.getByTestId('role-admin'));
  await user.click(save());
  await screen.findByText('هذا الدور غير متاح.');

  // Taking the tick away again needs no question, unlike setting it.
  await user.click(screen.getByTestId('role-owner'));
  await user.click(save());
  await waitFor(() => expect(server.setRoles).toHaveBeenCalledOnce());
  expect(server.setRoles).toHaveBeenCalledWith({
    organizationId: 'clinic',
    membershipId: 'sami',
    roles: ['doctor', 'admin'],
  });
  await waitFor(() => expect(screen.queryByTestId('change-role')).toBeNull());
});

it('gives an assistant one role at a time, and explains refusals and a lost connection', async () => {
  const { user, choose } = await show();
  await choose('huda', 'roles');
  await user.click(await screen.findByTestId('role-admin'));
  // The tick has moved from assistant to administrator, where the tiles of a doctor add up.
  expect(tiles().filter(({ isTicked }) => isTicked)).toMatchObject([{ role: 'admin' }]);
  // Three failures in turn: a reason with a text of its own, a reason that the app doesn't know
  // and so explains in general words, and a lost connection. The form has to stay usable after
  // each, hence three calls.
  server.setRoles.mockRejectedValueOnce(refusal({ code: 'CONFLICT', roleChangeReason: 'MEMBER_INACTIVE' }));
  await user.click(save());
  await screen.findByText('لا يمكن تعديل دور عضو معطَّل.');
  server.setRoles.mockRejectedValueOnce(refusal({ code: 'CONFLICT', roleChangeReason: 'NEWER_REASON' }));
  await user.click(save());
  await screen.findByText('حدث خطأ غير متوقع أثناء حفظ الصلاحيات. حاول مرة أخرى.');
  server.setRoles.mockRejectedValueOnce(new TRPCClientError('Failed to fetch'));
  await user.click(save());
  await screen.findByText('يلزم الاتصال بالإنترنت لتعديل دور العضو. حاول مرة أخرى عند عودة الاتصال.');
  expect(server.setRoles).toHaveBeenCalledTimes(3);

  // Assistant is the role that huda has already, so there is nothing to save. Pressing it once
  // more mustn't make the form saveable either.
  await user.click(screen.getByTestId('role-assistant'));
  expect(isSaveable()).toBe(false);
  await user.click(screen.getByTestId('role-assistant'));
  expect(isSaveable()).toBe(false);
});

// One withheld permission is announced as two, because deleting falls away with writing. The
// notice disappears for an owner, to whom overrides don't apply.
it('says before saving which permissions of the new role the member will lack', async () => {
  const withheld = { user_id: 'huda', organization_id: 'clinic', on: 'own_transactions', effect: 'deny' };
  await clinic.insert('permission_overrides', { id: 'write', ...withheld, action: 'write' });
  const { user, choose } = await show();
  await choose('huda', 'roles');
  await user.click(await screen.findByTestId('role-admin'));
  // The permission to delete depends on it.
  expect(within(screen.getByTestId('kept-rights')).getByText('صلاحيّتان افتراضيّتان محذوفتان')).toBeTruthy();
  await user.click(screen.getByTestId('role-owner'));
  await answer(user, 'ترقية إلى مالك');
  expect(screen.queryByTestId('kept-rights')).toBeNull();
});

// The third column holds the arguments of `permissionCheckerOf`: the roles, then the permissions
// taken away from them.
it.each<[string, string, Parameters<typeof permissionCheckerOf>, string]>([
  ['their own', 'rana', [['owner']], 'لا يمكنك تعديل دورك الخاص.'],
  [
    'an owner’s',
    'adam',
    [['owner']],
    'لا يمكن تعديل دور المالك. تواصل مع فريق الدّعم الفنّي إذا كنت تحتاج إجراء تعديلات على المالكين.',
  ],
  [
    'anybody’s, without the right to',
    'huda',
    [['owner'], ['team_member_permissions.write']],
    'ليس لديك صلاحية تعديل أدوار أعضاء الفريق.',
  ],
])('shows only the reason to somebody who can’t change these roles: %s', async (_name, member, rights, reason) => {
  const { choose } = await show(permissionCheckerOf(...rights));
  await choose(member, 'roles');
  await screen.findByText(reason);
  // The reason replaces the tiles rather than standing above disabled ones.
  expect(screen.queryByRole('checkbox')).toBeNull();
});

// The third argument marks the clinic as due for deletion. Disabling is then refused as in a
// clinic that can only be read, while naming an owner still reaches the server.
it('lets an owner name another owner in a clinic that is due for deletion, and change nothing else', async () => {
  const { user, choose } = await show(permissionCheckerOf(['owner'], [], true));
  await choose('huda', 'disable');
  within(await question()).getByText(/^العيادة للقراءة فقط/);
  await answer(user, 'حسناً');
  await choose('huda', 'roles');
  await user.click(await screen.findByTestId('role-owner'));
  await answer(user, 'ترقية إلى مالك');
  await user.click(save());
  await waitFor(() => expect(server.setRoles).toHaveBeenCalledOnce());
});
