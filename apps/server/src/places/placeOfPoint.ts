import { listedCountries } from '@quorvelane/domain/places/listedCountries';
import type { PointPlace } from '@quorvelane/domain/places/validateClinicPlace';
import { PRESET_CITIES } from '@quorvelane/domain/presetCities';

export type Point = { latitude: number; longitude: number };

/** A point this near to the middle of a city counts as in it. */
const NEAR_KM = 15;
const EARTH_RADIUS_KM = 6371;

const radians = (degrees: number) => (degrees * Math.PI) / 180;

const kilometresBetween = (one: Point, other: Point) => {
  const height = Math.sin(radians(one.latitude - other.latitude) / 2) ** 2;
  const width = Math.sin(radians(one.longitude - other.longitude) / 2) ** 2;
  const share = height + Math.cos(radians(one.latitude)) * Math.cos(radians(other.latitude)) * width;
  return 2 * EARTH_RADIUS_KM * Math.asin(Math.sqrt(share));
};

const nearestCity = (point: Point, countries: readonly string[]): PointPlace | undefined => {
  let nearest: PointPlace | undefined;
  let shortest = NEAR_KM;
  for (const country of countries) {
    for (const city of PRESET_CITIES[country] ?? []) {
      const distance = kilometresBetween(point, city);
      if (distance > shortest) continue;
      shortest = distance;
      nearest = { country, city: city.ar };
    }
  }
  return nearest;
};

/**
 * The country of a point, and the city that we know there; nothing where no country is. Borders decide: some cities lie
 * nearer to one across them. Where they name a country that has no clinics of ours, a near city of another one does:
 * who made the borders may see them differently, as around Jerusalem.
 */
export const placeOfPoint = async (point: Point): Promise<PointPlace | null> => {
  // Imported on first use: the package reads its borders for a moment, for which the server's start doesn't wait.
  const { iso1A2Code } = await import('@rapideditor/country-coder');
  const country = iso1A2Code([point.longitude, point.latitude]);
  const listed = listedCountries('net');
  if (country && listed.includes(country)) return nearestCity(point, [country]) ?? { country, city: null };
  return nearestCity(point, listed) ?? (country ? { country, city: null } : null);
};
