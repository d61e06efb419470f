import { promiseRender } from '#/components/layers/promiseRender';
import { LabelForm, type LabelFormProps } from '#/records/patients/labels/LabelForm';
import { submitTreatmentLabel } from './submitTreatmentLabel';

const TreatmentLabelForm = (props: LabelFormProps) => (
  <LabelForm {...props} kind="treatment" submit={submitTreatmentLabel} />
);

/** Has the user add a treatment label; resolves to it, or to null. The caller must render the modal beside itself. */
export const [fillOutTreatmentLabelForm, FillOutTreatmentLabelFormModal] = promiseRender(TreatmentLabelForm);
