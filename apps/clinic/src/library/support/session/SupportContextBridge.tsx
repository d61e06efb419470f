import { useEffect } from 'react';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { setSupportOrganizationId } from './supportSession';

/** Lets whoever answers know from which clinic somebody asks. Mounted once: a second one would report "unset" as it goes. */
export function SupportContextBridge() {
  const { organizationId } = useNullableOrganization();
  useEffect(() => setSupportOrganizationId(organizationId), [organizationId]);
  useEffect(() => () => setSupportOrganizationId(undefined), []);
  return null;
}
