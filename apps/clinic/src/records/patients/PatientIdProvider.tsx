import { useLocalSearchParams } from 'expo-router';
import { createContext, type ReactNode, useContext } from 'react';

const PatientIdContext = createContext<string | undefined>(undefined);

type Props = { patientId: string; children: ReactNode };

/** Provides the patient's id to pages within a panel, which have no address of their own. */
export const PatientIdProvider = ({ patientId, children }: Props) => (
  <PatientIdContext value={patientId}>{children}</PatientIdContext>
);

/** The id of the patient whose page is open; an empty text on other pages. */
export const usePatientId = () => {
  const { patientId: named } = useLocalSearchParams<{ patientId?: string | string[] }>();
  const given = useContext(PatientIdContext);
  return given ?? [named].flat()[0] ?? '';
};
