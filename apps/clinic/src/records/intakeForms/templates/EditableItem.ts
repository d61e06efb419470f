import type { QuestionnaireItem } from '../questionnaire/questionnaire';

export type EditableOption = {
  code: string;
  display: string;
  /** The code that it had when the template was opened: conditions of other questions name it. */
  storedCode?: string;
};

/** A question while a template is edited. */
export type EditableItem = {
  linkId: string;
  text: string;
  type: string;
  required: boolean;
  options: readonly EditableOption[];
  /** The question as it was stored. What the editor doesn't show, such as conditions, is taken over from it. */
  stored?: QuestionnaireItem;
};

export type TemplateType = 'patient' | 'treatment';

export type TemplateFormValues = { name: string; items: readonly EditableItem[] };
