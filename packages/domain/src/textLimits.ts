/** How long the texts of a new clinic and of its people may be; fields and server know the same. */
export const TEXT_LIMITS = {
  personName: 100,
  clinicName: 100,
  clinicDescription: 1000,
  city: 100,
  addressNote: 300,
} as const;

/** For passwords that people choose themselves. */
export const DEFAULT_PASSWORD_MIN_LENGTH = 6;
