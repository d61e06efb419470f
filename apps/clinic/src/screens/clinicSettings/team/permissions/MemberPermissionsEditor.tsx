/*
 * Turns a member's roles and overrides into a policy, which says what the viewer may edit, and
 * shows it as checkboxes bound to the surrounding form. The policy feeds the initial values, the
 * validation and the comparison with the role's defaults, so a change of roles or overrides runs
 * through all of them. Depending on its mode, the permissions are editable, shown with a notice,
 * or replaced by a refusal. Saving is left to the surroundings: an optional footer receives the
 * state that it needs for its buttons.
 */
import type { PermissionChecker, PermissionOverrideRow } from '@quorvelane/domain/permissions';
import { overridesInForce, resolvePermissions } from '@quorvelane/domain/permissions';
import { POLICY_REASON_AR } from '@quorvelane/domain/permissions/permissionTexts';
import type { MemberRole } from '@quorvelane/domain/permissions/roles';
import { type PolicyMode, validateDiff } from '@quorvelane/domain/teamPolicies';
import Lock from 'lucide-react-native/icons/lock';
import RotateCcw from 'lucide-react-native/icons/rotate-ccw';
import { type ReactNode, useMemo } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useIsSubmitting } from '#/components/forms/fieldKit/useIsSubmitting';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { NoticeBox } from '#/components/NoticeBox';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { useCan } from '#/library/permissions/useCan';
import { useStableValue } from '#/library/permissions/useStableValue';
import { RefusalState } from '../refusals/RefusalState';
import type { ServerValidationError } from '../refusals/translateMutationError';
import { PermissionGroups } from './PermissionGroups';
import {
  buildErrorsBySlot,
  computeRoleDefaultValues,
  describeEditablePolicy,
  initialFormValues,
  isSameOutcome,
} from './permissionValues';
import { usePermissionForm } from './usePermissionForm';

/** The user id for somebody who isn't a member yet, as in an invitation. */
export const DRAFT_TARGET_USER_ID = '__draft__';

export const SAVE_BUTTON = 'حفظ';
export const CANCEL_BUTTON = 'إلغاء';
/** Of permissions that can't be edited. */
export const CLOSE_BUTTON = 'إغلاق';
export const RESET_BUTTON = 'استعادة صلاحيات الدور';

const NO_ERRORS: readonly ServerValidationError[] = [];

/**
 * `validationErrors` holds only what was found on the device. The errors of a refused save are
 * shown at the checkboxes but not passed on here.
 */
export type PermissionsFooterState = {
  isReadOnly: boolean;
  isAtRoleDefaults: boolean;
  isPristine: boolean;
  validationErrors: readonly ServerValidationError[];
  onReset: () => void;
};

type Props = {
  actorUserId: string;
  actorChecker: PermissionChecker;
  organizationId: string;
  targetUserId: string;
  targetRoles: readonly MemberRole[];
  targetOverrides: readonly PermissionOverrideRow[];
  /** The errors with which the server refused the last save. */
  extraValidationErrors?: readonly ServerValidationError[];
  /** The form field that holds the permissions; absent where they are the whole form. */
  pathPrefix?: string;
  /** The initial values of the form; "none" keeps those that it has. */
  seed: 'current' | 'role_defaults' | 'none';
  /**
   * Has no effect while the permissions are read-only.
   */
  showResetButton: boolean;
  /**
   * Called only from the refusal that replaces the permissions.
   */
  bannerCloseHandler: () => void;
  /** Renders a footer below the permissions, which then scroll by themselves. */
  children?: (state: PermissionsFooterState) => ReactNode;
};

/** Modes in which the permissions aren't even shown. */
const hiddenModes: readonly PolicyMode['kind'][] = [
  'target_is_owner',
  'target_is_self',
  'actor_lacks_team_members_read',
  'actor_lacks_team_member_permissions_read',
];

/**
 * Checkboxes for all permissions of a member, inside a form. If the member's permissions change meanwhile, by another
 * owner or another role, the untouched checkboxes follow.
 */
export function MemberPermissionsEditor({
  actorUserId,
  actorChecker,
  organizationId,
  targetUserId,
  targetRoles,
  targetOverrides,
  extraValidationErrors = NO_ERRORS,
  pathPrefix,
  seed,
  showResetButton,
  bannerCloseHandler,
  children,
}: Props) {
  // Compared by content, so that a parent that builds a new array on each render doesn't cause a
  // new policy, and with it new initial values. The order counts: "doctor,admin" and
  // "admin,doctor" are different keys.
  const roles = useStableValue(targetRoles.join(), targetRoles);
  const overrides = useStableValue(JSON.stringify(targetOverrides), targetOverrides);
  const policy = useMemo(() => {
    // The target is resolved as a member of this one clinic, built from the props alone. That is
    // why it also works for somebody who has no membership yet.
    const { byOrg } = resolvePermissions({
      memberships: [{ organization_id: organizationId, user_organization_association_id: 'n/a', roles }],
      overrides: overridesInForce(roles, overrides),
      mfaState: { enabled: false, aal: 'aal2' },
    });
    return describeEditablePolicy({
      target: { roles, userId: targetUserId },
      // Ignores the lock of a clinic that is due for deletion: the notice below explains it.
      actor: { userId: actorUserId, checker: actorChecker.withoutOrgLock() },
      currentResolvedGrants: byOrg[organizationId] ?? {},
    });
  }, [organizationId, targetUserId, roles, overrides, actorUserId, actorChecker]);

  const roleDefaults = useMemo(() => computeRoleDefaultValues(policy, roles), [policy, roles]);
  // Follows the policy, so new roles or overrides produce new initial values for the form. With
  // "none" it stays undefined.
  const seedValues = useMemo(() => {
    if (seed === 'none') return undefined;
    return seed === 'role_defaults' ? roleDefaults : initialFormValues(policy);
  }, [seed, policy, roleDefaults]);
  const { values, isPristine, ...form } = usePermissionForm({ policy, pathPrefix, seedValues });

  const validationErrors = useMemo(() => validateDiff(policy, values), [policy, values]);
  // This array is new on each render. The comparison by content below keeps `errorsBySlot` from
  // being rebuilt when the errors are the same.
  const errors = [...validationErrors, ...extraValidationErrors];
  const shownErrors = useStableValue(JSON.stringify(errors), errors);
  const errorsBySlot = useMemo(() => buildErrorsBySlot(shownErrors), [shownErrors]);

  const { mode } = policy;
  // Empty while editing is possible, and also for a reason that has no text.
  const reason = mode.kind === 'editable' ? '' : (POLICY_REASON_AR[mode.reason] ?? '');
  const { reasons } = useCan({ on: 'team_member_permissions', action: 'write' });
  const lockText = useRefusalText(reasons, reason);
  const isSubmitting = useIsSubmitting();
  // Has to stay below the hooks above, since React needs them to run in the same order on each
  // render, including when the mode changes.
  if (hiddenModes.includes(mode.kind)) return <BannerOnly message={reason} onClose={bannerCloseHandler} />;

  // Taken from the checker as it was passed in. The policy was made without the lock and may say
  // "editable" in a locked clinic, so `isReadOnly` has to test both.
  const isLocked = actorChecker.orgLock !== null;
  const isReadOnly = isLocked || mode.kind !== 'editable';
  // While saving, the checkboxes lose their handlers, but `isReadOnly` stays false, so the notice
  // with the lock doesn't flash up.
  const isFixed = isReadOnly || isSubmitting;
  // Compares what the values amount to under the policy, and turns the reset button off when a
  // reset would make no difference.
  const isAtRoleDefaults = isSameOutcome(policy, values, roleDefaults);
  // Changes the form only; the defaults take effect for the member once the form is saved.
  const onReset = () => form.replace(roleDefaults);
  // In a locked clinic the text about the lock takes precedence over the reason from the policy,
  // even if both apply.
  const editor = (
    <>
      {isReadOnly && (
        <View className="px-4 pb-2">
          <NoticeBox tone="info" icon={Lock} testID="member-permissions-read-only">
            {isLocked ? lockText : reason}
          </NoticeBox>
        </View>
      )}
      <PermissionGroups
        descriptor={policy}
        values={values}
        targetIsDoctor={roles.includes('doctor')}
        errorsBySlot={errorsBySlot}
        onToggle={isFixed ? undefined : form.toggle}
        onSubgroupToggle={isFixed ? undefined : form.toggleSubgroup}
      />
      {showResetButton && !isReadOnly && (
        <View className="flex-row px-4 pt-2">
          <ResetButton isDisabled={isAtRoleDefaults} onPress={onReset} />
        </View>
      )}
    </>
  );
  // Without a footer there is no scroll view either, so the surroundings have to scroll the
  // permissions.
  if (!children) return editor;
  return (
    <>
      <ResponsiveLayerScrollView>{editor}</ResponsiveLayerScrollView>
      {children({ isReadOnly, isAtRoleDefaults, isPristine, validationErrors, onReset })}
    </>
  );
}

type ResetProps = { isDisabled: boolean; isIconAlone?: boolean; onPress: () => void };

/**
 * The label is set even beside the visible text, because with the icon alone it is the only name
 * that the button has.
 */
export const ResetButton = ({ isIconAlone = false, ...props }: ResetProps) => (
  <Button variant="outline" action="secondary" aria-label={RESET_BUTTON} testID="permissions-reset" {...props}>
    <ButtonIcon as={RotateCcw} />
    {!isIconAlone && <ButtonText>{RESET_BUTTON}</ButtonText>}
  </Button>
);

/**
 * Stands in for the whole editor, footer included: `children` isn't called in this case, so
 * closing has to be offered here.
 */
const BannerOnly = ({ message, onClose }: { message: string; onClose: () => void }) => (
  <View className="px-4">
    <RefusalState
      title="لا يمكن تعديل الصلاحيات"
      subtitle={message}
      onClose={onClose}
      closeLabel={CLOSE_BUTTON}
      testID="member-permissions-refused"
    />
  </View>
);
