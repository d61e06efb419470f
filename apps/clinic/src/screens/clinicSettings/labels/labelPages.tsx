/*
 * Two settings pages for labels, patient labels and treatment labels, that differ only in the
 * `kind` they pass on. The shared page reads all its data and handlers from the labels context, so
 * it must be rendered below that provider, and the search term and handlers are shared by both
 * kinds.
 */
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import type { LabelKind } from '#/records/patients/labels/labelKinds';
import { LabelListPanel } from './LabelListPanel';
import { useLabelsContext } from './labelsContext';

function LabelsPage({ kind }: { kind: LabelKind }) {
  // This hook runs before the permission check is rendered, so a missing provider throws even for
  // a user without the view ability.
  const labels = useLabelsContext();
  return (
    <ProtectedScreen ability={{ on: `${kind}_labels`, action: 'view' }}>
      <LabelListPanel
        results={kind === 'patient' ? labels.filteredPatientLabels : labels.filteredTreatmentLabels}
        list={labels.lists[kind]}
        searchTerm={labels.searchTerm}
        onSearchChange={labels.setSearchTerm}
        onLabelCreate={labels.handleAddLabel}
        onLabelEdit={labels.handleEditLabel}
        onLabelRemove={labels.handleRemoveLabel}
        addButtonLabel={labels.addButtonLabel}
        highlightedLabelId={labels.highlightedLabelId}
      />
    </ProtectedScreen>
  );
}

export const PatientLabelsPage = () => <LabelsPage kind="patient" />;
export const TreatmentLabelsPage = () => <LabelsPage kind="treatment" />;
