import type { Questionnaire, QuestionnaireItem } from './questionnaire';

type Problem = {
  /** Empty where the whole questionnaire is meant, or an item that has none. */
  linkId: string;
  message: string;
};

/** Finds errors in the structure of a questionnaire, for those who write some by hand or by program. */
export const validateQuestionnaire = (questionnaire: Questionnaire): Problem[] => {
  const problems: Problem[] = [];
  const seen = new Set<string>();

  const validateItem = ({ linkId, type, answerOption, enableWhen, item: children }: QuestionnaireItem) => {
    const report = (message: string) => problems.push({ linkId: linkId || '', message });
    if (!linkId) {
      report('Item is missing linkId');
      return;
    }
    if (seen.has(linkId)) report(`Duplicate linkId: ${linkId}`);
    seen.add(linkId);
    if (!type) report('Item is missing type');
    if (type === 'choice' && !answerOption?.length) report('Choice item must have at least one answerOption');
    for (const { question, operator } of enableWhen ?? []) {
      if (!question) report("enableWhen condition is missing 'question' (target linkId)");
      if (!operator) report("enableWhen condition is missing 'operator'");
    }
    children?.forEach(validateItem);
  };

  if (questionnaire.resourceType !== 'Questionnaire')
    problems.push({ linkId: '', message: "resourceType must be 'Questionnaire'" });
  if (questionnaire.item?.length) questionnaire.item.forEach(validateItem);
  else problems.push({ linkId: '', message: 'Questionnaire must have at least one item' });
  return problems;
};
