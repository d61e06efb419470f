/*
 * Gives settings screens a pair of hooks for each locale preference, one that reads the clinic's
 * choice and one that stores a new one. Reading goes through a live query and then
 * `localeChoiceOf`, which turns a missing or unknown value into the default.
 */
import type { LocaleChoice, LocalePreference } from '@quorvelane/domain/localeChoices';
import { useLiveSuspenseQuery } from '../data/liveQueries';
import { useOrganization } from '../user/organizationContext';
import { useUpdatePreferences } from '../user/useUpdatePreferences';
import { createBuildOrgLocalePrefsQuery } from './createBuildOrgLocalePrefsQuery';
import { localeChoiceOf } from './localePreferences';

/** Shares its query with `LocaleProviderWithOrgPrefs`, so the rows are there already and nothing suspends. */
const useLocaleChoice = <Preference extends LocalePreference>(preference: Preference) => {
  const { organizationId } = useOrganization();
  // Only the first row counts. With no row, `stored` is undefined and the default holds, such as
  // `follow_device` for the hour cycle.
  const [stored] = useLiveSuspenseQuery(createBuildOrgLocalePrefsQuery(organizationId), 'organization:locale').data;
  return localeChoiceOf(preference, stored?.[preference]);
};

export const useHourCyclePreference = () => useLocaleChoice('hour_cycle');
/**
 * The parameter's name is also the key of the stored change, so renaming it would write another
 * field.
 */
export const useUpdateHourCyclePreference = () =>
  useUpdatePreferences((hour_cycle: LocaleChoice<'hour_cycle'>) => ({ hour_cycle }));

export const useNumberingSystemPreference = () => useLocaleChoice('numbering_system');
export const useUpdateNumberingSystemPreference = () =>
  useUpdatePreferences((numbering_system: LocaleChoice<'numbering_system'>) => ({ numbering_system }));

export const useCurrencyDisplayPreference = () => useLocaleChoice('currency_display_preference');
export const useUpdateCurrencyDisplayPreference = () =>
  useUpdatePreferences((currency_display_preference: LocaleChoice<'currency_display_preference'>) => ({
    currency_display_preference,
  }));
