import { createContext, useContext } from 'react';
import type { TemplateRow } from '#/records/intakeForms/templates/createBuildTemplatesQuery';
import type { TemplateType } from '#/records/intakeForms/templates/EditableItem';

export type IntakeFormsContextValue = {
  filteredPatientTemplates: readonly TemplateRow[];
  filteredTreatmentTemplates: readonly TemplateRow[];
  /** The state of the live query that reads the templates. */
  list: { isLoading: boolean; error: unknown; reload: () => Promise<unknown> };
  searchTerm: string;
  setSearchTerm: (text: string) => void;
  /** The three handlers are absent without the permission for templates of the open tab. */
  handleAddTemplate?: () => void;
  handleEditTemplate?: (template: TemplateRow) => void;
  handleRemoveTemplate?: (template: TemplateRow) => void;
  addButtonLabel: string;
  highlightedTemplateId: string | null;
};

/** The name of the logger. */
export const SCOPE = 'IntakeFormsLayout';

export const TEMPLATE_RESOURCES = {
  patient: 'patient_intake_forms',
  treatment: 'treatment_forms',
} as const satisfies Record<TemplateType, string>;

export const IntakeFormsContext = createContext<IntakeFormsContextValue | null>(null);

export const useIntakeFormsContext = (): IntakeFormsContextValue => {
  const forms = useContext(IntakeFormsContext);
  if (!forms) throw new Error('useIntakeFormsContext must be used within IntakeFormsLayout');
  return forms;
};
