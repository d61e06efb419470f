/*
 * Loads the clinic's patient and treatment labels, filters them, and provides them with their
 * permitted actions to the page inside through `LabelsContext`. The path decides which kind is
 * current, and with it the permissions, texts and form. Adding and editing open the form layer,
 * whose save writes to the database, while the lists come from live queries. The id that the form
 * reports as saved goes back into the context to highlight that label.
 */
import { useValue } from '@legendapp/state/react';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { usePathname } from 'expo-router';
import type { Kysely } from 'kysely';
import Plus from 'lucide-react-native/icons/plus';
import { type ReactNode, useMemo, useState } from 'react';
import { LinkTabs } from '#/components/tabs/LinkTabs';
import { tellFailure } from '#/components/tellFailure';
import { useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildLabelsQuery } from '#/records/patients/labels/createBuildLabelsQuery';
import { filterLabels } from '#/records/patients/labels/filterLabels';
import { LabelRecordFormContent } from '#/records/patients/labels/LabelRecordFormContent';
import type { LabelKind } from '#/records/patients/labels/labelKinds';
import { deleteLabel, submitLabel } from '#/records/patients/labels/labelWrites';
import { ShowSystemLabelsMenu } from '#/records/patients/labels/ShowSystemLabelsMenu';
import { showSystemLabels$ } from '#/records/patients/labels/showSystemLabels';
import { CatalogueFormLayer, type SaveNamed } from '../catalogue/CatalogueFormLayer';
import { useCatalogueForm } from '../catalogue/useCatalogueForm';
import { TabbedPage } from '../TabbedPage';
import { type LabelRow, LabelsContext } from './labelsContext';

const SCOPE = 'LabelsLayout';

const KINDS = {
  patient: { tab: 'وسوم المرضى', add: 'إضافة وسم مرضى', adding: 'إضافة وسم مرضى جديد' },
  treatment: { tab: 'وسوم المعالجات', add: 'إضافة وسم معالجات', adding: 'إضافة وسم معالجات جديد' },
};

const useLabelsByName = (kind: LabelKind) => {
  const { organizationId } = useOrganization();
  // Keeps the same builder between renders until the organization or kind changes, so that the
  // live query isn't handed a new one at each render.
  const build = useMemo(() => {
    // This query brings its own order, and a further `orderBy` would merely break its ties. It is
    // therefore cleared first: labels are sorted by name, those with equal names by creation and
    // then by update.
    const buildLatestFirst = createBuildLabelsQuery(organizationId, true, kind);
    return (db: Kysely<ClinicDatabase>) =>
      buildLatestFirst(db).clearOrderBy().orderBy('label').orderBy('created_at').orderBy('updated_at');
  }, [organizationId, kind]);
  const { data, isLoading, error, refresh } = useLiveQuery(build, `settings:${kind}-labels`);
  return { rows: data, list: { isLoading, error, reload: refresh } };
};

/** The clinic's labels, with a tab for patients and one for treatments. */
export function LabelsLayout({ children }: { children: ReactNode }) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  // '/settings/labels/treatment' gives 'treatment', and a path without that word falls back to
  // 'patient'.
  const kind: LabelKind = usePathname().includes('treatment') ? 'treatment' : 'patient';
  // The resource that the three permissions below are about, such as 'patient_labels'.
  const on = `${kind}_labels`;
  const { ok: canAdd } = useCan({ on, action: 'add' });
  const { ok: canEdit } = useCan({ on, action: 'edit' });
  const { ok: canDelete } = useCan({ on, action: 'delete' });
  // Checked for both kinds whichever tab is open: the tabs need both answers, and hooks can't be
  // called conditionally.
  const seen: Record<LabelKind, boolean> = {
    patient: useCan({ on: 'patient_labels', action: 'view' }).ok,
    treatment: useCan({ on: 'treatment_labels', action: 'view' }).ok,
  };
  // Both lists are queried whichever tab is open, since the context offers both at once.
  const labels = { patient: useLabelsByName('patient'), treatment: useLabelsByName('treatment') };
  const showSystemLabels = useValue(showSystemLabels$);
  // Kept in the layout, so both tabs share one term.
  const [searchTerm, setSearchTerm] = useState('');
  // Undefined rows stay undefined instead of becoming an empty list, because the panel takes
  // undefined to mean loading.
  const filtered = (rows: readonly LabelRow[] | undefined) =>
    rows && filterLabels(rows, { showSystemLabels, searchTerm });
  const form = useCatalogueForm();

  // Returns the label's id for new and edited labels alike. The event follows what `submitLabel`
  // reports, for example 'patient:label_created'. If the write throws, nothing is tracked and the
  // error reaches the form layer.
  const save: SaveNamed = async (values, editId) => {
    const { id, isEdit } = await submitLabel(db, { values, editId, kind, organizationId });
    // Tracks whether a color was set, not which one.
    const hasColor = Boolean(values.hex_color);
    trackEvent(`${kind}:${isEdit ? 'label_updated' : 'label_created'}`, { labelId: id, hasColor });
    return id;
  };
  const remove = async ({ id }: LabelRow) => {
    // Tracked only if `tellFailure` resolves to something truthy, so that a failed deletion isn't
    // counted.
    if (await tellFailure(SCOPE, deleteLabel(db, { id, kind }), 'تعذّر حذف الوسم'))
      trackEvent(`${kind}:label_deleted`, { labelId: id });
  };

  // A refused permission turns its handler into undefined, and the panel leaves out the action.
  // The form layer gets the unfiltered rows of the current kind, so a search or hidden system
  // labels don't shorten the list it works with.
  return (
    <LabelsContext
      value={{
        filteredPatientLabels: filtered(labels.patient.rows),
        filteredTreatmentLabels: filtered(labels.treatment.rows),
        lists: { patient: labels.patient.list, treatment: labels.treatment.list },
        searchTerm,
        setSearchTerm,
        handleEditLabel: canEdit ? form.edit : undefined,
        handleRemoveLabel: canDelete ? remove : undefined,
        handleAddLabel: canAdd ? form.add : undefined,
        currentTab: kind,
        addButtonLabel: KINDS[kind].add,
        highlightedLabelId: form.savedId,
        canAdd,
      }}
    >
      <TabbedPage
        title="الوسوم"
        add={{
          label: KINDS[kind].add,
          icon: Plus,
          ability: { on, action: 'add' },
          floatingEffect: 'hide',
          onPress: form.add,
          testID: 'add-label',
        }}
        headerEnd={<ShowSystemLabelsMenu testID="labels-more-options" />}
        tabs={
          <LinkTabs
            activeKey={kind}
            tabs={(['patient', 'treatment'] as const)
              .filter((key) => seen[key])
              .map((key) => ({ key, label: KINDS[key].tab, href: `/settings/labels/${key}` }))}
          />
        }
      >
        {children}
      </TabbedPage>
      <CatalogueFormLayer
        form={form}
        title={form.editId ? 'تعديل الوسم' : KINDS[kind].adding}
        rows={labels[kind].rows ?? []}
        content={LabelRecordFormContent}
        save={save}
        scope={SCOPE}
        testID="label-form"
      />
    </LabelsContext>
  );
}
