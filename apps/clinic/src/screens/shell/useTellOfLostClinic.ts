import { useEffect, useRef } from 'react';
import { showAlert } from '#/device/alert';
import { type OrganizationSummary, useNullableOrganization } from '#/library/user/organizationContext';

/** Alerts the user when another clinic is shown because theirs is gone, so that they don't work in the wrong one. */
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
