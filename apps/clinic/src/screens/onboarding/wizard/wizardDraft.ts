import { firstStepsDraft$, forgetFirstStepsDraft } from '#/library/user/firstStepsDraft';
import type { OnboardingStepId } from '../form/chapters';
import type { OnboardingValues } from '../form/onboardingForm';
import type { JoinedClinic } from '../invites/inviteRows';

/** Where somebody stands in the wizard, and what they have typed so far. */
export type WizardDraft = {
  step: OnboardingStepId;
  values: Partial<OnboardingValues>;
  joined: readonly JoinedClinic[];
  /** The clinic whose invitation told the name. */
  prefilledFrom: string | null;
  /** The clinic that was opened already, while something after it is still to be done. */
  createdId: string | null;
};

export const EMPTY_DRAFT: WizardDraft = {
  step: 'start',
  values: {},
  joined: [],
  prefilledFrom: null,
  createdId: null,
};

/** An older release may have kept less. */
export const readWizardDraft = (): WizardDraft => ({ ...EMPTY_DRAFT, ...firstStepsDraft$.peek() });

/** The address of a photo that was just picked ends with the page. */
export const keepWizardDraft = ({ values: { image: _image, ...values }, ...draft }: WizardDraft) =>
  firstStepsDraft$.set({ ...draft, values });

export const forgetWizardDraft = forgetFirstStepsDraft;
