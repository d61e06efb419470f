import type { OrganizationSummary } from './organizationContext';

/** The clinic that was chosen last on this device. */
export const SELECTED_ORGANIZATION_KEY = 'selectedOrganizationId';

type Choice = {
  /** The user's clinics; undefined while they are being read. */
  organizations: readonly OrganizationSummary[] | undefined;
  /** The id chosen last on this device, if any. */
  rememberedId: string | null | undefined;
  /** The clinic in use until now. */
  previous: OrganizationSummary | undefined;
};

/**
 * The clinic to work in. The one in use stays for as long as the user belongs to it, so that a form half
 * filled in is never saved into another clinic; it also stays while the list is being read again. Whoever was shut
 * out of the last one has none.
 */
export const selectOrganization = ({ organizations, rememberedId, previous }: Choice) => {
  if (!organizations) return { resolved: previous };
  const withId = (id: string | null | undefined) =>
    id ? organizations.find((organization) => organization.id === id) : undefined;
  const match = withId(rememberedId);
  const resolved = match ?? withId(previous?.id) ?? organizations[0];
  return {
    resolved,
    /** The remembered clinic is no longer the user's: remember the one in use instead. */
    repairedId: rememberedId && organizations.length > 0 && !match ? (resolved?.id ?? null) : undefined,
  };
};
