/*
 * Compares the member's denied permissions with the roles being chosen in the form, and shows a
 * warning with badges for what those roles will not bring. The overrides come from a map of the
 * organization's members, looked up by user id. They are combined with the withheld dependent
 * permissions into one list of deltas, of which only the removed part is shown.
 */
import { overridesInForce } from '@quorvelane/domain/permissions';
import { listGrantDeltas } from '@quorvelane/domain/permissions/grantSummaries';
import { withheldDependents } from '@quorvelane/domain/teamPolicies';
import ShieldMinus from 'lucide-react-native/icons/shield-minus';
import { View } from 'react-native';
import { NoticeBox } from '#/components/NoticeBox';
import { GrantDeltaBadges } from '#/components/permissions/GrantDeltaBadges';
import { useOrganizationPermissionOverrides } from '#/library/permissions/useOrganizationPermissionOverrides';
import { useOrganization } from '#/library/user/organizationContext';

/** Warns that permissions which were denied to the member stay denied in the new role. */
export function KeptRights({ roles, userId }: { roles: readonly string[]; userId: string }) {
  const { organizationId } = useOrganization();
  const overrides = useOrganizationPermissionOverrides().get(userId) ?? [];
  const withheld = withheldDependents(organizationId, roles, overrides);
  // The withheld permissions have to be marked as denied here, so that they are counted along with
  // the overrides in force for the same roles.
  const { removed } = listGrantDeltas(roles, [
    ...overridesInForce(roles, overrides),
    ...withheld.map((permission) => ({ ...permission, effect: 'deny' })),
  ]);
  // A role change that loses nothing to an override needs no warning. Permissions that were added
  // are not mentioned in either case.
  if (removed.length === 0) return null;
  return (
    <View className="gap-1" testID="kept-rights">
      <NoticeBox tone="warning" icon={ShieldMinus}>
        ما حُجب عن هذا العضو من صلاحيات يبقى محجوبًا في دوره الجديد. يمكن تغيير ذلك بعد الحفظ من «تعديل الصلاحيات».
      </NoticeBox>
      <View className="flex-row">
        <GrantDeltaBadges deltas={{ added: [], removed }} />
      </View>
    </View>
  );
}
