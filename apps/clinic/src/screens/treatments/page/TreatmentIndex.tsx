import { type Href, Redirect, useLocalSearchParams, usePathname } from 'expo-router';

/** A treatment opens on its notes, with whatever else its link asks for. */
export function TreatmentIndex() {
  const { patientId, treatmentId, ...asked } = useLocalSearchParams<Record<string, string>>();
  const query = new URLSearchParams(asked).toString();
  const notes = `${usePathname().replace(/\/$/, '')}/notes`;
  return <Redirect href={(query ? `${notes}?${query}` : notes) as Href} />;
}
