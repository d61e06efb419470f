import { presetFor } from '@quorvelane/domain/countryPresets';
import type { ClinicLocation, OnboardingValues } from '../form/onboardingForm';

/** What a place found for the clinic changes in the form; what is absent stays as it is. */
export const placeFromLocation = (
  { country, city }: Pick<OnboardingValues, 'country' | 'city'>,
  location: Pick<ClinicLocation, 'country' | 'city'>,
): Partial<Pick<OnboardingValues, 'country' | 'enabledCurrencies' | 'city'>> => {
  const newCountry = location.country && location.country !== country ? location.country : undefined;
  // A city of the former country would be wrong in the new one.
  const newCity = location.city || (newCountry ? '' : city);
  return {
    ...(newCountry && { country: newCountry, enabledCurrencies: [...(presetFor(newCountry)?.currencies ?? [])] }),
    ...(newCity !== city && { city: newCity }),
  };
};
