/*
 * Connects the clinic's chairs to the shared catalogue page. A live query supplies the chairs,
 * which are reshaped into rows with `name` as `label`; saving turns `label` back into `name`. Each
 * row's menu offers either archiving or restoring, depending on its state, and the live query
 * brings the result of a write back into the list.
 */
import Archive from 'lucide-react-native/icons/archive';
import ArchiveRestore from 'lucide-react-native/icons/archive-restore';
import { useMemo } from 'react';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import type { MenuAction } from '#/components/layers/ActionsMenu';
import { tellFailure } from '#/components/tellFailure';
import { useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { ChairForm } from '#/records/schedules/chairs/ChairForm';
import { saveChair, setChairArchived } from '#/records/schedules/chairs/chairWrites';
import { createBuildChairsListQuery } from '#/records/schedules/chairs/createBuildChairsListQuery';
import { DentalChair } from '#/records/schedules/chairs/DentalChair';
import { CataloguePage, type CatalogueRow } from '../catalogue/CataloguePage';

const SCOPE = 'Chairs';
const TEXTS = {
  add: 'إضافة كرسي',
  edit: 'تعديل الكرسي',
  none: 'لا كراسي بعد',
  why: 'تُحجز المواعيد على كراسي العيادة، ولكل كرسي لونه في التقويم',
  taken: 'يوجد كرسي بهذا الاسم',
  takenByArchived: 'يوجد كرسي مؤرشف بهذا الاسم، ويمكن إلغاء أرشفته',
};

/** The clinic's chairs, archived ones last. */
export function ChairsPage() {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const confirm = useConfirmDestructiveAction();
  // Archived chairs are included so that they can be restored, and so that the page's check for
  // taken names sees them too. The memo keeps the same builder until the organization changes.
  const build = useMemo(() => createBuildChairsListQuery(organizationId, { includeArchived: true }), [organizationId]);
  const { data: chairs, ...list } = useLiveQuery(build, 'settings:chairs');
  const rows = useMemo(() => {
    const all = (chairs ?? []).map(({ id, name, hex_color, archived_at }) => ({
      id,
      label: name,
      hex_color,
      isArchived: archived_at !== null,
    }));
    // Both filters keep the order of the query, so only the archived chairs move: A, B (archived),
    // C becomes A, C, B.
    return [...all.filter(({ isArchived }) => !isArchived), ...all.filter(({ isArchived }) => isArchived)];
  }, [chairs]);

  const actionsFor = ({ id: chairId, label, isArchived }: CatalogueRow): MenuAction[] => {
    // Archiving and restoring both need the right to edit chairs; there is no separate permission
    // for them.
    const ability = { on: 'chairs', action: 'edit' };
    const archive = (archived: boolean) => setChairArchived(db, { chairId, archived });
    if (isArchived) {
      // Restoring runs without a question, as it can be undone by archiving again. `tellFailure`
      // gets the promise, so the handler needn't wait for it.
      const restore = () => void tellFailure(SCOPE, archive(false), 'تعذّر إلغاء أرشفة الكرسي');
      return [{ id: 'restore', label: 'إلغاء الأرشفة', icon: ArchiveRestore, ability, onPress: restore }];
    }
    const askToArchive = () =>
      confirm({
        title: 'أرشفة الكرسي',
        about: label ?? undefined,
        message: 'لن يُعرض الكرسي عند حجز مواعيد جديدة، وتبقى مواعيده عليه. يمكن إلغاء الأرشفة لاحقًا.',
        deletesNothing: true,
        destructiveActionLabel: 'أرشفة',
        // The write starts inside this callback, so nothing is archived unless the user confirms.
        onDestructiveActionPress: () => void tellFailure(SCOPE, archive(true), 'تعذّرت أرشفة الكرسي'),
      });
    return [{ id: 'archive', label: 'أرشفة', icon: Archive, ability, onPress: askToArchive }];
  };

  return (
    <CataloguePage
      title="الكراسي"
      icon={DentalChair}
      resource="chairs"
      texts={TEXTS}
      rows={rows}
      list={list}
      form={ChairForm}
      save={({ label: name, hex_color }, editId) => saveChair(db, { organizationId, editId, name, hex_color })}
      actionsFor={actionsFor}
      scope={SCOPE}
      testID="chair"
    />
  );
}
