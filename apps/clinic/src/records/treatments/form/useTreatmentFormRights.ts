import { type Bucket, classifyTreatmentChild } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import { useCanEditTreatmentFinancials, useIsOwnDoctor, useTreatmentFinancialsVisible } from '../treatmentAbilities';
import type { TreatmentRecord } from './treatmentRecord';

type Id = string | null | undefined;

/** The user's permissions for the treatment in the form. They depend on the stored doctor and on the chosen one. */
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
    /** The user's membership, if they are a doctor and may save own treatments. */
    ownDoctorId,
    toSaveFor,
    /** Whether the treatment can be saved for any doctor. */
    toSave: isNew ? (ownDoctorId ? own : others) : toSaveFor(storedDoctorId),
    /** Whether the form shows price and shares if the given doctor is chosen. */
    financialsFor: (doctorId: Id): 'hidden' | 'readOnly' | 'editable' => {
      if (isNew) return canEditFinancials(doctorId) ? 'editable' : 'hidden';
      if (!isPriceSeen) return 'hidden';
      return canEditFinancials(storedDoctorId, doctorId) ? 'editable' : 'readOnly';
    },
  };
};

export type TreatmentFormRights = ReturnType<typeof useTreatmentFormRights>;
