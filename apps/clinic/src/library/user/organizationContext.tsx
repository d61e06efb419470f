import type { Enum } from '@quorvelane/domain/enums';
import { createContext, useContext } from 'react';

/** One of the user's clinics. */
export type OrganizationSummary = {
  /** Null while the clinic's own row has not arrived on the device. */
  id: string | null;
  name: string | null;
  roles: string[];
  simulation: Enum<'organization_simulation'>;
  deletionScheduled: boolean;
  /** The operators have closed it to all its members. */
  isBanned: boolean;
};

export type OrganizationContextValue = {
  organizationId: string | null;
  organizationSimulation: Enum<'organization_simulation'>;
  setSelectedOrganizationId: (id: string | null | undefined) => void;
  isOrganizationsFetching: boolean;
  refetchOrganizations: () => Promise<void>;
  allOrganizations: OrganizationSummary[];
};

const OrganizationContext = createContext<OrganizationContextValue>({
  organizationId: null,
  organizationSimulation: 'none',
  setSelectedOrganizationId: () => {},
  isOrganizationsFetching: false,
  refetchOrganizations: async () => {},
  allOrganizations: [],
});

export const OrganizationProvider = OrganizationContext.Provider;

/** The selected clinic where there may be none. */
export const useNullableOrganization = () => useContext(OrganizationContext);

/** The clinic that is being worked on. */
export const useOrganization = () => {
  const organization = useNullableOrganization();
  if (!organization.organizationId) throw new Error('Organization context not found');
  return organization as OrganizationContextValue & { organizationId: string };
};
