import { dismissQuestions } from '../../device/alert/questions';
import { explicitSignOut$, userId$ } from '../session/state';

/** What one person was asked is not for the next one to answer. Called once, at start. */
export const endQuestionsWithSession = () => {
  userId$.onChange(dismissQuestions);
  explicitSignOut$.onChange(dismissQuestions);
};
