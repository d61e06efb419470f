/*
 * Shows the patient or treatment templates from the intake forms context in one shared panel,
 * behind the read permission for that type. A member who may read just the other type is
 * redirected to its page.
 */
import { Redirect } from 'expo-router';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { useCan } from '#/library/permissions/useCan';
import type { TemplateType } from '#/records/intakeForms/templates/EditableItem';
import { TEMPLATE_RESOURCES, useIntakeFormsContext } from './intakeFormsContext';
import { TemplateListPanel } from './TemplateListPanel';

function TemplatesPage({ type }: { type: TemplateType }) {
  const forms = useIntakeFormsContext();
  const other = type === 'patient' ? 'treatment' : 'patient';
  // Asked before redirecting because the other page has the same rule: without this check, a
  // member who may read neither type would be sent back and forth between the two. In that case
  // the fallback stays undefined, and `ProtectedScreen` decides what to show.
  const { ok: canReadOthers } = useCan({ on: TEMPLATE_RESOURCES[other], action: 'read' });
  return (
    <ProtectedScreen
      ability={{ on: TEMPLATE_RESOURCES[type], action: 'read' }}
      fallback={canReadOthers ? <Redirect href={`/settings/intake-forms/${other}`} /> : undefined}
    >
      <TemplateListPanel
        results={type === 'patient' ? forms.filteredPatientTemplates : forms.filteredTreatmentTemplates}
        list={forms.list}
        searchTerm={forms.searchTerm}
        onSearchChange={forms.setSearchTerm}
        onTemplateCreate={forms.handleAddTemplate}
        onTemplateEdit={forms.handleEditTemplate}
        onTemplateRemove={forms.handleRemoveTemplate}
        addButtonLabel={forms.addButtonLabel}
        highlightedTemplateId={forms.highlightedTemplateId}
      />
    </ProtectedScreen>
  );
}

export const PatientTemplatesPage = () => <TemplatesPage type="patient" />;
export const TreatmentTemplatesPage = () => <TemplatesPage type="treatment" />;
