import type { OnboardingValues } from '../form/onboardingForm';
import type { ClinicPlaceSuggestion } from './useClinicPlaceSuggestion';

/** The suggested city, where it fits the chosen country and nothing says more. */
export const suggestedCityToApply = (
  values: Pick<OnboardingValues, 'country' | 'city' | 'location'>,
  { country, city }: Pick<ClinicPlaceSuggestion, 'country' | 'city'>,
): string | null => {
  if (values.city || values.location || country?.country !== values.country) return null;
  return city;
};
