import { type Bucket, classifyTreatmentChild } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import { useCanEditTreatmentFinancials, useIsOwnDoctor, useTreatmentFinancialsVisible } from '../treatmentAbilities';
import type { TreatmentRecord } from './treatmentRecord';

type Id = string | null | undefined;

/**
 * What the member may do with the treatment in the form. It depends on whose it is, and on whose it becomes when
 * another doctor is chosen.
 */
export const useTreatmentFormRights = ({ id, assigned_organization_member_id: storedDoctorId }: TreatmentRecord) => {
  const isNew = !id;
  const rightTo = (bucket: Bucket) =>
    classifyTreatmentChild({ op: isNew ? 'insert' : 'update', bucket, shape: 'entity' });
  const own = useCan(rightTo('own'));
  const others = useCan(rightTo('non_own'));
  const member = usePermissionChecker();
  const isPriceSeen = useTreatmentFinancialsVisible(storedDoctorId);
  const canEditFinancials = useCanEditTreatmentFinancials();
  const isOwn = useIsOwnDoctor();

  const toSaveFor = (doctorId: Id) => (isOwn(doctorId) ? own : others);
  const ownDoctorId = member?.roles.includes('doctor') && own.ok ? member.memberId : null;
  return {
    /** The member, where they treat patients and may record it. */
    ownDoctorId,
    toSaveFor,
    /** Whether there is anybody for whom it can be saved. */
    toSave: isNew ? (ownDoctorId ? own : others) : toSaveFor(storedDoctorId),
    /** What the form shows of price and shares, when this is the doctor. */
    financialsFor: (doctorId: Id): 'hidden' | 'readOnly' | 'editable' => {
      if (isNew) return canEditFinancials(doctorId) ? 'editable' : 'hidden';
      if (!isPriceSeen) return 'hidden';
      return canEditFinancials(storedDoctorId, doctorId) ? 'editable' : 'readOnly';
    },
  };
};

export type TreatmentFormRights = ReturnType<typeof useTreatmentFormRights>;
