import { firstStepsDraft$, forgetFirstStepsDraft } from '#/library/user/firstStepsDraft';
import type { OnboardingStepId } from '../form/chapters';
import type { OnboardingValues } from '../form/onboardingForm';
import type { JoinedClinic } from '../invites/inviteRows';

/** The user's step in the wizard, and what they have typed so far. */
type WizardDraft = {
  step: OnboardingStepId;
  values: Partial<OnboardingValues>;
  joined: readonly JoinedClinic[];
  /** The clinic from whose invitation the name was filled in. */
  prefilledFrom: string | null;
  /** The id of the clinic if it was created already, so that a retry doesn't create another one. */
  createdId: string | null;
};

const EMPTY_DRAFT: WizardDraft = {
  step: 'start',
  values: {},
  joined: [],
  prefilledFrom: null,
  createdId: null,
};

/** The stored draft. Defaults fill in what an older release didn't store. */
export const readWizardDraft = (): WizardDraft => ({ ...EMPTY_DRAFT, ...firstStepsDraft$.peek() });

/** Stores the draft without its photo, whose address is only valid until the page is closed. */
export const keepWizardDraft = ({ values: { image: _image, ...values }, ...draft }: WizardDraft) =>
  firstStepsDraft$.set({ ...draft, values });

export const forgetWizardDraft = forgetFirstStepsDraft;
