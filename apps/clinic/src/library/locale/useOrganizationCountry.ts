import { DEFAULT_PHONE_COUNTRY, toCountryCode } from '@quorvelane/phone/phoneNumbers';
import { useHomeCountry } from './clinicCurrencies';

/** The country in which the clinic's phone numbers are read, as two capital letters. */
export const useOrganizationCountry = (): string => toCountryCode(useHomeCountry()) ?? DEFAULT_PHONE_COUNTRY;
