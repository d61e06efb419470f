import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useRef } from 'react';
import type { FocusRef } from '../../../../../components/layers/Modal.types';
import { ResponsiveLayer } from '../../../../../components/layers/ResponsiveLayer';
import { useTRPC } from '../../../../../library/signedIn/useTRPC';
import type { InviteRow } from '../inviteRow';
import { InviteShareFlow } from './InviteShareFlow';

type Props = {
  invite?: InviteRow;
  organizationId: string;
  awaited?: ReactNode;
  isOpen: boolean;
  onClose: () => void;
  finalFocusRef: FocusRef;
};
// TEMPORARY
export function ShareInviteDialog({ invite, organizationId, awaited, finalFocusRef, ...layer }: Props) {
  const ref = useRef(null);
  const { data } = useQuery(
    useTRPC().invite.readCode.queryOptions(
      { organizationId, inviteId: invite?.id ?? '' },
      { enabled: Boolean(invite) },
    ),
  );
  return (
    <ResponsiveLayer
      {...layer}
      title="مشاركة الدعوة"
      useScrollView={false}
      initialFocusRef={ref}
      finalFocusRef={finalFocusRef}
    >
      {invite ? (
        data ? (
          <InviteShareFlow
            invite={{ ...invite, code: data.code, code_expires_at: data.codeExpiresAt }}
            organizationId={organizationId}
            initialFocusRef={ref}
            onDone={layer.onClose}
          />
        ) : null
      ) : (
        awaited
      )}
    </ResponsiveLayer>
  );
}
