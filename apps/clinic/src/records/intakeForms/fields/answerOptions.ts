import type { QuestionnaireItem } from '../questionnaire/questionnaire';

export type ChoiceOption = { value: string; label: string };

export const toChoiceOptions = ({ answerOption = [] }: Pick<QuestionnaireItem, 'answerOption'>): ChoiceOption[] =>
  answerOption.map(({ valueCoding, valueString = '' }) => ({
    value: valueCoding?.code ?? valueString,
    label: valueCoding?.display ?? valueString,
  }));
