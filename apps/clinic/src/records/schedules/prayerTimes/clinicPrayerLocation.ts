/*
 * Turns a clinic's stored address fields into a place with coordinates, or into the first reason
 * why there is none. The country is settled first, since the preset time zone and the preset city
 * are both looked up by it.
 */
import { presetFor } from '@quorvelane/domain/countryPresets';
import { presetCityCoordinates } from '@quorvelane/domain/presetCities';
import type { ClinicPrayerLocation } from './prayerLocation';

type Place = {
  country: string | null;
  city: string | null;
  timezone: string | null;
  latitude: number | null;
  longitude: number | null;
};

export const clinicPrayerLocation = ({ latitude, longitude, ...place }: Place): ClinicPrayerLocation => {
  const country = place.country?.trim().toUpperCase() ?? '';
  if (!/^[A-Z]{2}$/.test(country)) return { known: false, reason: 'no_country' };
  const timeZone = place.timezone?.trim() || presetFor(country)?.timezone;
  if (!timeZone) return { known: false, reason: 'no_time_zone' };
  // Compared with null, since 0 is a valid coordinate; one without the other falls back to the
  // city.
  if (latitude !== null && longitude !== null) {
    return { known: true, country, timeZone, latitude, longitude, source: 'coordinates' };
  }
  const coordinates = presetCityCoordinates(country, place.city);
  if (!coordinates) return { known: false, reason: 'no_city' };
  return { known: true, country, timeZone, ...coordinates, source: 'city' };
};
