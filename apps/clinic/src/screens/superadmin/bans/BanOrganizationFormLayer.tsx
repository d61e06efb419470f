/*
 * Gives `BanDecisionLayer` the texts, test ids, permission and request for banning a clinic. That
 * layer holds the form, asks for the second factor and closes once the request succeeds; here the
 * clinic's id is joined to the reason and note it hands over.
 */
import { useBanOrganization } from '../users/userData';
import { BanDecisionLayer, type LayerState } from './BanDecisionLayer';

type Props = LayerState & { organizationId: string; organizationName: string };

/** Closes a clinic to all its members; their accounts stay open. */
export function BanOrganizationFormLayer({ organizationId, organizationName, ...layer }: Props) {
  // The promise form of the mutation is needed, since the layer awaits `send` and shows a refusal
  // only if it rejects.
  const { mutateAsync } = useBanOrganization();
  return (
    <BanDecisionLayer
      {...layer}
      title={`حظر ${organizationName}`}
      consequences="سيفقد كل أعضاء هذه العيادة الوصول إلى بياناتها فورًا، وستتوقّف المزامنة على أجهزتهم. حساباتهم الشخصية لن تُحظر: من كان عضوًا في عيادة أخرى سيتابع عمله فيها."
      consequencesTestID="ban-org-consequences"
      reasonPrefix="ban-org-reason"
      note={{ label: 'ملاحظة داخلية', helperText: 'لن يراها أعضاء العيادة.', testID: 'ban-org-note' }}
      submitLabel="حظر العيادة"
      permission={{ on: 'organizations', action: 'ban' }}
      stepUpReason="لحظر عيادة"
      failure="تعذّر حظر العيادة"
      send={(decision) => mutateAsync({ organizationId, ...decision })}
    />
  );
}
