import { FIRST_STEPS_DRAFT } from '../storage/userMemory';
import { userSetting$ } from '../storage/userSetting';

/** What a new user has typed in the first steps, until the server has it: over a reload, or a day without a network. */
export const firstStepsDraft$ = userSetting$<object | null>(FIRST_STEPS_DRAFT, null);

export const forgetFirstStepsDraft = () => firstStepsDraft$.set(null);
