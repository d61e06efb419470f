/*
 * Turns the answers of the form into the request for a new clinic. Texts are trimmed first, so " "
 * counts as empty, and an optional value that is empty loses its key instead of being sent as ''.
 */
import type { OnboardingValues } from '../form/onboardingForm';

/** The values of a new clinic as they are sent to the server, without empty ones. */
export const clinicInputOf = (values: OnboardingValues, timezone: string | undefined) => {
  // The form's location can carry a country and a city as well, so its fields are picked one by
  // one below.
  const { enabledCurrencies, location } = values;
  const description = values.clinicDescription.trim();
  const city = values.city.trim();
  const addressLine = values.addressNote.trim();
  return {
    name: values.clinicName.trim(),
    ...(description && { description }),
    ...(values.country && { country: values.country }),
    ...(city && { city }),
    ...(timezone && { timezone }),
    ...(enabledCurrencies.length > 0 && { enabledCurrencies }),
    ...(location && {
      location: {
        latitude: location.latitude,
        longitude: location.longitude,
        altitude: location.altitude,
        source: location.source,
      },
    }),
    ...(addressLine && { addressLine }),
    preferences: {
      primaryHexColor: values.primaryHexColor,
      numberingSystem: values.numberingSystem,
      currencyDisplayPreference: values.currencyDisplayPreference,
      hourCycle: values.hourCycle,
      toothNumberingSystem: values.toothNumberingSystem,
    },
  };
};

/**
 * Derived from the function, so that the type can't drift from what is built.
 */
export type CreateClinicInput = ReturnType<typeof clinicInputOf>;
export type CreateClinicAnswer = { organizationId: string } | { failed: true; reason?: string };
