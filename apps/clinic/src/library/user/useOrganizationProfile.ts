import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '../data/liveQueries';
import { createBuildOrgLocalePrefsQuery } from '../locale/createBuildOrgLocalePrefsQuery';
import { useOrganizationCountry } from '../locale/useOrganizationCountry';
import { useOrganization } from './organizationContext';

const NAMELESS_CLINIC = 'عيادتك';

/** What the texts that go to a clinic's patients need to know of it. */
export type OrganizationProfile = {
  name: string;
  /** As "Asia/Damascus". */
  timezone: string | null;
  /** The country in which its phone numbers are read, as two capital letters. */
  country: string;
  locale: string | null;
  hourCycle: string;
};

/** Shares its query with `LocaleProviderWithOrgPrefs`, so the rows are there already and nothing suspends. */
export const useOrganizationProfile = (): OrganizationProfile => {
  const { organizationId, allOrganizations } = useOrganization();
  const [stored] = useLiveSuspenseQuery(createBuildOrgLocalePrefsQuery(organizationId), 'organization:locale').data;
  const name = stored?.name || allOrganizations.find(({ id }) => id === organizationId)?.name || NAMELESS_CLINIC;
  const country = useOrganizationCountry();
  return useMemo(
    () => ({
      name,
      timezone: stored?.timezone ?? null,
      country,
      locale: stored?.locale ?? null,
      hourCycle: stored?.hour_cycle ?? 'follow_locale',
    }),
    [name, country, stored?.timezone, stored?.locale, stored?.hour_cycle],
  );
};
