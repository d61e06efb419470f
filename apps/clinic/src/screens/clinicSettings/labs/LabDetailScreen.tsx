/*
 * Shows one lab of the current organization with its services grouped under category headings, and
 * opens the layers that edit the lab, a service or a category. Two live queries feed the page: the
 * lab row is checked against the organization first, and the services are used only if that check
 * passes. They are then turned into a flat list of headings and items. Each row reports presses
 * back to state held here, which decides what layer is mounted and with what content. The add
 * button stands in the header or floats over the list, depending on whether the device is used by
 * touch.
 */
import { Redirect, useLocalSearchParams } from 'expo-router';
import Plus from 'lucide-react-native/icons/plus';
import { Suspense, useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { ArchivedBadge } from '#/components/ArchivedBadge';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import { lazyPart } from '#/components/lazyPart';
import { NoRows } from '#/components/lists/NoRows';
import { PageList } from '#/components/lists/PageList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { SettingsPage } from '#/components/SettingsPage';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { showToast } from '#/components/toast';
import { useIsMobile, useIsTouch } from '#/components/viewport';
import { parseJsonArray } from '#/library/data/dbHelpers';
import { useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { DentalProthesis } from '#/records/labs/DentalProthesis';
import { createBuildLabDetailsQuery } from '#/records/labs/lab/createBuildLabDetailsQuery';
import { EDIT_LABS } from '#/records/labs/lab/useLabActions';
import { createBuildLabServicesQuery, type LabServiceRow } from '#/records/labs/services/createBuildLabServicesQuery';
import { setArchived } from '#/records/labs/setArchived';
import { CategoryHeader, type CategoryHeading } from '../CategoryHeader';
import { LabContact } from './LabContact';
import { LabHeaderActions } from './LabHeaderActions';
import { LabServiceItem } from './LabServiceItem';
import { type LabServiceListRow, toLabServiceRows } from './labServiceRows';

/**
 * The three layers are imported on demand, so their forms are not loaded with the page. Each
 * module exports its component by name, hence the wrapping as `default`.
 */
const LabFormLayer = lazyPart(async () => ({ default: (await import('./LabFormLayer')).LabFormLayer }));
const LabServiceFormLayer = lazyPart(async () => ({
  default: (await import('./LabServiceFormLayer')).LabServiceFormLayer,
}));
const LabServiceCategoryLayer = lazyPart(async () => ({
  default: (await import('./LabServiceCategoryLayer')).LabServiceCategoryLayer,
}));

const logger = createLogger('LabDetail');
const LABS = '/settings/labs';
const ADD = 'إضافة خدمة';
/**
 * Shared by the header button, the floating button and the `useCan` check below, so that all three
 * ask for the same ability.
 */
const addProps = { ability: { on: 'labs', action: 'add' }, testID: 'add-lab-service' };
/**
 * One constant array, because a new `[]` on each render would change the dependency of the `rows`
 * memo and rebuild the rows every time.
 */
const NONE: readonly LabServiceRow[] = [];
const icon = stateIcon(DentalProthesis);

/**
 * The prefix keeps the keys of headings apart from the ids of services. Headings are keyed by
 * name, so two of them in one list must not share a name.
 */
const keyOf = (row: LabServiceListRow) => (row.type === 'header' ? `category:${row.categoryName}` : row.lab_service_id);
const isHeading = ({ type }: LabServiceListRow) => type === 'header';

/** The page of a lab: its services with their prices, and its contact details. */
export function LabDetailScreen() {
  // The id is also the `key` below: going from one lab to another remounts everything under it, so
  // an open form or the mark on a saved service never carries over to the next lab.
  const { labId } = useLocalSearchParams<{ labId?: string }>();
  if (!labId) return <Redirect href={LABS} />;
  return (
    <FabProvider key={labId}>
      <LabDetail labId={labId} />
    </FabProvider>
  );
}

/** The state of a layer. `subject` is kept after closing, so that it still has its content during its animation. */
type Opened<Subject> = { isOpen: boolean; subject: Subject };

/**
 * Expects an id that is not empty, which the screen above ensures with its redirect.
 */
function LabDetail({ labId }: { labId: string }) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const isTouch = useIsTouch();
  const isMobile = useIsMobile();
  const { ok: canAdd } = useCan(addProps.ability);
  const { ok: canEdit } = useCan(EDIT_LABS);
  const found = useLiveQuery(createBuildLabDetailsQuery(labId), 'settings:lab');
  const offered = useLiveQuery(createBuildLabServicesQuery(labId), 'settings:lab-services');
  const stored = found.data?.[0];
  // A lab of another organization becomes undefined, exactly like one that does not exist, and the
  // page then says that it was not found. The memo also keeps the object the same between renders,
  // which matters to the lab form, whose initial values are derived from it.
  const lab = useMemo(
    () =>
      stored?.organization_id === organizationId
        ? { ...stored, phone_numbers: parseJsonArray(stored.phone_numbers) }
        : undefined,
    [stored, organizationId],
  );
  // Services wait for the lab: if their query answers first, or the lab belongs to another
  // organization, the list stays empty rather than showing rows without a verified owner.
  const services = lab ? (offered.data ?? NONE) : NONE;
  const rows = useMemo(() => toLabServiceRows(services), [services]);

  // Three states: undefined until the form is first opened, then true or false. The layer is
  // mounted from the first opening on and stays mounted when closed, so it can animate out.
  const [isEditingLab, setIsEditingLab] = useState<boolean>();
  const [form, setForm] = useState<Opened<LabServiceRow | null>>();
  const [category, setCategory] = useState<Opened<CategoryHeading>>();
  // The service saved last, whose row is marked. It stays set until another save or until the page
  // is left.
  const [savedId, setSavedId] = useState<string>();

  const add = () => setForm({ isOpen: true, subject: null });
  // Handles both directions, with `isArchived` as the wanted state. A failure is logged and shown
  // as a toast instead of being thrown, since the rows call this without handling a rejected
  // promise. It depends only on `db`, so it does not cause `renderItem` to change.
  const archive = useCallback(
    async (id: string, isArchived: boolean) => {
      try {
        await setArchived(db, { table: 'lab_services', id, isArchived });
      } catch (error) {
        logger.error('Failed to archive or restore a lab service', error);
        const failure = isArchived ? 'تعذّرت أرشفة الخدمة المخبرية' : 'تعذّر إلغاء أرشفة الخدمة المخبرية';
        showToast({ id: 'lab-service-not-archived', text: explainFailure(error, failure), tone: 'error' });
      }
    },
    [db],
  );
  // `savedId` has to be a dependency, or the mark would stay on the row that had it when the
  // function was made. A heading gets no edit handler without the permission, and its press stores
  // the whole heading, from which the layer takes both id and name.
  const renderItem = useCallback(
    ({ item, isPinned }: { item: LabServiceListRow; isPinned?: boolean }) =>
      item.type === 'header' ? (
        <CategoryHeader
          category={item}
          ability={EDIT_LABS}
          editLabel="تعديل الفئة"
          isPinned={isPinned}
          onEdit={canEdit ? (subject) => setCategory({ isOpen: true, subject }) : undefined}
        />
      ) : (
        <LabServiceItem
          service={item}
          isMarked={item.lab_service_id === savedId}
          canEdit={canEdit}
          onEdit={(subject) => setForm({ isOpen: true, subject })}
          onArchive={archive}
        />
      ),
    [canEdit, savedId, archive],
  );

  // The two queries are presented as one: loading until both have answered, with the error of the
  // lab query taking precedence.
  const list = {
    isLoading: found.isLoading || offered.isLoading,
    error: found.error ?? offered.error,
    reload: () => Promise.all([found.refresh(), offered.refresh()]),
  };
  // The layers stand beside the page, under a Suspense with an empty fallback, so the page stays
  // visible while a layer is being loaded. Closing one copies its state with `isOpen: false` and
  // keeps the subject. A heading without a `categoryId` mounts no rename layer, as there is no
  // stored category to rename.
  return (
    <>
      <SettingsPage
        title={lab?.name || 'المخبر'}
        titleTextComponent={SensitiveText}
        hasWholeTitle
        afterTitle={lab?.archived_at && !isMobile && <ArchivedBadge />}
        parentHref={LABS}
        useScrollView={false}
        headerRight={() => (
          <View className="flex-row items-center gap-2">
            <LabHeaderActions lab={lab} onEdit={() => setIsEditingLab(true)} />
            {!isTouch && lab && (
              <ProtectedButton {...addProps} size="sm" onPress={add}>
                <ButtonIcon as={Plus} />
                <ButtonText>{ADD}</ButtonText>
              </ProtectedButton>
            )}
          </View>
        )}
      >
        <PageList
          rows={rows}
          keyOf={keyOf}
          isHeading={isHeading}
          renderItem={renderItem}
          getItemType={({ type }) => type}
          estimatedItemSize={56}
          placeKey="settings-lab"
          listKey={labId}
          ListHeaderComponent={lab && <LabContact lab={lab} />}
          ListEmptyComponent={
            <NoRows name="المخبر" icon={icon} list={list} isFiltered={false} onClearFilters={list.reload}>
              {lab ? (
                <NonIdealState
                  icon={icon}
                  title="لا خدمات لهذا المخبر بعد"
                  subtitle="تُختار الخدمات عند إضافة عمل مخبري إلى معالجة، ومعها أسعارها"
                  action={canAdd && !isTouch ? { label: ADD, icon: Plus, onPress: add } : undefined}
                />
              ) : (
                <NonIdealState icon={icon} title="هذا المخبر غير موجود" subtitle="ربما حُذف، أو هو لعيادة أخرى." />
              )}
            </NoRows>
          }
        />
        {isTouch && lab && (
          <ProtectedButton
            {...addProps}
            as={BottomSheetFab}
            effect="deny"
            icon={Plus}
            label={ADD}
            placement="bottom left"
            onPress={add}
          />
        )}
        <FabSlot />
      </SettingsPage>
      <Suspense fallback={null}>
        {lab && isEditingLab !== undefined && (
          <LabFormLayer editing={lab} isOpen={isEditingLab} onClose={() => setIsEditingLab(false)} />
        )}
        {form && (
          <LabServiceFormLayer
            labId={labId}
            editing={form.subject}
            isOpen={form.isOpen}
            onClose={() => setForm({ ...form, isOpen: false })}
            onSaved={setSavedId}
          />
        )}
        {category?.subject.categoryId && (
          <LabServiceCategoryLayer
            categoryId={category.subject.categoryId}
            name={category.subject.categoryName}
            isOpen={category.isOpen}
            onClose={() => setCategory({ ...category, isOpen: false })}
          />
        )}
      </Suspense>
    </>
  );
}
