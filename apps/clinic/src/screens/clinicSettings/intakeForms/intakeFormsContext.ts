import { createContext, useContext } from 'react';
import type { TemplateRow } from '#/records/intakeForms/templates/createBuildTemplatesQuery';
import type { TemplateType } from '#/records/intakeForms/templates/EditableItem';

export type IntakeFormsContextValue = {
  filteredPatientTemplates: readonly TemplateRow[];
  filteredTreatmentTemplates: readonly TemplateRow[];
  /** How they are read. */
  list: { isLoading: boolean; error: unknown; reload: () => Promise<unknown> };
  searchTerm: string;
  setSearchTerm: (text: string) => void;
  /** These three are there for who may do so with templates of the tab that is open. */
  handleAddTemplate?: () => void;
  handleEditTemplate?: (template: TemplateRow) => void;
  handleRemoveTemplate?: (template: TemplateRow) => void;
  addButtonLabel: string;
  highlightedTemplateId: string | null;
};

/** Names the logger. */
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
