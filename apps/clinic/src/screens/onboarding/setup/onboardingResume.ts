/** Where the set-up begins. */
export type OnboardingResume =
  | { at: 'own.ready'; organizationId: string }
  | { at: 'invited.ready'; organizationIds: readonly string[] }
  /** From the first question. */
  | { at: 'start'; hasSavedName: true };

/** From the address of "/setup". */
export const resumeFrom = ({ path, org = '' }: { path?: string; org?: string }): OnboardingResume => {
  const organizationIds = org.split(',').filter(Boolean);
  const [organizationId] = organizationIds;
  if (!organizationId) return { at: 'start', hasSavedName: true };
  return path === 'invited' ? { at: 'invited.ready', organizationIds } : { at: 'own.ready', organizationId };
};
