/*
 * Draws one row of the team's list and decides what its menu offers. The status hook supplies
 * whether the member is disabled, whether a change is running, and the functions that ask to
 * change it. The actions combine an ability with a refusal: the ability names the permission,
 * while the refusal explains an obstacle such as a missing connection. Role and permission changes
 * are handed to the list through `onOpenForm`, whereas enabling and disabling go through the hook.
 * The row is memoized, so it relies on its parent to pass props that stay identical between
 * renders.
 */
import { overridesInForce, type PermissionOverrideRow } from '@quorvelane/domain/permissions';
import { describeRoles, listGrantDeltas } from '@quorvelane/domain/permissions/grantSummaries';
import { ROLE_OF_MEMBER_AR, sortRoleSet } from '@quorvelane/domain/permissions/roles';
import { explainStatusRefusal } from '@quorvelane/domain/teamPolicies';
import Ban from 'lucide-react-native/icons/ban';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import UserCog from 'lucide-react-native/icons/user-cog';
import { memo } from 'react';
import { View } from 'react-native';
import { Avatar } from '#/components/Avatar';
import { Badge } from '#/components/Badge';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { GrantDeltaBadges } from '#/components/permissions/GrantDeltaBadges';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { useCanConnectivity } from '#/library/permissions/connectivityChecker';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import type { useOrganizationMembers } from '#/library/user/useOrganizationMembers';
import { getFullName } from '#/utils/getFullName';
import { NO_CONNECTION_FOR_PERMISSIONS } from '../refusals/translateMutationError';
import { MEMBER_INACTIVE, NO_CONNECTION } from '../roles/translateSetRolesError';
import type { ReadMemberRemains } from './useMemberRemains';
import { useMemberStatus } from './useMemberStatus';

/**
 * Taken from the hook's result, so the row's props follow the data without a second definition.
 */
export type Member = ReturnType<typeof useOrganizationMembers>[number];

const CHANGE = { on: 'team_members', action: 'write' };
const DISABLE = { on: 'team_members', action: 'disable' };

export type MemberForm = 'roles' | 'permissions';

type Props = Member & {
  /**
   * The overrides stored for this member; which of them apply is worked out below, together with
   * the roles.
   */
  grants: readonly PermissionOverrideRow[];
  variant: 'odd' | 'even';
  /**
   * Takes the member's id as an argument, so one function can serve all rows. A closure made for
   * each row would defeat `memo`.
   */
  onOpenForm: (form: MemberForm, memberId: string) => void;
  /**
   * Passed in so that the rows share one reader instead of each calling the hook behind it.
   */
  readRemains: ReadMemberRemains;
};

/** One member in the team's list, active or disabled, with a menu to change them. */
export const MemberItem = memo(({ grants, variant, onOpenForm, readRemains, ...member }: Props) => {
  const { id, organization_id, user_id, roles } = member;
  const isMobile = useIsMobile();
  const checker = usePermissionChecker();
  const isOnline = useCanConnectivity({ requires: 'online' });
  const name = getFullName(member);
  // Gets the name in quotation marks, to set it off from the text around it.
  const { isDisabled, isChanging, askToDisable, askToEnable } = useMemberStatus(member, `"${name}"`, readRemains);
  // First reduces the stored overrides to those in force for these roles, then lists how they
  // differ from what the roles grant. Passing `grants` directly would skip that reduction.
  const deltas = listGrantDeltas(roles, overridesInForce(roles, grants));
  const badges = <GrantDeltaBadges deltas={deltas} />;

  // Asks about the change that the menu offers: the last argument is true for an active member,
  // who can be disabled, and false for a disabled one. Without a checker there is no refusal to
  // show. The organization's lock is left out of this check.
  const statusRefusal =
    checker &&
    explainStatusRefusal(
      {
        organizationId: organization_id ?? '',
        target: { roles, userId: user_id ?? '', userOrganizationAssociationId: id, currentOverrides: grants },
        actor: { userId: checker.userId, checker: checker.withoutOrgLock() },
      },
      !isDisabled,
    );
  // Shared by enabling and disabling, of which the menu shows one at a time, so both have the same
  // permission and refusal.
  const status = { ability: DISABLE, refusal: statusRefusal, isApart: true };
  // For the role, being disabled outweighs being offline: a disabled member gets `MEMBER_INACTIVE`
  // even without a connection. The permissions depend on the connection alone, so they remain
  // available for a disabled member.
  const actions: MenuAction[] = [
    {
      id: 'roles',
      label: 'تغيير الدور',
      icon: UserCog,
      ability: CHANGE,
      refusal: isDisabled ? MEMBER_INACTIVE : isOnline ? null : NO_CONNECTION,
      onPress: () => onOpenForm('roles', id),
    },
    {
      id: 'permissions',
      label: 'تعديل الصلاحيات',
      icon: ShieldCheck,
      ability: CHANGE,
      refusal: isOnline ? null : NO_CONNECTION_FOR_PERMISSIONS,
      onPress: () => onOpenForm('permissions', id),
    },
    isDisabled
      ? { id: 'enable', label: 'تفعيل', icon: CircleCheck, ...status, onPress: askToEnable }
      : { id: 'disable', label: 'تعطيل', icon: Ban, isDestructive: true, ...status, onPress: askToDisable },
  ];
  // The badges are drawn once, below the roles on a phone and at the side on wider screens.
  return (
    <ListDetailItem
      testID={`member-${id}`}
      variant={variant}
      media={<Avatar name={name} userId={user_id} className={isDisabled && 'opacity-40 grayscale'} />}
      name={name}
      wrapMainWithText={false}
      main={
        <View className="flex-row flex-wrap items-center gap-x-2">
          <Text className={isDisabled ? 'text-typography-500' : 'font-medium'}>{name || '(مجهول الاسم)'}</Text>
          {isDisabled && (
            <Badge tone="neutral" icon={Ban}>
              معطَّل
            </Badge>
          )}
        </View>
      }
      sub={
        <>
          <Text className="text-typography-500 text-xs">{describeRoles(sortRoleSet(roles), ROLE_OF_MEMBER_AR)}</Text>
          {isMobile && badges}
        </>
      }
      side={!isMobile && badges}
      actionsStart={isChanging && <Spinner label="جارٍ الحفظ" />}
      actions={<ActionsMenu place="row" actions={actions} testID={`member-menu-${id}`} />}
    />
  );
});
