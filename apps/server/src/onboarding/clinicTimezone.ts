import { presetFor } from '@quorvelane/domain/countryPresets';
import { anyCountryFromTimezone } from '@quorvelane/domain/places/countrySignals';

/**
 * The zone of a clinic's appointments. The computer that opens it may be set to another country than it stands in: then
 * the clinic's own counts.
 */
export const clinicTimezone = (country: string | undefined, sent: string | undefined): string | null => {
  const zoneCountry = anyCountryFromTimezone(sent);
  const isOfClinic = country ? zoneCountry === country : zoneCountry !== null;
  return (isOfClinic && sent) || (presetFor(country)?.timezone ?? null);
};
