/** Where the set-up begins. */
export type OnboardingResume =
  | { at: 'own.ready'; organizationId: string }
  | { at: 'invited.ready'; organizationIds: readonly string[] }
  /** From the first question. */
  | { at: 'start'; hasSavedName: true };

/** From the address of "/setup", which may name a clinic twice. */
export const resumeFrom = ({ path, org = '' }: { path?: string; org?: string | string[] }): OnboardingResume => {
  const organizationIds = [...new Set(String(org).split(','))].filter(Boolean);
  const [organizationId] = organizationIds;
  if (!organizationId) return { at: 'start', hasSavedName: true };
  return path === 'invited' ? { at: 'invited.ready', organizationIds } : { at: 'own.ready', organizationId };
};

export const organizationIdsOf = (resume: OnboardingResume): readonly string[] => {
  if (resume.at === 'start') return [];
  return resume.at === 'own.ready' ? [resume.organizationId] : resume.organizationIds;
};
