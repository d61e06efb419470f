import { useMutation } from '@tanstack/react-query';
import { useSystem } from '../data/liveQueries';
import { useOrganization } from '../user/organizationContext';
import { saveOrganizationPreferences } from '../user/saveOrganizationPreferences';

/** Gives the open clinic another colour, on all devices of all its members; null for the application's own. */
export const useUpdateOrganizationPrimaryColor = () => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  return useMutation({
    mutationFn: (color: string | null) => saveOrganizationPreferences(db, organizationId, { primary_hex_color: color }),
    // It is written to this device: that needs no network.
    networkMode: 'always',
  });
};
