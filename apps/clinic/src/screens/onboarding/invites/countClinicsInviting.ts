type Invite = { organization_id: string | null };

/** How many clinics invite the user that are not yet theirs. */
export const countClinicsInviting = (
  invites: readonly Invite[] | undefined,
  clinics: readonly { id: string | null }[],
) => {
  const joined = new Set(clinics.map(({ id }) => id));
  return new Set(invites?.map(({ organization_id }) => organization_id).filter((id) => !joined.has(id))).size;
};
