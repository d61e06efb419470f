import type { QuestionnaireItem } from '../questionnaire/questionnaire';

export type ChoiceOption = { value: string; label: string };

export const YES_OR_NO = [
  { value: 'true', label: 'نعم' },
  { value: 'false', label: 'لا' },
] as const;

/** Chosen where the answer is none of the options. Never stored: what is typed is the answer. */
export const OTHER = { value: '__other__', label: 'أخرى' } as const;

export const toChoiceOptions = ({ answerOption = [] }: Pick<QuestionnaireItem, 'answerOption'>): ChoiceOption[] =>
  answerOption.map(({ valueCoding, valueString = '' }) => ({
    value: valueCoding?.code ?? valueString,
    label: valueCoding?.display ?? valueString,
  }));

/** With the answer itself where it is none of them: it came from an older form, or from elsewhere. */
export const includeAnswer = (options: readonly ChoiceOption[], answer: string | null | undefined) =>
  !answer || options.some(({ value }) => value === answer) ? options : [...options, { value: answer, label: answer }];
