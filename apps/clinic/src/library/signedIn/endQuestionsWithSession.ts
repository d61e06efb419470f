import { dismissQuestions } from '#/device/alert/questions';
import { explicitSignOut$, userId$ } from '../session/state';

/** Closes open dialogs when the user changes: the next one must not answer them. Called once, at start. */
export const endQuestionsWithSession = () => {
  userId$.onChange(dismissQuestions);
  explicitSignOut$.onChange(dismissQuestions);
};
