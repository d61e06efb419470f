import { type Href, Redirect, usePathname } from 'expo-router';

/** A treatment opens on its notes. */
export const TreatmentIndex = () => <Redirect href={`${usePathname().replace(/\/$/, '')}/notes` as Href} />;
