import { Constants, type Enum } from '@quorvelane/domain/enums';
import { parsePhoneNumberOrThrow } from '@quorvelane/phone/phoneNumbers';
import type { Account } from '../auth/accounts.ts';
import type { CreateOrganizationInput } from '../onboarding/createOrganizationInput.ts';
import type { Services } from '../services.ts';

const isClinicCountry = (country: string | undefined): country is Enum<'country_code'> =>
  (Constants.public.Enums.country_code as readonly (string | undefined)[]).includes(country);

/** A new clinic is most likely where its owner's telephone is. Without one, its owner is asked in the first steps. */
const countryOf = ({ phone }: Account): Enum<'country_code'> | undefined => {
  const country = phone ? parsePhoneNumberOrThrow(`+${phone}`).country : undefined;
  return isClinicCountry(country) ? country : undefined;
};

/** Whoever has taken the first steps isn't asked again: a further clinic is most likely in the country of the last one. */
const countryOfLastClinic = ({ rows }: Services, userId: string): Enum<'country_code'> | undefined => {
  const [preferences] = rows.find('user_preferences', { user_id: userId });
  if (!preferences?.onboarding_completed) return undefined;
  return rows
    .find('user_organization_associations', { user_id: userId })
    .map(({ organization_id }) => rows.read('organizations', String(organization_id))?.country ?? undefined)
    .findLast(isClinicCountry);
};

/** A clinic of which only the name is known; its owner can set the rest right. */
export const clinicFor = (
  services: Services,
  owner: Account,
  { name, description }: Pick<CreateOrganizationInput, 'name' | 'description'>,
): CreateOrganizationInput => ({
  name,
  description,
  country: countryOf(owner) ?? countryOfLastClinic(services, owner.id),
  preferences: {
    primaryHexColor: null,
    numberingSystem: 'follow_locale',
    currencyDisplayPreference: 'standard',
    hourCycle: 'follow_device',
    toothNumberingSystem: 'iso_3950',
  },
});
