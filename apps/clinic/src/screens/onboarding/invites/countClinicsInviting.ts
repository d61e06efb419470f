type Invite = { organization_id: string | null };

/** Counts the clinics that invite the user, without those that they work in already. */
export const countClinicsInviting = (
  invites: readonly Invite[] | undefined,
  clinics: readonly { id: string | null }[],
) => {
  const joined = new Set(clinics.map(({ id }) => id));
  return new Set(invites?.map(({ organization_id }) => organization_id).filter((id) => !joined.has(id))).size;
};
