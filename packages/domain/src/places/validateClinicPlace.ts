/*
 * Checks the country and city chosen for a clinic against each other and against the place found
 * for its point on the map, and returns Arabic messages by field. A point outside the listed
 * countries, or in another country than the chosen one, ends the check with a location error
 * alone. Without a place, only the country is checked.
 */
import { presetFor } from '../countryPresets.ts';
import { countryName } from './countryName.ts';
import { listedCountries, type RegionalDomain } from './listedCountries.ts';

export const PLACE_FIELDS = ['country', 'city', 'location'] as const;

/** A sentence for each field that doesn't fit the others. */
export type PlaceErrors = { [field in (typeof PLACE_FIELDS)[number]]?: string };

/** Where a point on the map lies, as far as that could be told. */
export type PointPlace = { country: string | null; city: string | null };

type ClinicPlace = {
  domain: RegionalDomain;
  country: string | null | undefined;
  city: string | null | undefined;
  place?: PointPlace | null;
};

const liesIn = (found: string, chosen: string) => `موقع العيادة على الخريطة في ${found}، لا في ${chosen}.`;

export const validateClinicPlace = ({ domain, country, city, place }: ClinicPlace): PlaceErrors => {
  const listed = listedCountries(domain);
  const errors: PlaceErrors = {};
  if (place) {
    if (!place.country || !listed.includes(place.country)) {
      return { location: 'موقع العيادة على الخريطة خارج الدول المتاحة.' };
    }
    if (country && country !== place.country) {
      return { location: liesIn(countryName(place.country), countryName(country)) };
    }
    // An unknown city on either side is no contradiction; two known ones must be the same text.
    if (place.city && city && place.city !== city) errors.city = liesIn(place.city, city);
  }
  // An empty country passes here, so a caller that requires one must check that itself.
  if (country && !(listed.includes(country) && presetFor(country))) {
    errors.country = `لا يدعم كورفيلان العيادات في ${countryName(country)} بعد.`;
  }
  return errors;
};

export const hasPlaceErrors = (errors: PlaceErrors | null | undefined): boolean =>
  PLACE_FIELDS.some((field) => Boolean(errors?.[field]));
