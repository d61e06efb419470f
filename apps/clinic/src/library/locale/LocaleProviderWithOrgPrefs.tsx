/*
 * Reads the preferences of the selected clinic with a live query and provides formatters,
 * currencies and home country made from them. The query suspends until it has data, and
 * buildLocaleTag then joins the clinic's choices with those of the device and of the enclosing
 * provider. The children appear once useClinicTime agrees to the clinic's zone; until then the
 * fallback stands in their place.
 */
import { useValue } from '@legendapp/state/react';
import { clinicTimeZone } from '@quorvelane/domain/countryPresets';
import { clinicEnabledCurrencies } from '@quorvelane/domain/enabledCurrencies';
import { type ReactNode, useDeferredValue, useMemo } from 'react';
import { useDocumentLanguage } from '#/device/documentLanguage';
import { useLiveSuspenseQuery } from '../data/liveQueries';
import { useNullableOrganization } from '../user/organizationContext';
import { buildLocaleTag } from './buildLocaleTag';
import { EnabledCurrenciesProvider, HomeCountryProvider } from './clinicCurrencies';
import { createBuildOrgLocalePrefsQuery } from './createBuildOrgLocalePrefsQuery';
import { hourCycle$ } from './deviceLocale';
import { LocaleProvider, useLocale } from './LocaleProvider';
import { localeChoiceOf } from './localePreferences';
import { useClinicTime } from './useClinicTime';

/** Writes numbers, times and amounts as the selected clinic wants them, and times by its clocks. */
export function LocaleProviderWithOrgPrefs({ fallback, children }: { fallback: ReactNode; children: ReactNode }) {
  const { organizationId } = useNullableOrganization();
  // useLocale throws without a provider above, so this component has to stand beneath a
  // LocaleProvider. Its locale serves a clinic that has none: of "ar-SY-u-nu-latn" the part
  // "ar-SY" is taken.
  const { locale: enclosing } = useLocale();
  const deviceHourCycle = useValue(hourCycle$);
  const { data } = useLiveSuspenseQuery(
    // Deferred: otherwise the screens would disappear for a moment whenever another clinic is opened.
    useDeferredValue(createBuildOrgLocalePrefsQuery(organizationId)),
    'organization:locale',
  );
  // Undefined when the query finds no row, for which reason the fields are read with "?." below.
  const clinic = data[0];
  const { language, locale, hourCycle } = buildLocaleTag(clinic ?? {}, { enclosing, deviceHourCycle });
  // The array is a context value: made anew with each render, it would render its consumers again.
  const currencies = useMemo(
    () => clinicEnabledCurrencies(clinic?.enabled_currencies, clinic?.country),
    [clinic?.enabled_currencies, clinic?.country],
  );
  // Gets the language without the extensions for digits and hours, which the formatters alone
  // need.
  useDocumentLanguage(language);

  return useClinicTime(clinicTimeZone(clinic?.country, clinic?.timezone)) ? (
    <LocaleProvider
      locale={locale}
      hourCycle={hourCycle}
      currencyNotation={localeChoiceOf('currency_display_preference', clinic?.currency_display_preference)}
      sypDisambiguation="old"
    >
      <EnabledCurrenciesProvider value={currencies}>
        <HomeCountryProvider value={clinic?.country ?? null}>{children}</HomeCountryProvider>
      </EnabledCurrenciesProvider>
    </LocaleProvider>
  ) : (
    fallback
  );
}
