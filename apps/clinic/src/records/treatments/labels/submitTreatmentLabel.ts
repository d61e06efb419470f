import { createSubmitLabel, DuplicateLabelError } from '#/records/patients/labels/createSubmitLabel';

export class DuplicateTreatmentLabelError extends DuplicateLabelError {
  override name = 'DuplicateTreatmentLabelError';
}

/** Adds or edits a label for treatments. Throws `DuplicateTreatmentLabelError` if another label has the same name. */
export const submitTreatmentLabel = createSubmitLabel('treatment', DuplicateTreatmentLabelError);
