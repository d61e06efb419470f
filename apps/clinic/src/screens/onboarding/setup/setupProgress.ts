import { type OnboardingChapterContext, type OnboardingStepId, visibleChapters } from '../form/chapters';

/** The steps for which the clinic has to be there, in the order of both paths. */
const SETUP_STEPS: readonly OnboardingStepId[] = ['hours', 'services', 'resources', 'mySchedule', 'devices'];

export type SetupPlace = OnboardingStepId | 'hub';

/** How far somebody has come in setting up their clinics. */
export type SetupProgress = {
  /** The clinic being set up; null until one of several is chosen. */
  organizationId: string | null;
  place: SetupPlace;
  doneIds: readonly string[];
};

/** The progress as it is stored for all devices of its user. `over` stays, since a browser can go back to the steps. */
export type StoredProgress = SetupProgress | { organizationId: string; place: 'over' };

export const setupStepsOf = (context: OnboardingChapterContext): readonly OnboardingStepId[] =>
  visibleChapters(context)
    .flatMap(({ steps }) => steps.map(({ id }) => id))
    .filter((id) => SETUP_STEPS.includes(id));

/** Where to go on: rights that come late may have taken away the step at which somebody stood. */
export const standingAt = (place: SetupPlace, steps: readonly OnboardingStepId[]): SetupPlace => {
  if (place === 'hub') return place;
  const reached = SETUP_STEPS.indexOf(place);
  return steps.find((id) => SETUP_STEPS.indexOf(id) >= reached) ?? 'hub';
};

export const stepAfter = (place: SetupPlace, steps: readonly OnboardingStepId[]): SetupPlace =>
  steps[steps.indexOf(place as OnboardingStepId) + 1] ?? 'hub';

export const stepBefore = (place: SetupPlace, steps: readonly OnboardingStepId[]): SetupPlace | undefined =>
  steps[steps.indexOf(place as OnboardingStepId) - 1];

export const hasEndedWith = (organizationIds: readonly string[], stored: StoredProgress | null) =>
  stored?.place === 'over' && organizationIds.some((id) => id === stored.organizationId);

/** Goes on where somebody was, if it was with these clinics. */
export const beginWith = (organizationIds: readonly string[], stored: StoredProgress | null): SetupProgress => {
  const left = stored?.place === 'over' ? null : stored;
  if (left && organizationIds.some((id) => id === left.organizationId)) return left;
  const doneIds = left?.doneIds.filter((id) => organizationIds.includes(id)) ?? [];
  const open = organizationIds.filter((id) => !doneIds.includes(id));
  return open.length > 1
    ? { organizationId: null, place: 'chooseClinic', doneIds }
    : { organizationId: open[0] ?? organizationIds[0] ?? null, place: SETUP_STEPS[0] as SetupPlace, doneIds };
};
