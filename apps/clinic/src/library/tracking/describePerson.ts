/*
 * Builds the description of a person that goes to the analytics client: email, phone and full
 * name, each left out when empty, and the environment read from the origin.
 */
import type { User } from '@supabase/auth-js';
import { getFullName } from '#/utils/getFullName';
import { SERVICE_DOMAIN } from '../environment/buildSettings';
import type { AppEnvironment } from '../environment/environment';

const [SERVICE_LABEL] = SERVICE_DOMAIN.split('.');

const environmentOf = (origin: string) => {
  if (origin.includes(`app-staging.${SERVICE_LABEL}.`)) return 'staging';
  return origin.includes(`app.${SERVICE_LABEL}.`) ? 'production' : 'development';
};

const toE164 = async (phone: string) => {
  try {
    const { normalizeAuthPhoneToE164 } = await import('@quorvelane/phone/phoneNumbers');
    return normalizeAuthPhoneToE164(phone);
  } catch {
    // A failed import ends here too; `describePerson` then leaves the phone out.
    return undefined;
  }
};

type Profile = Parameters<typeof getFullName>[0];

/** What the analytics service is told of the user: their own data, and no patient's. */
export const describePerson = async (
  user: Pick<User, 'email' | 'phone'>,
  profile: Profile | null,
  { origin, appBaseUrl }: Pick<AppEnvironment, 'origin' | 'appBaseUrl'>,
) => {
  const email = user.email?.trim();
  const phone = user.phone && (await toE164(user.phone));
  const name = profile && getFullName(profile);
  return {
    ...(email && { email }),
    ...(phone && { phone }),
    ...(name && { name }),
    environment: environmentOf(origin),
    envUrl: appBaseUrl || null,
  };
};
