import { useEffect } from 'react';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { setSupportOrganizationId } from './supportSession';

/** Tells the support from which clinic the user writes. Mount it only once: a second one would unset it in the end. */
export function SupportContextBridge() {
  const { organizationId } = useNullableOrganization();
  useEffect(() => setSupportOrganizationId(organizationId), [organizationId]);
  useEffect(() => () => setSupportOrganizationId(undefined), []);
  return null;
}
