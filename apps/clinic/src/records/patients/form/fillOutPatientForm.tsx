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
 * Adds a patient (or, given one with `id`, edits it) from any form, and gives back the saved one, or null. The host
 * must stand where it is called.
 *
 *     const patient = await fillOutPatientForm({ initialValues: { first_name: 'سلمى' } });
 */
export const [fillOutPatientForm, FillOutPatientFormModal] = promiseRender(PatientForm);
