import { promiseRender } from '#/components/layers/promiseRender';
import { LabelForm, type LabelFormProps } from '#/records/patients/labels/LabelForm';
import { submitTreatmentLabel } from './submitTreatmentLabel';

const TreatmentLabelForm = (props: LabelFormProps) => (
  <LabelForm {...props} kind="treatment" submit={submitTreatmentLabel} />
);

/** Creates a label for treatments from any form, and gives it back, or null. The host must stand where it is called. */
export const [fillOutTreatmentLabelForm, FillOutTreatmentLabelFormModal] = promiseRender(TreatmentLabelForm);
