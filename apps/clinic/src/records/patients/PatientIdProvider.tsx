import { useLocalSearchParams } from 'expo-router';
import { createContext, type ReactNode, useContext } from 'react';

const PatientIdContext = createContext<string | undefined>(undefined);

type Props = { patientId: string; children: ReactNode };

/** Names the patient to a page that stands in a panel, where no address does. */
export const PatientIdProvider = ({ patientId, children }: Props) => (
  <PatientIdContext value={patientId}>{children}</PatientIdContext>
);

/** The patient whose page this is; empty outside of such a page. */
export const usePatientId = () => {
  const { patientId: named } = useLocalSearchParams<{ patientId?: string | string[] }>();
  const given = useContext(PatientIdContext);
  return given ?? [named].flat()[0] ?? '';
};
