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
 * Adds a treatment on the way, from any form, and gives back the saved one, or null. The host must stand where it is
 * called.
 *
 *     const treatment = await fillOutTreatmentForm({ patientId });
 */
export const [fillOutTreatmentForm, FillOutTreatmentFormModal] = promiseRender(TreatmentForm);
