/*
 * Shows one membership of a user, with a menu to disable, enable or remove it. The caller decides
 * through canUpdate and canRemove what may be offered, and the menu is left out if nothing
 * remains. Disabling and enabling are a single action that sends the opposite of the current
 * state.
 */
import type { UserMembershipDto } from '@quorvelane/superadmin-db/tables';
import Power from 'lucide-react-native/icons/power';
import UserRoundMinus from 'lucide-react-native/icons/user-round-minus';
import Users from 'lucide-react-native/icons/users';
import { Badge } from '#/components/Badge';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { tellFailure } from '#/components/tellFailure';
import { formatRoles } from '../users/memberRoles';
import { invalidateUserData } from '../users/userData';
import { ClinicListItem } from './ClinicListItem';
import { useSetMemberDisabled } from './clinicMembers';
import { useRemoveFromClinic } from './useRemoveFromClinic';

type Props = {
  membership: UserMembershipDto;
  userId: string;
  canUpdate: boolean;
  canRemove: boolean;
  variant?: 'odd' | 'even';
};

/** A user's membership in a clinic, on the page of their account. */
export function MembershipRow({ membership, userId, canUpdate, canRemove, variant }: Props) {
  const { id, organization_id, organization_name, roles, disabled_at } = membership;
  const { mutateAsync: setDisabled } = useSetMemberDisabled();
  const remove = useRemoveFromClinic();
  // A membership is disabled if it has a date of disabling, and null means it is active.
  const isDisabled = disabled_at !== null;

  const toggle = async () => {
    const change = setDisabled({ orgId: organization_id, membershipId: id, disabled: !isDisabled });
    const failure = isDisabled ? 'تعذّرت إعادة تفعيل العضويّة' : 'تعذّر تعطيل العضويّة';
    // The change has already started when its promise is passed on, together with the words for a
    // failure. The user's data is invalidated only after a success, so that this row then shows
    // the new state.
    if (await tellFailure('SuperadminClinicSections', change, failure)) invalidateUserData(userId);
  };
  const actions: MenuAction[] = [];
  // An owner's membership can't be disabled from here, even by somebody who may update
  // memberships.
  if (canUpdate && !roles.includes('owner')) {
    actions.push({
      id: isDisabled ? 'enable' : 'disable',
      label: isDisabled ? 'إعادة تفعيل العضويّة' : 'تعطيل العضويّة',
      icon: Power,
      // The menu doesn't wait for the change, so its promise is dropped on purpose.
      onPress: () => void toggle(),
    });
  }
  if (canRemove) {
    actions.push({
      id: 'remove',
      label: 'إزالة من العيادة',
      icon: UserRoundMinus,
      isDestructive: true,
      onPress: () => remove({ userId, membershipId: id, clinicName: organization_name }),
    });
  }
  return (
    <ClinicListItem
      icon={Users}
      name={organization_name}
      badge={isDisabled && <Badge tone="neutral">معطّلة</Badge>}
      sub={formatRoles(roles)}
      variant={variant}
      actions={
        actions.length > 0 && (
          <ActionsMenu place="row" label="خيارات العضويّة" actions={actions} testID={`membership-menu-${id}`} />
        )
      }
      testID={`membership-row-${id}`}
    />
  );
}
