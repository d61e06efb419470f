/*
 * Shows one clinic as a list item with a menu built from what the operator is permitted to do.
 * Removing the owner's membership is started right here, while the other actions go to the parent
 * through `onOpenLayer`, as a request that holds the kind of layer and the clinic's id and name.
 * The row serves both an owner's page and the clinic's own page; the nullable ids and the optional
 * `onOpenClinic` make the difference.
 */
import Ban from 'lucide-react-native/icons/ban';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import Hospital from 'lucide-react-native/icons/hospital';
import UserRoundMinus from 'lucide-react-native/icons/user-round-minus';
import Users from 'lucide-react-native/icons/users';
import { Badge } from '#/components/Badge';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { useShortDate } from '#/library/locale/useShortDate';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import type { ClinicLayerRequest } from './ClinicLayers';
import { ClinicListItem } from './ClinicListItem';
import type { OwnedOrganization } from './useOwnedOrganizations';
import { useRemoveFromClinic } from './useRemoveFromClinic';

/**
 * Used for the permission check and for the `stepUp` of both entries, so the right that shows an
 * entry is also the one that its step-up names.
 */
const bans = { on: 'organizations', action: 'ban' } as const;

type Props = {
  org: OwnedOrganization;
  /** The owner on whose page the row stands, and their membership; null on the clinic's own page. */
  userId: string | null;
  membershipId: string | null;
  isBanned: boolean;
  onOpenLayer: (request: ClinicLayerRequest) => void;
  /** Absent on the clinic's own page. */
  onOpenClinic?: (orgId: string) => void;
  variant?: 'odd' | 'even';
};

/** A clinic with what operators can do about it. */
export function OwnedClinicRow({ org, userId, membershipId, isBanned, onOpenLayer, onOpenClinic, variant }: Props) {
  const { orgId, name, createdAt } = org;
  const can = usePlatformCan();
  const shortDate = useShortDate();
  const remove = useRemoveFromClinic();
  // Gives back a handler instead of opening at once, so that `open('ban')` can stand as an
  // `onPress`.
  const open = (kind: ClinicLayerRequest['kind']) => () => onOpenLayer({ kind, orgId, orgName: name });

  const actions: MenuAction[] = [];
  if (can({ on: 'team_members', action: 'read' })) {
    actions.push({ id: 'members', label: 'أعضاء الفريق', icon: Users, onPress: open('members') });
  }
  // The removal needs both ids, so it isn't offered where they are null.
  if (userId && membershipId && can({ on: 'team_members', action: 'delete' })) {
    actions.push({
      id: 'remove',
      label: 'إزالة من العيادة',
      icon: UserRoundMinus,
      isDestructive: true,
      onPress: () => remove({ userId, membershipId, clinicName: name, isOwner: true }),
    });
  }
  if (can(bans)) {
    actions.push(
      isBanned
        ? { id: 'unban', label: 'إلغاء حظر العيادة', icon: CircleCheck, stepUp: bans, onPress: open('unban') }
        : { id: 'ban', label: 'حظر العيادة', icon: Ban, isDestructive: true, stepUp: bans, onPress: open('ban') },
    );
  }
  // If this comes out empty, `sub` falls back to an empty text rather than a sentence that lacks
  // its date.
  const created = shortDate(createdAt);
  // The clinic's own page shows the date among its facts.
  const sub = onOpenClinic ? created && `أُنشئت في ${created}` : !isBanned && 'نشطة';
  return (
    <ClinicListItem
      icon={Hospital}
      name={name}
      badge={
        isBanned && (
          <Badge tone="error" icon={Ban}>
            محظورة
          </Badge>
        )
      }
      sub={sub || ''}
      onPress={onOpenClinic && (() => onOpenClinic(orgId))}
      variant={variant}
      actions={
        actions.length > 0 && (
          <ActionsMenu place="row" label="خيارات العيادة" actions={actions} testID={`owned-clinic-menu-${orgId}`} />
        )
      }
      testID={`owned-clinic-row-${orgId}`}
    />
  );
}
