/*
 * Keeps the treatment that was chosen for an advance and shows the payout form for it. `payAhead`
 * stores the choice and opens the layer, while the member comes from the page's context, so this
 * has to run inside `MemberPageProvider`.
 */
import { type ReactNode, Suspense, useCallback, useState } from 'react';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { type TreatmentToPay, useMemberPage } from '../useMemberPage';

const MemberTransactionLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/payout/MemberTransactionLayer')).MemberTransactionLayer,
}));

/** Pays the member for one treatment before the patient has paid for it. Render `layer` once, beside the list. */
export const useAdvance = (): { payAhead: (treatment: TreatmentToPay) => void; layer: ReactNode } => {
  const { memberId, memberName } = useMemberPage();
  const { isOpen, open, close, isWanted } = useLazyLayer();
  const [treatment, setTreatment] = useState<TreatmentToPay>();
  const payAhead = useCallback(
    (chosen: TreatmentToPay) => {
      setTreatment(chosen);
      open();
    },
    [open],
  );
  // Nothing is rendered until a treatment was chosen. Closing does not clear the choice, so the
  // form keeps its treatment while `isOpen` turns false.
  const layer = isWanted && treatment && (
    <Suspense fallback={null}>
      <MemberTransactionLayer
        memberId={memberId}
        memberName={memberName}
        treatment={treatment}
        isOpen={isOpen}
        onClose={close}
      />
    </Suspense>
  );
  return { payAhead, layer };
};
