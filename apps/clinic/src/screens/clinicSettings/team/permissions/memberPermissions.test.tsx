/*
 * Tests the permission editor through its two uses: in the layer for an existing member, and
 * inside the form of an invitation. A test clinic supplies the data, while the mutation is
 * replaced by a mock, so the tests can check exactly which values would be sent and decide how the
 * server answers. Most tests of the layer open it through one helper, whose defaults are an owner
 * who edits a doctor. The cases cover saving, refusals, dependent permissions, rights that change
 * while the editor is open, and the states in which editing isn't possible.
 */
import type { Permission, PermissionChecker } from '@quorvelane/domain/permissions';
import type { MemberRole } from '@quorvelane/domain/permissions/roles';
import type { PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import { act, screen, waitFor, within } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import { useState } from 'react';
import { useFormState } from 'react-final-form';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { permissionCheckerOf } from '#test/permissionCheckerOf';
import { DRAFT_TARGET_USER_ID, MemberPermissionsEditor } from './MemberPermissionsEditor';
import { MemberPermissionsFormLayer } from './MemberPermissionsFormLayer';

/**
 * Must be hoisted, as vi.mock is moved above the imports and its factory refers to this variable.
 */
const update = vi.hoisted(() => vi.fn());
vi.mock('#/library/api/trpc', () => ({
  trpc: { permissions: { updateMemberOverrides: { mutate: update } } },
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
// The reset also drops answers queued by an earlier test. Afterwards the mock returns undefined,
// which the layer takes for a successful save.
beforeEach(async () => {
  update.mockReset();
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/**
 * Stores an override for the member whom the layer edits. The id comes from the permission, so one
 * test can set several permissions without ids that clash.
 */
const override = ({ on, action }: Permission, effect: 'allow' | 'deny') =>
  clinic.insert('permission_overrides', {
    id: `${on}.${action}`,
    organization_id: 'clinic',
    user_id: 'sami',
    on,
    action,
    effect,
  });

type Given = { checker?: PermissionChecker; roles?: MemberRole[]; userId?: string };
/**
 * By default the acting user and the edited member differ, and the actor is an owner, so that
 * nothing is locked by accident. A test overrides just the part it is about.
 */
const openLayer = async ({
  checker = permissionCheckerOf(['owner']),
  roles = ['doctor'],
  userId = 'rana',
}: Given = {}) => {
  const onClose = vi.fn();
  const user = await clinic.show(
    <UserProvider value={{ userId } as UserContextValue}>
      <PermissionCheckerContext value={checker}>
        <AbilityCheckerProvider>
          <MemberPermissionsFormLayer
            isOpen
            onClose={onClose}
            targetUserId="sami"
            targetRoles={roles}
            targetName="سامر عيد"
          />
        </AbilityCheckerProvider>
      </PermissionCheckerContext>
    </UserProvider>,
  );
  return { user, onClose };
};
/**
 * Matches the whole id, so it finds the original row and not a mirrored one, whose id has a
 * prefix.
 */
const box = (key: string) => screen.findByTestId(`permission-${key}`);
const isTicked = async (key: string) => (await box(key)).getAttribute('aria-checked') === 'true';

// Covers the values sent as well as those shown: a form that submitted all its values would undo
// the colleague's change.
it('saves what was changed, and leaves alone what a colleague changed meanwhile', async () => {
  const { user, onClose } = await openLayer();
  expect(await isTicked('patients.archive')).toBe(true);
  await user.click(await box('patient_labels.add'));
  await user.click(await box('treatment_forms.add'));
  // Another owner takes a right away, while this one has the editor open.
  await override({ on: 'patients', action: 'archive' }, 'deny');
  await clinic.sync();
  // The untouched permission follows the sync, while the unsaved tick survives it.
  expect([await isTicked('patients.archive'), await isTicked('patient_labels.add')]).toEqual([false, true]);
  await user.click(screen.getByText('حفظ'));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // patients.archive is missing here on purpose: its new value came from the sync and became the
  // initial one, so it doesn't count as changed.
  expect(update).toHaveBeenCalledExactlyOnceWith({
    organizationId: 'clinic',
    targetUserId: 'sami',
    formValues: { patient_labels: { add: true }, treatment_forms: { add: true } },
  });
});

it('keeps the choices when the server refuses them, and marks the errors until they are sent again', async () => {
  const { user, onClose } = await openLayer();
  await user.click(await box('patient_labels.add'));
  // One error that names its permission, so that the editor can mark the row as well as list the
  // reason.
  const cause = [
    { code: 'MUST_BE_LOCKED_OFF', on: 'patient_labels', action: 'add', reason: 'DELEGATION_LIMIT_NOT_HELD' },
  ];
  const refusal = new TRPCClientError('refused', {
    result: { error: { code: 0, message: '', data: { code: 'BAD_REQUEST', cause } } } as never,
  });
  // Refuses once only; the second attempt below gets its own answer.
  update.mockRejectedValueOnce(refusal);
  await user.click(screen.getByText('حفظ'));
  await screen.findByText(/تعذّر حفظ الصلاحيات للأسباب التالية/);
  await user.click(await screen.findByLabelText('عرض أخطاء التحقّق'));
  const alert = await screen.findByTestId('question-dialog');
  within(alert).getByText('• لا يمكن منح صلاحية غير متاحة لك.');
  await user.click(within(alert).getByText('حسنًا'));
  // The tick is still there and the layer was not closed.
  expect([await isTicked('patient_labels.add'), onClose.mock.calls.length]).toEqual([true, 0]);

  // A promise that never settles keeps the second save under way. The marks must therefore
  // disappear when it is sent, not when it is answered.
  update.mockReturnValueOnce(new Promise(() => {}));
  await user.click(screen.getByText('حفظ'));
  await waitFor(() => expect(screen.queryByLabelText('عرض أخطاء التحقّق')).toBeNull());
});

it('turns a group on and off, with permissions of other groups that depend on it', async () => {
  const { user } = await openLayer();
  const group = await screen.findByTestId('permissions-patient_labels');
  // A doctor has some of these permissions by default, but not all of them.
  expect(group.getAttribute('aria-checked')).toBe('mixed');
  // From mixed, the first press completes the group; only the second one clears it.
  await user.click(group);
  expect(group.getAttribute('aria-checked')).toBe('true');
  await user.click(group);
  expect([group.getAttribute('aria-checked'), await isTicked('patient_labels.view')]).toEqual(['false', false]);

  expect(await isTicked('own_treatments.add')).toBe(true);
  // Taking away the right to view patients also removes adding treatments, which needs it, but
  // leaves reading them.
  await user.click(await box('patients.view'));
  expect([await isTicked('own_treatments.add'), await isTicked('own_treatments.read')]).toEqual([false, true]);
  // The same within one resource: deleting appointments goes together with editing them, and
  // reading stays.
  await user.click(await box('own_appointments.edit'));
  expect([await isTicked('own_appointments.delete'), await isTicked('own_appointments.read')]).toEqual([false, true]);
  await user.click(screen.getByTestId('permissions-reset'));
  expect([await isTicked('own_treatments.add'), group.getAttribute('aria-checked')]).toEqual([true, 'mixed']);
  // The member has no overrides, so the role's defaults equal the saved state, and nothing is left
  // to save after the reset.
  expect(screen.getByTestId('permissions-save').getAttribute('aria-disabled')).toBe('true');
});

// The missing permission isn't ticked for the user. The editor names it and blocks saving until it
// is there.
it('saves nothing that lacks another permission, and says which', async () => {
  const { user } = await openLayer();
  const save = screen.getByTestId('permissions-save');
  await user.click(await box('non_own_treatments.add'));
  await screen.findByText(/دون صلاحية التعديل/);
  expect(save.getAttribute('aria-disabled')).toBe('true');
  await user.click(await box('non_own_treatments.edit'));
  // Compared with "not true", as an enabled button may have the attribute set to false or lack it
  // altogether.
  expect(save.getAttribute('aria-disabled')).not.toBe('true');
});

it('shows a hidden permission only where it prevents saving', async () => {
  // Together these two rows make an invalid state: the extra details are allowed, but the basic
  // reading they need is denied.
  await override({ on: 'non_own_appointments', action: 'read_extra' }, 'allow');
  await override({ on: 'non_own_appointments', action: 'read_basic' }, 'deny');
  const { user } = await openLayer();
  await user.click(await box('non_own_appointments.read_extra'));
  // Once it is off, the error is gone, and with it the reason to show the row.
  expect(screen.queryByTestId('permission-non_own_appointments.read_extra')).toBeNull();
  await user.click(screen.getByText('حفظ'));
  await waitFor(() => expect(update).toHaveBeenCalledOnce());
  // The denied read_basic was there before and wasn't touched, so it isn't sent.
  expect(update.mock.calls[0]?.[0].formValues).toEqual({ non_own_appointments: { read_extra: false } });
});

/** An owner who loses a right while the editor is open. */
function LosingOwner() {
  const [isLimited, setIsLimited] = useState(false);
  // Both checkers are created once and kept in state, so the context changes with the click and
  // not with each render.
  const [before, after] = useState(() => [
    permissionCheckerOf(['owner']),
    permissionCheckerOf(['owner'], ['patient_labels.add']),
  ])[0];
  return (
    <UserProvider value={{ userId: 'rana' } as UserContextValue}>
      <button type="button" data-testid="limit" onClick={() => setIsLimited(true)} />
      <PermissionCheckerContext value={(isLimited ? after : before) ?? null}>
        <MemberPermissionsFormLayer
          isOpen
          onClose={vi.fn()}
          targetUserId="sami"
          targetRoles={['doctor']}
          targetName=""
        />
      </PermissionCheckerContext>
    </UserProvider>
  );
}

// A tick made while it was allowed must not be sent later, when the user no longer holds that
// right.
it('drops a choice that the user is no longer allowed to make', async () => {
  const user = await clinic.show(<LosingOwner />);
  await user.click(await box('patient_labels.add'));
  await user.click(await box('patient_labels.edit'));
  // Waits inside act until the new checker has reached the editor and its effects have run.
  await act(async () => screen.getByTestId('limit').click());
  expect(await isTicked('patient_labels.add')).toBe(false);
  await user.click(screen.getByText('حفظ'));
  await waitFor(() => expect(update).toHaveBeenCalledOnce());
  // The other choice in the same resource survives; only the lost one is dropped.
  expect(update.mock.calls[0]?.[0].formValues).toEqual({ patient_labels: { edit: true } });
});

// Each case changes one of the helper's defaults: the member's role, the acting user, or the
// actor's own rights.
it.each([
  ['an owner', { roles: ['owner'] }, 'يملك المالك كل الصلاحيات'],
  ['oneself', { userId: 'sami' }, 'لا يمكن لأي عضو تعديل صلاحياته بنفسه'],
  ['somebody whose permissions are secret', { checker: permissionCheckerOf(['doctor']) }, 'الاطّلاع على أعضاء الفريق'],
] as [string, Given, string][])('refuses to edit the permissions of %s', async (_who, given, reason) => {
  const { user, onClose } = await openLayer(given);
  within(await screen.findByTestId('member-permissions-refused')).getByText(new RegExp(reason));
  // Refused means that no permission is shown at all, unlike the read-only state in the next test.
  expect(screen.queryByRole('checkbox')).toBeNull();
  await user.click(screen.getByText('إغلاق'));
  expect(onClose).toHaveBeenCalled();
});

// Here the permissions may be seen but not changed, either for lack of a right or because of the
// state of the clinic.
it.each([
  [
    'without the right to',
    permissionCheckerOf(['admin'], ['team_member_permissions.write']),
    'صلاحية تعديل صلاحيات الأعضاء',
  ],
  ['in a clinic that is due for deletion', permissionCheckerOf(['owner'], [], true), 'ستُحذف هذه العيادة'],
])('shows, but changes nothing %s', async (_why, checker, reason) => {
  await openLayer({ checker });
  within(await screen.findByTestId('member-permissions-read-only')).getByText(new RegExp(reason));
  const archive = await box('patients.archive');
  // The box keeps its tick although it is disabled, so the member's actual permissions can still
  // be read.
  expect([archive.getAttribute('aria-checked'), archive.getAttribute('aria-disabled')]).toEqual(['true', 'true']);
  expect(screen.queryByText('حفظ')).toBeNull();
});

/**
 * Reports the form's values from inside it and renders nothing. It runs again whenever they
 * change, so the last report is the current state.
 */
function Reporter({ onChange }: { onChange: (values: PermissionFormValues) => void }) {
  const { permissionFormValues } = useFormState({ subscription: { values: true } }).values;
  // Values may be missing until the editor has set them, and such a render isn't reported.
  if (permissionFormValues) onChange(permissionFormValues);
  return null;
}

// The last pair holds the expected start values of patients.archive and insights.view. The seed
// "role_defaults" fills them from the doctor's role, while "none" must keep what the form has
// already.
it.each([
  ['the defaults of the role', 'role_defaults', undefined, [true, false]],
  ['what was chosen before', 'none', { patients: { archive: false }, insights: { view: true } }, [false, true]],
] as const)('begins in the form of an invitation with %s', async (_what, seed, chosen, [archives, seesFigures]) => {
  const reported: PermissionFormValues[] = [];
  const user = await clinic.show(
    <EnhancedForm initialValues={{ permissionFormValues: chosen }} onSubmit={() => undefined}>
      <Reporter onChange={(values) => reported.push(values)} />
      <MemberPermissionsEditor
        actorUserId="rana"
        actorChecker={permissionCheckerOf(['owner'])}
        organizationId="clinic"
        targetUserId={DRAFT_TARGET_USER_ID}
        targetRoles={['doctor']}
        targetOverrides={[]}
        pathPrefix="permissionFormValues"
        seed={seed}
        showResetButton
        bannerCloseHandler={() => {}}
      />
    </EnhancedForm>,
  );
  const read = () => [reported.at(-1)?.patients?.archive, reported.at(-1)?.insights?.view];
  // The first value is repeated because the box and the form must agree on it.
  expect([await isTicked('patients.archive'), ...read()]).toEqual([archives, archives, seesFigures]);
  await user.click(await box('patients.archive'));
  // The click changes its own permission and leaves the other as it was.
  expect(read()).toEqual([!archives, seesFigures]);
  await user.click(screen.getByTestId('permissions-reset'));
  // Reset leads to the role's defaults in both cases, also where the form began with other
  // choices.
  expect(read()).toEqual([true, false]);
});
