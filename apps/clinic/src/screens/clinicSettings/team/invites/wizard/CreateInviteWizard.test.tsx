/*
 * Walks through the wizard that invites a member, from choosing a role to sending the invitation,
 * against a test clinic and a mocked `create` request. `memberWithout` sets what the inviting
 * member may do, which decides the steps that appear, and `show` renders the wizard for that
 * member. Most tests start from `goToReach`, which stops at the last step with a role, a title and
 * a name filled in. The clock stands still and is moved on only by `press`, so tests have to use
 * `press` where two presses in a row must both count.
 */
import { allPermissions, PermissionChecker } from '@quorvelane/domain/permissions';
import { screen, waitFor } from '@testing-library/react';
import type { UserEvent } from '@testing-library/user-event';
import { TRPCClientError } from '@trpc/client';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Button, ButtonText } from '#/components/Button';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { router } from '#test/expo-router';
import { openTestClinic } from '#test/openTestClinic';
import { CreateInviteWizard } from './CreateInviteWizard';

const create = vi.hoisted(() => vi.fn());
vi.mock('#/library/api/trpc', () => ({ trpc: { invite: { create: { mutate: create } } } }));
vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => 'female' }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // A fixed clock: on a busy machine, two presses could take longer than a double tap.
  vi.setSystemTime(Date.now());
});
afterEach(async () => {
  // `setSystemTime` without fake timers replaces only the date, so `waitFor` keeps working during
  // a test. The real date has to be brought back afterwards.
  vi.useRealTimers();
  vi.restoreAllMocks();
  // Also drops answers that were queued or set by a test, which would otherwise reach the next
  // one.
  create.mockReset();
  await clinic.close();
});

/**
 * Grants every known permission except those named as `on.action`. For example, 'patients.view'
 * sets `resolved.patients.view` to false and leaves the others true; without arguments nothing is
 * refused.
 */
const memberWithout = (...refused: string[]) => {
  const resolved: Record<string, Record<string, boolean>> = {};
  for (const { on, action } of allPermissions) {
    // The spread keeps the actions already collected for the same `on`, as each permission arrives
    // as a separate entry.
    resolved[on] = { ...resolved[on], [action]: !refused.includes(`${on}.${action}`) };
  }
  return new PermissionChecker({
    userId: 'me',
    orgId: 'clinic',
    memberId: 'm',
    resolved,
    roles: ['admin'],
    orgLock: null,
  });
};

/**
 * Holds the open state as a real parent would, so that closing removes the wizard and the trigger
 * can open it again.
 */
function Opened() {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <CreateInviteWizard
      isOpen={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={() => setIsOpen(false)}
      trigger={(trigger) => (
        <Button {...trigger} testID="add">
          <ButtonText>إضافة</ButtonText>
        </Button>
      )}
    />
  );
}

const show = (checker: PermissionChecker) =>
  clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <PermissionCheckerContext value={checker}>
        <Opened />
      </PermissionCheckerContext>
    </UserProvider>,
  );

/** Presses a button, long enough after the last press not to be a double tap. */
const press = async (user: UserEvent, testID: string) => {
  vi.setSystemTime(Date.now() + 1000);
  await user.click(await screen.findByTestId(testID));
};

/**
 * Without this permission the step for permissions is skipped, so one press of 'wizard-next' leads
 * from the role to the name and contact.
 */
const mayNotChangePermissions = memberWithout('team_member_permissions.write');
const goToReach = async () => {
  const user = await show(mayNotChangePermissions);
  await press(user, 'role-tile-doctor');
  await press(user, 'wizard-next');
  await press(user, 'invite-name-honorific');
  // The keys go to whatever has the focus, so the list must have received it before the arrow is
  // pressed.
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('listbox')));
  await user.keyboard('{ArrowDown}{Enter}');
  // The spaces at both ends are deliberate: they must stay in the field but be missing from what
  // is sent.
  await user.type(screen.getByTestId('invite-name'), ' هالة قبّاني ');
  return user;
};

it('creates one invitation if Enter is pressed twice, and removes invisible characters from the address', async () => {
  const push = vi.spyOn(router, 'push');
  let answer = (_: { id: string }) => {};
  // The request stays unanswered until `answer` is called, so the second Enter and the click both
  // happen while the first one is still under way.
  create.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const user = await goToReach();
  await user.click(screen.getByTestId('invite-email'));
  // The address is wrapped in the invisible characters U+2066 and U+2069, which isolate the
  // direction of text and can come along when copying from a right-to-left page.
  await user.paste('\u2066hala@clinic.test\u2069');
  await user.keyboard('{Enter}{Enter}');
  await user.click(screen.getByTestId('form-submit'));
  answer({ id: 'new' });
  await waitFor(() => expect(push).toHaveBeenCalledOnce());
  // Comparing all calls proves both that there was only one and what it contained. The title and
  // the gender both come from the one choice in the title list.
  expect(create.mock.calls).toEqual([
    [
      {
        organizationId: 'clinic',
        role: 'doctor',
        metadata: null,
        name: 'هالة قبّاني',
        title: 'dr',
        gender: 'female',
        contact: { kind: 'known', email: 'hala@clinic.test' },
      },
    ],
  ]);
  expect(push.mock.calls[0]).toEqual([{ pathname: '/settings/team/invites/[inviteId]', params: { inviteId: 'new' } }]);
  await user.click(screen.getByTestId('add'));
  // After a success the wizard opens empty: the role chosen before is no longer checked.
  expect((await screen.findByTestId('role-tile-doctor')).getAttribute('aria-checked')).toBe('false');
});

it('asks for a role until one is chosen', async () => {
  const user = await show(mayNotChangePermissions);
  await press(user, 'wizard-next');
  expect((await screen.findByRole('alert')).textContent).toBe('اختاري دور العضو الجديد.');
  await press(user, 'role-tile-doctor');
  expect(screen.queryByRole('alert')).toBeNull();
});

it('says what is missing, until another way to invite is chosen', async () => {
  const user = await goToReach();
  await press(user, 'form-submit');
  await screen.findByText('اكتبي البريد الإلكتروني.');
  // Switching off the email option replaces the complaint about an empty address with a request to
  // choose a way, which appears in two places.
  await user.click(screen.getByTestId('invite-has-email'));
  await waitFor(() => expect(screen.getAllByText('اختاري البريد الإلكتروني أو رقم الهاتف.')).toHaveLength(2));
  expect(screen.queryByText('اكتبي البريد الإلكتروني.')).toBeNull();
  expect(create).not.toHaveBeenCalled();

  create.mockResolvedValue({ id: 'new' });
  await user.click(screen.getByTestId('invite-mode-code'));
  // Choosing a code makes the form valid, but not at once. A press while the button is still
  // disabled would send nothing.
  await waitFor(() => expect(screen.getByTestId('form-submit').getAttribute('aria-disabled')).not.toBe('true'));
  await press(user, 'form-submit');
  await waitFor(() => expect(create.mock.lastCall?.[0]).toMatchObject({ contact: { kind: 'code' } }));
});

it('shows an error at a field that was left empty, until it is filled', async () => {
  const user = await goToReach();
  await user.click(screen.getByTestId('invite-email'));
  await user.clear(screen.getByTestId('invite-name'));
  // Leaving the emptied field is what brings up its error; the form is not submitted here.
  await user.tab();
  await screen.findByText('اكتبي اسم العضو الجديد.');
  await user.type(screen.getByTestId('invite-name'), 'ه');
  await waitFor(() => expect(screen.queryByText('اكتبي اسم العضو الجديد.')).toBeNull());
});

it('keeps everything when the server refuses, and can be sent again after a change', async () => {
  const data = { code: 'CONFLICT', inviteReason: 'member_email' };
  // The reason for the refusal is carried in the error's `data`. Only that part of the response is
  // built, hence the cast.
  create.mockRejectedValueOnce(new TRPCClientError('refused', { result: { error: { data } } as never }));
  const user = await goToReach();
  await user.type(screen.getByTestId('invite-email'), 'hala@clinic.test');
  await press(user, 'form-submit');
  // Above the footer, and under the field.
  await waitFor(() => expect(screen.getAllByRole('alert')).toHaveLength(2));
  await user.type(screen.getByTestId('invite-email'), 'x');
  await waitFor(() => expect(screen.queryAllByRole('alert')).toHaveLength(0));
  create.mockResolvedValue({ id: 'new' });
  await press(user, 'form-submit');
  await waitFor(() => expect(create).toHaveBeenCalledTimes(2));
});

it('says that it needs the server when that can’t be reached, and loses nothing', async () => {
  // An error without `data` means that no answer came from the server, unlike the refusal above.
  create.mockRejectedValueOnce(new TRPCClientError('Failed to fetch'));
  const user = await goToReach();
  await user.click(screen.getByTestId('invite-mode-code'));
  await press(user, 'form-submit');
  await screen.findByText(/يرجى التحقّق من الاتصال بالإنترنت/);
  create.mockResolvedValue({ id: 'new' });
  await press(user, 'form-submit');
  // Sending again without touching a field must produce exactly the same request.
  await waitFor(() => expect(create.mock.calls[1]).toEqual(create.mock.calls[0]));
});

it('removes a title that the new role doesn’t have', async () => {
  const user = await goToReach();
  await press(user, 'wizard-back');
  await press(user, 'role-tile-assistant');
  await press(user, 'wizard-next');
  // The button is back to its placeholder, because the title chosen for a doctor doesn't exist for
  // an assistant. The name is kept as typed, spaces included.
  expect((await screen.findByTestId('invite-name-honorific')).textContent).toBe('اللقب');
  expect(screen.getByTestId<HTMLInputElement>('invite-name').value).toBe(' هالة قبّاني ');
});

it('asks before discarding what was typed', async () => {
  const user = await goToReach();
  await user.click(screen.getByTestId('layer-close-button'));
  await user.click(await screen.findByText('متابعة التعديل'));
  expect(screen.getByTestId<HTMLInputElement>('invite-name').value).toBe(' هالة قبّاني ');
});

it('asks before discarding changed permissions, but not those of the role', async () => {
  // With every permission granted, the step after the role is the list of permissions.
  const user = await show(memberWithout());
  await press(user, 'role-tile-assistant');
  await press(user, 'wizard-next');
  await press(user, 'permission-patients.archive');
  await press(user, 'layer-close-button');
  await user.click(await screen.findByText('متابعة التعديل'));
  // The second press restores what the role had, so nothing counts as changed any more and the
  // wizard closes without a question.
  await press(user, 'permission-patients.archive');
  await press(user, 'layer-close-button');
  await waitFor(() => expect(screen.queryByTestId('create-invite-wizard')).toBeNull());
});

it('explains to a member who can assign no role why, and offers nothing else', async () => {
  // Refusing this one permission is enough to leave no role that the member can assign.
  const user = await show(memberWithout('patients.view'));
  await screen.findByText('لا يمكنك دعوة أعضاء جدد');
  expect(screen.queryByTestId('wizard-next')).toBeNull();
  await user.click(screen.getByTestId('wizard-dead-end-close'));
  await waitFor(() => expect(screen.queryByTestId('create-invite-wizard')).toBeNull());
});
