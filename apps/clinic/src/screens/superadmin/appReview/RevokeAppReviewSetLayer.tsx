/*
 * Fills the shared RevokeLayer with what deleting a review set needs: the wording, the permission,
 * a reason field and a send callback that joins the typed reason to the setId. The caller draws
 * the control that opens it, through trigger.
 */
import type { ReactNode } from 'react';
import type { TriggerProps } from '#/components/layers/ResponsiveLayer';
import { RevokeLayer } from '../frame/RevokeLayer';
import { useRevokeAppReviewSet } from './appReviewData';
import { APP_REVIEW_COPY } from './appReviewTexts';

const copy = APP_REVIEW_COPY.revoke;

type Props = { setId: string; trigger: (props: TriggerProps) => ReactNode };

/** Deletes a set with all its clinics and accounts. */
export function RevokeAppReviewSetLayer({ setId, trigger }: Props) {
  // Deleting goes by the delete permission on organizations, unlike creating a set or changing a
  // password, which go by demo_accounts.
  const { mutateAsync: revoke } = useRevokeAppReviewSet();
  return (
    <RevokeLayer
      title={copy.title}
      consequences={copy.helper}
      reason={{ label: copy.reason, placeholder: copy.reasonPlaceholder, testID: 'app-review-revoke-reason' }}
      submitLabel={copy.submit}
      permission={{ on: 'organizations', action: 'delete' }}
      stepUpReason={copy.stepUpReason}
      refusal={copy.stepUpFailed}
      failure="تعذّر حذف المجموعة"
      send={(reason) => revoke({ setId, reason })}
      trigger={trigger}
      testID="revoke-app-review-set"
    />
  );
}
