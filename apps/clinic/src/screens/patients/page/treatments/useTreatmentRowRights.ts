/*
 * Gathers the member's rights over treatments into one memoized object of functions that take the
 * assigned doctor. The list can then ask about each row without calling hooks per row.
 */
import { useMemo } from 'react';
import { useCanAll } from '#/library/permissions/useCan';
import { useTreatmentTransactionGates } from '#/records/treatments/transactionGates';
import {
  labWorkAbilities,
  useCanDeleteTreatment,
  useCanEditLabWork,
  useCanEditTreatment,
  useCanEditTreatmentFinancials,
  useIsOwnDoctor,
} from '#/records/treatments/treatmentAbilities';

/**
 * Null when the treatment has no doctor assigned.
 */
type DoctorId = string | null;

/** What the member may do with a treatment in the list, by the doctor it is assigned to. */
export const useTreatmentRowRights = () => {
  const isOwn = useIsOwnDoctor();
  const canEdit = useCanEditTreatment();
  const canDelete = useCanDeleteTreatment();
  const { canAddFor: canPay } = useTreatmentTransactionGates();
  const canDiscount = useCanEditTreatmentFinancials();
  const own = labWorkAbilities(true);
  const others = labWorkAbilities(false);
  // Hooks can't run inside canAddLabWork, which is called per treatment, so both answers are
  // worked out beforehand and the doctor merely decides between them.
  const [addOwn, addOthers] = [useCanAll(own.add).ok, useCanAll(others.add).ok];
  const canEditLabWork = useCanEditLabWork();
  return useMemo(
    () => ({
      canEdit,
      canDelete,
      canPay,
      canDiscount,
      canAddLabWork: (doctorId: DoctorId) => (isOwn(doctorId) ? addOwn : addOthers),
      canEditLabWork,
    }),
    [isOwn, canEdit, canDelete, canPay, canDiscount, addOwn, addOthers, canEditLabWork],
  );
};
