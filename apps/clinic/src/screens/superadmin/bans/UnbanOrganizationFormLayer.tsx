/*
 * Configures `BanDecisionLayer` for lifting a clinic's ban. No `reasonPrefix` is given, so no
 * reasons are offered, but the form still holds its default one; `send` therefore picks out the
 * note alone. The note stays required, as it isn't marked optional.
 */
import { useUnbanOrganization } from '../users/userData';
import { BanDecisionLayer, type LayerState } from './BanDecisionLayer';

type Props = LayerState & { organizationId: string; organizationName: string };

/** Opens a banned clinic to its members again. */
export function UnbanOrganizationFormLayer({ organizationId, organizationName, ...layer }: Props) {
  const { mutateAsync } = useUnbanOrganization();
  return (
    <BanDecisionLayer
      {...layer}
      title={`إلغاء حظر ${organizationName}`}
      consequences="سيستعيد أعضاء العيادة الوصول إليها، عدا من كان حسابه الشخصي محظورًا."
      note={{ label: 'سبب إلغاء الحظر', testID: 'unban-org-note' }}
      submitLabel="إلغاء الحظر"
      permission={{ on: 'organizations', action: 'ban' }}
      stepUpReason="لإلغاء حظر عيادة"
      failure="تعذّر إلغاء حظر العيادة"
      send={({ note }) => mutateAsync({ organizationId, note })}
    />
  );
}
