import type { Questionnaire } from './questionnaire';
import { validateQuestionnaire } from './validateQuestionnaire';

/** The questionnaire of a stored text; undefined if nobody could fill it in. */
export const parseQuestionnaire = (json: string | null | undefined): Questionnaire | undefined => {
  try {
    const questionnaire: Questionnaire = JSON.parse(json ?? '');
    const isReadable = validateQuestionnaire(questionnaire).every(({ linkId }) => linkId !== '');
    return isReadable ? questionnaire : undefined;
  } catch {
    return undefined;
  }
};
