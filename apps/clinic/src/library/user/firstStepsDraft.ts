import { userSetting$ } from '../storage/userSetting';

/** What a new user has typed in the first steps, until the server has it: over a reload, or a day without a network. */
export const firstStepsDraft$ = userSetting$<object | null>('firstSteps.draft', null);

export const forgetFirstStepsDraft = () => firstStepsDraft$.set(null);
