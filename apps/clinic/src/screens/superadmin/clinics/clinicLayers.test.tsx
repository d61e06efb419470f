/*
 * Tests the members layer and the ban layer through `ClinicLayers`, against a small server kept in
 * memory. `listMembers` answers from the `members` array and `setMemberDisabled` replaces it, so a
 * list that is read again shows what was really saved. The array is rebuilt before each test.
 */
import type { ClinicMember } from '@quorvelane/superadmin-db/answers';
import { cleanup, screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { showConsole } from '#test/showConsole';
import { ClinicLayers } from './ClinicLayers';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory needs these two functions.
 */
const server = vi.hoisted(() => ({ listMembers: vi.fn(), setMemberDisabled: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    platform: {
      teamMembers: {
        listMembers: { query: server.listMembers },
        setMemberDisabled: { mutate: server.setMemberDisabled },
      },
      users: {},
      organizations: {},
    },
  },
}));

/**
 * One id serves as membership, user and first name, so a test can find a member by the name it
 * shows.
 */
const member = (membershipId: string, more: Partial<ClinicMember> = {}): ClinicMember => ({
  membershipId,
  userId: membershipId,
  firstName: membershipId,
  lastName: '',
  email: null,
  phone: null,
  roles: ['doctor'],
  disabled: false,
  ...more,
});

let members: ClinicMember[];
beforeEach(() => {
  // One case each: an owner, a plain member, one whose change is refused, one already disabled,
  // and one known only by email.
  members = [
    member('رنا', { roles: ['owner', 'doctor'] }),
    member('سامر'),
    member('هدى', { roles: ['assistant'] }),
    member('يارا', { disabled: true }),
    member('nameless', { firstName: null, email: 'sara@clinic.sy' }),
  ];
  // Reads `members` at the time of the call, so it sees the array that a save has put in place.
  server.listMembers.mockReset().mockImplementation(async () => ({ data: members }));
  server.setMemberDisabled.mockReset().mockImplementation(async ({ membershipId, disabled }) => {
    // Fails for one member only, so that a save can succeed in part.
    if (membershipId === 'هدى') throw new Error('لا يمكن تعطيل هذا العضو.');
    members = members.map((each) => (each.membershipId === membershipId ? { ...each, disabled } : each));
  });
});
afterEach(cleanup);

const UPDATE = { on: 'team_members', action: 'update' } as const;
const request = { kind: 'members', orgId: 'clinic', orgName: 'عيادة الأمل' } as const;
const row = (id: string) => screen.findByTestId(`sa-member-${id}`);
/**
 * Doesn't wait, unlike `row`: the list must have been awaited before.
 */
const switchOf = (id: string) => screen.getByTestId(`sa-member-switch-${id}`);
const isOn = (id: string) => switchOf(id).getAttribute('aria-checked');
const save = () => screen.getByTestId('superadmin-team-members-save');

it('saves the switched members one after the other, and keeps what was refused', async () => {
  const { user } = showConsole(<ClinicLayers layer={request} onClose={() => {}} />, { may: [UPDATE] });
  expect((await row('رنا')).textContent).toContain('مالك وطبيب');
  await row('nameless').then((shown) => within(shown).getByText('sara@clinic.sy'));
  // The owner's switch is locked, so this click changes nothing.
  await user.click(switchOf('رنا'));
  // Off and on again ends at the stored state, so no change is left and the button shows no count.
  await user.click(switchOf('سامر'));
  await user.click(switchOf('سامر'));
  expect(save().textContent).toBe('حفظ التغييرات');
  expect(isOn('رنا')).toBe('true');

  // Differs from the order of the list, where سامر comes first and يارا last. The calls below must
  // follow the order of the clicks.
  for (const id of ['يارا', 'هدى', 'سامر']) await user.click(switchOf(id));
  expect([isOn('يارا'), isOn('هدى')]).toEqual(['true', 'false']);
  expect(save().textContent).toBe('حفظ التغييرات (3)');
  await user.click(save());
  // Two of three changes were accepted, so the count falls from 3 to 1.
  await waitFor(() => expect(save().textContent).toBe('حفظ التغييرات (1)'));
  // The refusal for هدى, the second, doesn't keep the third from being sent.
  expect(server.setMemberDisabled.mock.calls.map(([input]) => input)).toEqual([
    { orgId: 'clinic', membershipId: 'يارا', disabled: false },
    { orgId: 'clinic', membershipId: 'هدى', disabled: true },
    { orgId: 'clinic', membershipId: 'سامر', disabled: true },
  ]);
  expect(screen.getByTestId('sa-member-error-هدى').textContent).toBe('لا يمكن تعطيل هذا العضو.');
  // This badge shows the stored state, so it appears only once the list has been read again.
  await waitFor(async () => expect((await row('سامر')).textContent).toContain('معطّل'));
  expect((await row('يارا')).textContent).not.toContain('معطّل');
  expect((await row('هدى')).textContent).toContain('تغيير غير محفوظ');
});

// Reading the list doesn't depend on the right to update; the switches and the save button do.
it('shows the members to those who may not change them, without any control', async () => {
  showConsole(<ClinicLayers layer={request} onClose={() => {}} />);
  await row('سامر');
  expect(screen.queryAllByRole('switch')).toEqual([]);
  expect(screen.queryByTestId('superadmin-team-members-save')).toBeNull();
});

it('begins a layer anew at each opening', async () => {
  const ban = { ...request, kind: 'ban' } as const;
  const { user, show } = showConsole(<ClinicLayers layer={ban} onClose={() => {}} />);
  await user.type(await screen.findByTestId('ban-org-note'), 'بلاغ قديم');
  // Going through null is what closes the layer; the note typed before must be gone when the same
  // request comes again.
  show(<ClinicLayers layer={null} onClose={() => {}} />);
  show(<ClinicLayers layer={ban} onClose={() => {}} />);
  await waitFor(() => expect(screen.getByTestId<HTMLTextAreaElement>('ban-org-note').value).toBe(''));
});
