import type { OnboardingValues } from '../form/onboardingForm';
import type { ClinicPlaceSuggestion } from './useClinicPlaceSuggestion';

/** The suggested city, if it is in the chosen country and neither a city nor a place on the map is chosen. */
export const suggestedCityToApply = (
  values: Pick<OnboardingValues, 'country' | 'city' | 'location'>,
  { country, city }: Pick<ClinicPlaceSuggestion, 'country' | 'city'>,
): string | null => {
  if (values.city || values.location || country?.country !== values.country) return null;
  return city;
};
