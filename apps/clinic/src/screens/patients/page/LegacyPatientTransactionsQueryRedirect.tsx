import { type Href, Redirect, useLocalSearchParams, usePathname } from 'expo-router';
import { translateLegacyPatientTransactionsQuery } from '#/records/ledger/patientPage/translateLegacyPatientTransactionsQuery';

type Props = {
  /** The parameters that stand in the path itself. */
  routeParams: readonly string[];
};

/** Redirects old links, in which the filters have other names, to the same transactions. */
export function LegacyPatientTransactionsQueryRedirect({ routeParams }: Props) {
  const pathname = usePathname();
  const params = Object.entries(useLocalSearchParams()).filter(([name]) => !routeParams.includes(name));
  const translated = translateLegacyPatientTransactionsQuery(Object.fromEntries(params));
  if (!translated) return null;
  const query = new URLSearchParams(translated).toString();
  return <Redirect href={(query ? `${pathname}?${query}` : pathname) as Href} />;
}
