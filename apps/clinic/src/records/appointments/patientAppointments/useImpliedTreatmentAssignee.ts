import { useTreatmentDoctor } from '#/records/treatments/treatmentAbilities';

/** The doctor of the treatment that a new appointment is for, or null. */
export const useImpliedTreatmentAssignee = (treatmentId: string | null | undefined): string | null =>
  useTreatmentDoctor(treatmentId) ?? null;
