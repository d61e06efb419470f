import { type Href, Redirect, useLocalSearchParams, usePathname } from 'expo-router';

/** Redirects from a treatment's address to its notes, and keeps the other parameters of the link. */
export function TreatmentIndex() {
  const { patientId, treatmentId, ...asked } = useLocalSearchParams<Record<string, string>>();
  const query = new URLSearchParams(asked).toString();
  const notes = `${usePathname().replace(/\/$/, '')}/notes`;
  return <Redirect href={(query ? `${notes}?${query}` : notes) as Href} />;
}
