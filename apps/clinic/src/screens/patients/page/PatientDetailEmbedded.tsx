import { PatientIdProvider } from '#/records/patients/PatientIdProvider';
import { PatientsContent } from './PatientsContent';

type Props = { patientId: string; onBackToList: () => void };

/** A patient's page in a panel beside another screen, to which the address belongs. */
export const PatientDetailEmbedded = ({ patientId, onBackToList }: Props) => (
  <PatientIdProvider patientId={patientId}>
    <PatientsContent onBackToList={onBackToList} />
  </PatientIdProvider>
);
