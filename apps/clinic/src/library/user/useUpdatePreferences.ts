import { useMutation } from '@tanstack/react-query';
import { useSystem } from '../data/liveQueries';
import { useOrganization } from './organizationContext';
import { type OrganizationPreferences, saveOrganizationPreferences } from './saveOrganizationPreferences';

/** Changes something for the whole clinic that is open, on all devices of all its members. */
export const useUpdatePreferences = <Choice>(preferencesOf: (choice: Choice) => Partial<OrganizationPreferences>) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  return useMutation({
    mutationFn: (choice: Choice) => saveOrganizationPreferences(db, organizationId, preferencesOf(choice)),
    // The choice is written to this device, which needs no network.
    networkMode: 'always',
  });
};
