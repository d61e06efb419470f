import { promiseRender } from '#/components/layers/promiseRender';
import { TreatmentRecordFormLayer } from './TreatmentRecordFormLayer';
import type { TreatmentRecord } from './treatmentRecord';

type Props = {
  patientId: string;
  initialValues?: TreatmentRecord;
  resolve: (treatment: { id: string; currency: string } | null) => void;
};

const TreatmentForm = ({ patientId, initialValues, resolve }: Props) => (
  <TreatmentRecordFormLayer
    isOpen
    isBottomAnchorAllowed={false}
    patientId={patientId}
    initialValues={initialValues}
    onSave={({ treatmentId, currency }) => resolve({ id: treatmentId, currency: currency ?? '' })}
    onClose={() => resolve(null)}
  />
);

/**
 * Has the user add a treatment; resolves to it, or to null. The caller must render the modal beside itself.
 *
 *     const treatment = await fillOutTreatmentForm({ patientId });
 */
export const [fillOutTreatmentForm, FillOutTreatmentFormModal] = promiseRender(TreatmentForm);
