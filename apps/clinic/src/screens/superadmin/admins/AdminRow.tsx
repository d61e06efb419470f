/*
 * Shows one operator of the platform with their roles, e-mail address and the grants that differ
 * from those roles. The menu offers to edit permissions, edit roles or remove the operator, but
 * the row changes nothing itself: each action calls back to the parent. Actions that aren't
 * allowed stay in the menu with a refusal text, while a viewer who may not grant gets no menu at
 * all.
 */
import { listPlatformGrantDeltas } from '@quorvelane/domain/permissions/platform/platformGrants';
import { PLATFORM_ROLE_LABELS } from '@quorvelane/domain/permissions/platform/platformTexts';
import type { PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import UserCog from 'lucide-react-native/icons/user-cog';
import UserX from 'lucide-react-native/icons/user-x';
import { Avatar } from '#/components/Avatar';
import { HStackWithDividers } from '#/components/HStackWithDividers';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { GrantDeltaBadges } from '#/components/permissions/GrantDeltaBadges';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { useUser } from '#/library/user/userContext';
import { adminDisplayName } from './adminDisplayName';
import { GRANT } from './grant';
import { OWNER_ROLES_NOT_EDITABLE } from './PlatformOwnerBanner';

type Props = {
  admin: PlatformAdmin;
  variant: 'odd' | 'even';
  canGrant: boolean;
  /**
   * The two edit callbacks get no argument, so the parent must bind them to this row's operator;
   * only the removal passes the operator along.
   */
  onEditPermissions: () => void;
  onEditRoles: () => void;
  onRemove: (admin: PlatformAdmin) => void;
};

/** An operator, with a menu of what can be changed about them. */
export function AdminRow({ admin, variant, canGrant, onEditPermissions, onEditRoles, onRemove }: Props) {
  const { userId, email, roles, overrides } = admin;
  const isMobile = useIsMobile();
  // Compared by user ID, since names and e-mail addresses can change or be missing.
  const isSelf = useUser().userId === userId;
  const isOwner = roles.includes('superadmin_owner');
  const name = adminDisplayName(admin);
  const deltas = listPlatformGrantDeltas(roles, overrides);
  // Made once and placed by width: under the name on a phone, at the side of the row elsewhere.
  const badges = <GrantDeltaBadges deltas={deltas} />;
  // A role without a label shows its raw name, so that it isn't silently left out.
  const roleNames = roles.map((role) => PLATFORM_ROLE_LABELS[role] ?? role).join('، ');

  // Null means that nothing stands against the action. The removal below falls back from this to
  // the owner's refusal, so owners looking at their own row read this text, and everybody else
  // reads the other.
  const ofSelf = isSelf ? 'لا يمكنك تعديل أدوارك أو صلاحياتك أنت.' : null;
  const actions: MenuAction[] = [
    {
      id: 'permissions',
      label: 'تعديل الصلاحيات',
      icon: ShieldCheck,
      refusal: ofSelf,
      stepUp: GRANT,
      onPress: onEditPermissions,
    },
    {
      id: 'roles',
      label: 'تعديل الأدوار',
      icon: UserCog,
      refusal: ofSelf,
      stepUp: GRANT,
      onPress: onEditRoles,
    },
    {
      id: 'remove',
      label: 'إزالة من المشرفين',
      icon: UserX,
      isDestructive: true,
      isApart: true,
      refusal: ofSelf ?? (isOwner ? OWNER_ROLES_NOT_EDITABLE : null),
      stepUp: GRANT,
      // Passes the operator explicitly, because the menu calls this without knowing the row.
      onPress: () => onRemove(admin),
    },
  ];
  // The e-mail address appears only if it differs from the name, as the display name may already
  // be the address. Both are wrapped as sensitive text, which is why the row is told not to wrap
  // its main part itself.
  return (
    <ListDetailItem
      testID={`admin-row-${userId}`}
      variant={variant}
      media={<Avatar name={name} userId={userId} />}
      name={name}
      wrapMainWithText={false}
      main={<SensitiveText className="font-medium">{name}</SensitiveText>}
      sub={
        <>
          <HStackWithDividers dot="·">
            {roles.length > 0 && <Text className="text-typography-500 text-xs">{roleNames}</Text>}
            {email && email !== name && (
              <SensitiveText className="shrink text-typography-500 text-xs">{email}</SensitiveText>
            )}
          </HStackWithDividers>
          {isMobile && badges}
        </>
      }
      side={!isMobile && badges}
      actions={canGrant && <ActionsMenu place="row" actions={actions} testID={`admin-menu-${userId}`} />}
    />
  );
}
