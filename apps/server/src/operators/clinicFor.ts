import { Constants, type Enum } from '@quorvelane/domain/enums';
import { parsePhoneNumberOrThrow } from '@quorvelane/phone/phoneNumbers';
import type { Account } from '../auth/accounts.ts';
import type { CreateOrganizationInput } from '../onboarding/createOrganizationInput.ts';

const isClinicCountry = (country: string | undefined): country is Enum<'country_code'> =>
  (Constants.public.Enums.country_code as readonly (string | undefined)[]).includes(country);

/** A new clinic is most likely where its owner's telephone is. Without one, its owner is asked in the first steps. */
const countryOf = ({ phone }: Account): Enum<'country_code'> | undefined => {
  const country = phone ? parsePhoneNumberOrThrow(`+${phone}`).country : undefined;
  return isClinicCountry(country) ? country : undefined;
};

/** A clinic of which only the name is known; its owner can set the rest right. */
export const clinicFor = (
  owner: Account,
  { name, description }: Pick<CreateOrganizationInput, 'name' | 'description'>,
): CreateOrganizationInput => ({
  name,
  description,
  country: countryOf(owner),
  preferences: {
    primaryHexColor: null,
    numberingSystem: 'follow_locale',
    currencyDisplayPreference: 'standard',
    hourCycle: 'follow_device',
    toothNumberingSystem: 'iso_3950',
  },
});
