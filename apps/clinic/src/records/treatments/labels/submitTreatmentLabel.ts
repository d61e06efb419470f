import { createSubmitLabel, DuplicateLabelError } from '#/records/patients/labels/createSubmitLabel';

export class DuplicateTreatmentLabelError extends DuplicateLabelError {
  override name = 'DuplicateTreatmentLabelError';
}

/** Creates a treatment label. Throws `DuplicateTreatmentLabelError` if the clinic already has one of that name. */
export const submitTreatmentLabel = createSubmitLabel('treatment', DuplicateTreatmentLabelError);
