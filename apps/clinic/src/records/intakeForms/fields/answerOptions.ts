import type { QuestionnaireItem } from '../questionnaire/questionnaire';

export type ChoiceOption = { value: string; label: string };

export const YES_OR_NO = [
  { value: 'true', label: 'نعم' },
  { value: 'false', label: 'لا' },
] as const;

/** The option for an answer that is none of the others. It is never stored: the typed text is the answer. */
export const OTHER = { value: '__other__', label: 'أخرى' } as const;

export const toChoiceOptions = ({ answerOption = [] }: Pick<QuestionnaireItem, 'answerOption'>): ChoiceOption[] =>
  answerOption.map(({ valueCoding, valueString = '' }) => ({
    value: valueCoding?.code ?? valueString,
    label: valueCoding?.display ?? valueString,
  }));

/** Adds the answer to the options if it is none of them: it may come from an older form, or from elsewhere. */
export const includeAnswer = (options: readonly ChoiceOption[], answer: string | null | undefined) =>
  !answer || options.some(({ value }) => value === answer) ? options : [...options, { value: answer, label: answer }];
