/*
 * Two offline devices that add the same thing, such as the name of a currency's own wallet, give it the same id, so
 * that it is one row. That id follows from things which outsiders may know, too. So it begins as the id of its clinic
 * does, and the server takes it from that clinic only: nobody can occupy it with a row of a clinic of his own.
 */

/** The first two groups of an id. No two clinics share them: their ids are random, and only the server makes them. */
const CLINICS_PART = 'xxxxxxxx-xxxx'.length;

export const clinicsPartOf = (id: string): string => id.slice(0, CLINICS_PART);

/** Derived ids are UUIDs of version 8; the others that devices make have another version. */
export const isDerivedId = (id: string): boolean => id.startsWith('-8', CLINICS_PART);

/** `digits`: the hash of what the row is, as hexadecimal digits. */
export const derivedId = (organizationId: string, digits: string): string => {
  const variant = ((Number.parseInt(digits.charAt(16), 16) & 3) | 8).toString(16);
  return [
    clinicsPartOf(organizationId),
    `8${digits.slice(13, 16)}`,
    variant + digits.slice(17, 20),
    digits.slice(20, 32),
  ].join('-');
};
