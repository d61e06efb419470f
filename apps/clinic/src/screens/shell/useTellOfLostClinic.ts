import { useEffect, useRef } from 'react';
import { showAlert } from '#/device/alert';
import { type OrganizationSummary, useNullableOrganization } from '#/library/user/organizationContext';

/** Nobody should go on working in another clinic without knowing it, because theirs was taken away meanwhile. */
export const useTellOfLostClinic = () => {
  const { organizationId, allOrganizations } = useNullableOrganization();
  const current = allOrganizations.find(({ id }) => id === organizationId);
  const previous = useRef<OrganizationSummary>(undefined);
  useEffect(() => {
    const left = previous.current;
    previous.current = current;
    if (!left || !current || allOrganizations.some(({ id }) => id === left.id)) return;
    showAlert(`لم تعد «${left.name}» متاحة لك`, `يعرض التطبيق الآن «${current.name}».`);
  }, [current, allOrganizations]);
};
