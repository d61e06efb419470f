/*
 * Shows the clinic's services below the headings of their categories, fed by a live query that is
 * sorted first and then filtered by the search text. The rows and headings open three layers, for
 * a service, its steps and a category, whose state is held in `ServicesContent`. A saved service
 * comes back only as an id, used to mark its row and, if it is new, to scroll to it; the changed
 * data arrive through the live query.
 */
import type { LegendListRef } from '@legendapp/list/react-native';
import ClipboardPlus from 'lucide-react-native/icons/clipboard-plus';
import Plus from 'lucide-react-native/icons/plus';
import { Suspense, useCallback, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import { lazyPart } from '#/components/lazyPart';
import { NoRows } from '#/components/lists/NoRows';
import { PageList } from '#/components/lists/PageList';
import { useSearchField } from '#/components/lists/useSearchField';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { SearchField } from '#/components/SearchField';
import { SettingsPage } from '#/components/SettingsPage';
import { useIsTouch } from '#/components/viewport';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useDevFeatureFlag } from '#/library/flags/devFeatureFlags';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildServicesQuery, type ServiceRow } from '#/records/services/list/createBuildServicesQuery';
import { useShowPublicTreatmentTypes } from '#/records/services/list/useShowPublicTreatmentTypes';
import { CategoryHeader, type CategoryHeading } from '../CategoryHeader';
import { ServiceItem } from './ServiceItem';
import { type ServiceListRow, sortServices, toListRows } from './serviceRows';
import { useToggleArchived } from './useToggleArchived';

/**
 * The code of a layer is imported separately, and the layer is first rendered when something opens
 * it, so the list doesn't wait for it. The import is mapped to `default` because the module
 * exports the component by name.
 */
const ServiceFormLayer = lazyPart(async () => ({ default: (await import('./ServiceFormLayer')).ServiceFormLayer }));
const CategoryLayer = lazyPart(async () => ({ default: (await import('./CategoryLayer')).CategoryLayer }));
const ManageStepsModal = lazyPart(async () => ({
  default: (await import('./steps/ManageStepsModal')).ManageStepsModal,
}));

const LIST = 'services';
const ADD = 'إضافة خدمة';
/**
 * One array for all renders. A fresh `[]` as the default would look like new data each time, and
 * would sort the services and run the scrolling effect again while nothing has loaded.
 */
const NONE: readonly ServiceRow[] = [];
const servicesIcon = stateIcon(ClipboardPlus);

/**
 * The prefix keeps the ids of categories apart from those of services. The heading for services
 * without a category gets the key `category:`. Sorting puts the services of a category next to
 * each other, so a heading and its key occur once.
 */
const keyOf = (row: ServiceListRow) =>
  row.type === 'header' ? `category:${row.categoryId ?? ''}` : row.treatment_type_id;
const isHeading = ({ type }: ServiceListRow) => type === 'header';

/** The clinic's price list. */
export const Services = () => (
  <ProtectedScreen ability={{ on: 'treatment_types', action: 'view' }}>
    <FabProvider>
      <ServicesContent />
    </FabProvider>
  </ProtectedScreen>
);

/** The state of a layer. `subject` is kept after closing, so that it still has its content during its animation. */
type Opened<Subject> = { isOpen: boolean; subject: Subject };

function ServicesContent() {
  const { organizationId } = useOrganization();
  const { numberFormatter } = useLocale();
  const isTouch = useIsTouch();
  const showPublic = useShowPublicTreatmentTypes();
  const build = createBuildServicesQuery(organizationId, showPublic);
  const { data: services = NONE, isLoading, error, refresh } = useLiveQuery(build, 'settings:services');
  const { ok: canAdd } = useCan({ on: 'treatment_types', action: 'add' });
  const { ok: canEdit } = useCan({ on: 'treatment_types', action: 'edit' });
  // The object is a dependency of `renderServiceItem` and a prop of the memoised `ServiceItem`, so
  // it changes only when one of the rights does.
  const rights = useMemo(() => ({ canAdd, canEdit }), [canAdd, canEdit]);

  const hasSteps = useDevFeatureFlag('enable_treatment_steps');

  const search = useSearchField();
  const [searchText, setSearchText] = useState('');
  // Deferred, so that the field shows each letter at once while filtering and highlighting may
  // follow a little later. Trimmed, so that spaces alone don't count as a search.
  const searchTerm = useDeferredValue(searchText.trim());
  const { trackResultOpened } = useListSearchTracking(LIST, searchText);
  // Separate from the filtering, so that typing doesn't sort again. The sorted entries also keep
  // the searchable text that `toListRows` stores on them, which the next search can then reuse.
  const sorted = useMemo(() => sortServices(services), [services]);
  const rows = useMemo(() => toListRows(sorted, searchTerm), [sorted, searchTerm]);

  // Undefined until the layer is first opened, which is also when it is first mounted. Closing
  // only sets `isOpen` to false. A `subject` of null opens the form for a new service, unlike an
  // undefined state, which renders no form.
  const [form, setForm] = useState<Opened<ServiceRow | null>>();
  const [category, setCategory] = useState<Opened<CategoryHeading>>();
  const [steps, setSteps] = useState<Opened<ServiceRow>>();
  const manageSteps = useCallback((subject: ServiceRow) => setSteps({ isOpen: true, subject }), []);
  // The service saved last, whether added or edited. Its row stays marked until another one is
  // saved.
  const [savedId, setSavedId] = useState<string>();
  const list = useRef<LegendListRef>(null);
  // The new service that the list still has to scroll to. A ref is enough, since nothing on the
  // screen depends on it.
  const addedId = useRef<string>(undefined);
  // A new service isn't in `rows` until the live query delivers it, so each change of the rows
  // looks for it again. While it is missing, for example because the search text hides it, the id
  // stays and waits. Once found, the id is cleared before scrolling, or each later change of the
  // rows would pull the list back to it. Without a waiting id no key matches, and nothing happens.
  useEffect(() => {
    const index = rows.findIndex((row) => keyOf(row) === addedId.current);
    if (index < 0) return;
    addedId.current = undefined;
    list.current?.scrollToIndex({ index, animated: false, viewPosition: 0.5 });
  }, [rows]);
  const { togglingId, handleToggleArchived } = useToggleArchived();

  const add = () => setForm({ isOpen: true, subject: null });
  // Whatever the rows show beyond their own data has to be among the dependencies; otherwise they
  // could keep an outdated mark, highlight or busy state.
  const renderServiceItem = useCallback(
    ({ item, index, isPinned }: { item: ServiceListRow; index: number; isPinned?: boolean }) =>
      item.type === 'header' ? (
        <CategoryHeader
          category={item}
          ability={{ on: 'treatment_types', action: 'edit' }}
          isPinned={isPinned}
          onEdit={(subject) => setCategory({ isOpen: true, subject })}
        />
      ) : (
        <ServiceItem
          service={item}
          searchTerm={searchTerm}
          rights={rights}
          isMarked={item.treatment_type_id === savedId}
          isToggling={item.treatment_type_id === togglingId}
          onEdit={(subject) => {
            // `index` is the position in `rows`, so the headings above the service are counted
            // too.
            trackResultOpened(index);
            setForm({ isOpen: true, subject });
          }}
          onManageSteps={hasSteps ? manageSteps : undefined}
          onToggleArchived={handleToggleArchived}
        />
      ),
    [searchTerm, rights, hasSteps, manageSteps, savedId, togglingId, trackResultOpened, handleToggleArchived],
  );

  // The button for adding exists once at a time: in the header, or floating on touch devices. The
  // layers are beside the page in their own `Suspense` with an empty fallback, so that loading one
  // doesn't blank the list. The category layer needs a `categoryId`, so the heading for services
  // without a category can't open it. Its `serviceCount` is taken from all loaded services rather
  // than from `rows`, since a search would make the number too small.
  return (
    <>
      <SettingsPage
        title="الخدمات"
        useScrollView={false}
        headerRight={() =>
          !isTouch && (
            <ProtectedButton
              size="sm"
              ability={{ on: 'treatment_types', action: 'add' }}
              onPress={add}
              testID="add-service"
            >
              <ButtonIcon as={Plus} />
              <ButtonText>{ADD}</ButtonText>
            </ProtectedButton>
          )
        }
      >
        <PageList
          ref={list}
          rows={rows}
          keyOf={keyOf}
          isHeading={isHeading}
          renderItem={renderServiceItem}
          getItemType={({ type }) => type}
          estimatedItemSize={56}
          placeKey={LIST}
          listKey={searchTerm}
          toolbar={
            <View className="flex-row px-4 pt-1 pb-2">
              <SearchField ref={search} value={searchText} onChangeText={setSearchText} testID="service-search" />
            </View>
          }
          ListEmptyComponent={
            <NoRows
              name="الخدمات"
              icon={servicesIcon}
              list={{ isLoading, error, reload: refresh }}
              isFiltered={searchTerm !== ''}
              onClearFilters={() => setSearchText('')}
            >
              <NonIdealState
                icon={servicesIcon}
                title="لا توجد خدمات بعد"
                subtitle="تظهر هنا خدمات العيادة وأسعارها"
                action={canAdd && !isTouch ? { label: ADD, icon: Plus, onPress: add } : undefined}
              />
            </NoRows>
          }
        />
        {isTouch && canAdd && (
          <BottomSheetFab icon={Plus} label={ADD} placement="bottom left" onPress={add} testID="add-service" />
        )}
        <FabSlot />
      </SettingsPage>
      <Suspense fallback={null}>
        {form && (
          <ServiceFormLayer
            editing={form.subject}
            isOpen={form.isOpen}
            onClose={() => setForm({ ...form, isOpen: false })}
            onSaved={(serviceId, isNew) => {
              // Marks the row after an edit too, but only a new service is scrolled to; after an
              // edit the list isn't moved, for people working their way down it.
              setSavedId(serviceId);
              if (isNew) addedId.current = serviceId;
            }}
          />
        )}
        {steps && (
          <ManageStepsModal
            isOpen={steps.isOpen}
            onClose={() => setSteps({ ...steps, isOpen: false })}
            service={steps.subject}
          />
        )}
        {category?.subject.categoryId && (
          <CategoryLayer
            categoryId={category.subject.categoryId}
            name={category.subject.categoryName}
            serviceCount={services.filter(({ category_id }) => category_id === category.subject.categoryId).length}
            formatCount={numberFormatter.format}
            isOpen={category.isOpen}
            onClose={() => setCategory({ ...category, isOpen: false })}
          />
        )}
      </Suspense>
    </>
  );
}
