import { TreatmentContent } from './TreatmentContent';

type Props = { treatmentId: string; patientId: string; onBackToPatient: () => void };

/** A treatment's page in a panel, beside a page that has the address. */
export const TreatmentDetailEmbedded = ({ treatmentId, patientId, onBackToPatient }: Props) => (
  <TreatmentContent
    treatmentId={treatmentId}
    basePath={`/patients/${patientId}/treatments/${treatmentId}`}
    back={{ title: 'المعالجات', href: `/patients/${patientId}/treatments` }}
    onBackToPatient={onBackToPatient}
  />
);
