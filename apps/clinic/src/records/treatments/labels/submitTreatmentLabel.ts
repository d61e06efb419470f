import { createSubmitLabel, DuplicateLabelError } from '#/records/patients/labels/createSubmitLabel';

export class DuplicateTreatmentLabelError extends DuplicateLabelError {
  override name = 'DuplicateTreatmentLabelError';
}

/** Creates a label for a clinic's treatments. Throws `DuplicateTreatmentLabelError` when there is one of that name. */
export const submitTreatmentLabel = createSubmitLabel('treatment', DuplicateTreatmentLabelError);
