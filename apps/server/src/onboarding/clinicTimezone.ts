import { presetFor } from '@quorvelane/domain/countryPresets';

/** The zone of a clinic's appointments: the device that opens it may be set to another country than it stands in. */
export const clinicTimezone = (country: string | undefined, _sent: string | undefined): string | null =>
  presetFor(country)?.timezone ?? null;
