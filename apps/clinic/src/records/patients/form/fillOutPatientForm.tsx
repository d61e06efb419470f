import { promiseRender } from '#/components/layers/promiseRender';
import { PatientRecordFormLayer } from './PatientRecordFormLayer';
import type { PatientRecord } from './patientRecord';

type FilledOutPatient = { id: string; first_name?: string | null; last_name?: string | null };
type Props = { initialValues?: PatientRecord | null; resolve: (patient: FilledOutPatient | null) => void };

const PatientForm = ({ initialValues, resolve }: Props) => (
  <PatientRecordFormLayer
    isOpen
    initialValues={initialValues}
    onSave={({ patientId, first_name, last_name }) => resolve({ id: patientId, first_name, last_name })}
    onClose={() => resolve(null)}
  />
);

/**
 * Has the user add a patient, or edit one whose `id` is given; resolves to the saved patient, or to null. The caller
 * must render the modal beside itself.
 *
 *     const patient = await fillOutPatientForm({ initialValues: { first_name: 'سلمى' } });
 */
export const [fillOutPatientForm, FillOutPatientFormModal] = promiseRender(PatientForm);
