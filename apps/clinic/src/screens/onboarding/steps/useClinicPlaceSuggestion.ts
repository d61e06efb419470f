/*
 * Guesses the country and city of a new clinic. The verified phone number, the server's hints
 * about the connection, the time zone and the device's language are gathered as signals and
 * weighed twice: once among the countries on offer, and once among all countries for the map.
 * Either result may still change until loading ends.
 */
import { useValue } from '@legendapp/state/react';
import {
  anyCountryFromLanguageTag,
  anyCountryFromTimezone,
  countryFromLanguageTag,
  countryFromTimezone,
} from '@quorvelane/domain/places/countrySignals';
import {
  type CountrySignal,
  listedCountries,
  pickDefaultCountry,
  type RegionalDomain,
} from '@quorvelane/domain/places/listedCountries';
import { mapCountryFromSignals } from '@quorvelane/domain/places/mapViews';
import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { trpc } from '#/library/api/trpc';
import { DOMAIN, timeZone } from '#/library/environment/environment';
import { systemLocale$ } from '#/library/locale/deviceLocale';
import { countryOfPhone } from './countryOfPhone';
import { useVerifiedContacts } from './useVerifiedContacts';

export type ClinicPlaceSuggestion = {
  /** The countries in which a clinic can be opened. */
  offered: readonly string[];
  /**
   * `signal` tells which clue decided.
   */
  country: { country: string; signal: CountrySignal | 'domain' } | null;
  /**
   * Known from the connection, so it is given only if the suggested country is the connection's
   * too. If SY is suggested while the connection is in DE, it is null.
   */
  city: string | null;
  /** The country at which a map opens, which may be any in the world. */
  mapCountry: string | null;
  isLoading: boolean;
};

export const regionalDomain = (): RegionalDomain => (DOMAIN === 'sy' ? 'sy' : 'net');

/** Where the new clinic probably is, judging by the account, the connection and the device. */
export const useClinicPlaceSuggestion = (): ClinicPlaceSuggestion => {
  const [domain] = useState(regionalDomain);
  const offered = listedCountries(domain);
  // With a single country on offer the server isn't asked, and the city stays null.
  const hasChoice = offered.length > 1;
  const contacts = useVerifiedContacts();
  const hints = useQuery({
    queryKey: ['onboarding', 'hints'],
    queryFn: () => trpc.onboarding.hints.query(),
    enabled: hasChoice,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
    // Without a network it fails at once, and the other signals decide.
    networkMode: 'always',
  });
  const language = useValue(systemLocale$);
  const phone = countryOfPhone(contacts.phone);
  // All three are null until the answer comes, and also if it fails.
  const { country: connection = null, mapCountry: connectionOnMap = null, city = null } = hints.data ?? {};
  // A disabled query without data stays pending, so without `hasChoice` the loading would never
  // end.
  const isLoading = contacts.isLoading || (hasChoice && hints.isPending);

  // Gives the same object until an input changes, so effects may depend on it.
  return useMemo(() => {
    const country = pickDefaultCountry(domain, {
      phone,
      ip: connection,
      timezone: countryFromTimezone(timeZone),
      language: countryFromLanguageTag(language),
    });
    return {
      offered,
      country,
      city: country && country.country === connection ? city : null,
      mapCountry: mapCountryFromSignals({
        phone,
        ip: connectionOnMap,
        timezone: anyCountryFromTimezone(timeZone),
        language: anyCountryFromLanguageTag(language),
      }),
      isLoading,
    };
  }, [domain, offered, phone, connection, connectionOnMap, city, language, isLoading]);
};
