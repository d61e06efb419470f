import type { Questionnaire, QuestionnaireItem } from './questionnaire';
import { validateQuestionnaire } from './validateQuestionnaire';

const hasReadableOptions = ({ answerOption = [], item = [] }: QuestionnaireItem): boolean =>
  answerOption.every((option) => option instanceof Object) && item.every(hasReadableOptions);

/** Parses a stored questionnaire; undefined if it is damaged so that nobody could fill it in. */
export const parseQuestionnaire = (json: string | null | undefined): Questionnaire | undefined => {
  try {
    const questionnaire: Questionnaire = JSON.parse(json ?? '');
    const isReadable =
      validateQuestionnaire(questionnaire).every(({ linkId }) => linkId !== '') &&
      questionnaire.item?.every(hasReadableOptions);
    return isReadable ? questionnaire : undefined;
  } catch {
    return undefined;
  }
};
