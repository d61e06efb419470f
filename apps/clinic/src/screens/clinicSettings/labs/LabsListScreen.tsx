/*
 * Shows the clinic's labs as a searchable list and lets those who have the right add one. The rows
 * come from a live query, are filtered here by the folded words of the search, and go to the list
 * with alternating stripes. One lazily loaded form serves each way of adding a lab: a header
 * button and the empty state's action where the device isn't a touch device, a floating button
 * where it is. After a save, the new lab's page is pushed on top of the list.
 */
import { foldText, foldWords, holdsWords } from '@quorvelane/domain/arabic';
import { router } from 'expo-router';
import Plus from 'lucide-react-native/icons/plus';
import { Suspense, useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { NoRows } from '#/components/lists/NoRows';
import { PageList } from '#/components/lists/PageList';
import { useSearchField } from '#/components/lists/useSearchField';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { SearchField } from '#/components/SearchField';
import { SettingsPage } from '#/components/SettingsPage';
import { useIsTouch } from '#/components/viewport';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { DentalProthesis } from '#/records/labs/DentalProthesis';
import { createBuildLabsQuery, type LabRow } from '#/records/labs/lab/createBuildLabsQuery';
import { LabItem } from './LabItem';

/**
 * The module has a named export, so it is mapped to `default`, the shape in which lazy components
 * are loaded. Because loading can suspend, the layer is rendered inside a Suspense boundary below.
 */
const LabFormLayer = lazyPart(async () => ({ default: (await import('./LabFormLayer')).LabFormLayer }));

const LIST = 'labs';
const ADD = 'إضافة مخبر';
/**
 * Shared by the header button and the floating button, so that both ask for the same right. They
 * can share a test ID because `isTouch` lets just one of them be rendered.
 */
const addProps = { ability: { on: 'labs', action: 'add' }, testID: 'add-lab' };
/**
 * One constant array stands in while there is no data. A literal `[]` as the default would be a
 * new array in each render and would make `found` be computed again each time.
 */
const NONE: readonly LabRow[] = [];
const icon = stateIcon(DentalProthesis);
const keyOf = ({ id }: LabRow) => id;
const open = (labId: string) => router.push(`/settings/labs/${labId}`);

/** The list of labs that work for the clinic. */
export const LabsListScreen = () => (
  <FabProvider>
    <Labs />
  </FabProvider>
);

function Labs() {
  const { organizationId } = useOrganization();
  const isTouch = useIsTouch();
  // The protected buttons check the right themselves. This check is for the empty state's action,
  // which is a plain object and would otherwise be offered to people who can't add labs.
  const { ok: canAdd } = useCan(addProps.ability);
  const form = useLazyLayer();
  const {
    data: labs = NONE,
    isLoading,
    error,
    refresh,
  } = useLiveQuery(createBuildLabsQuery(organizationId), 'settings:labs');
  const search = useSearchField();
  const [searchText, setSearchText] = useState('');
  // Spaces alone count as no search: they leave an empty term, so the list isn't treated as
  // filtered. The usage tracking gets the untrimmed text instead.
  const searchTerm = searchText.trim();
  const { trackResultOpened } = useListSearchTracking(LIST, searchText);
  // The term is folded once, before the filter, and each name is folded in the same way, so that
  // both sides are compared in the same spelling.
  const found = useMemo(() => {
    const typed = foldWords(searchTerm);
    // A lab without a name is compared as empty text rather than making the fold fail.
    return labs.filter(({ name }) => holdsWords(foldText(name ?? ''), typed));
  }, [labs, searchTerm]);
  // The index is the position among the rows found, not among all labs. Stripes therefore still
  // alternate in a filtered list (0 even, 1 odd, 2 even), and the tracked position is the one the
  // person saw.
  const renderItem = useCallback(
    ({ item, index }: { item: LabRow; index: number }) => (
      <LabItem
        lab={item}
        searchTerm={searchTerm}
        variant={index % 2 === 1 ? 'odd' : 'even'}
        onActivate={() => trackResultOpened(index)}
      />
    ),
    [searchTerm, trackResultOpened],
  );

  // The layer has two flags: `isWanted` decides whether it is mounted at all, `isOpen` whether it
  // shows. It stands beside the page rather than in it, and its fallback is null, so the list
  // stays visible while the form loads.
  return (
    <>
      <SettingsPage
        title="المخابر"
        beginsStack
        useScrollView={false}
        headerRight={() =>
          !isTouch && (
            <ProtectedButton {...addProps} size="sm" onPress={form.open}>
              <ButtonIcon as={Plus} />
              <ButtonText>{ADD}</ButtonText>
            </ProtectedButton>
          )
        }
      >
        <PageList
          rows={found}
          keyOf={keyOf}
          renderItem={renderItem}
          estimatedItemSize={56}
          placeKey="settings-labs"
          listKey={searchTerm}
          toolbar={
            <View className="flex-row px-4 pb-2">
              <SearchField ref={search} value={searchText} onChangeText={setSearchText} testID="lab-search" />
            </View>
          }
          ListEmptyComponent={
            <NoRows
              name="المخابر"
              icon={icon}
              list={{ isLoading, error, reload: refresh }}
              isFiltered={searchTerm !== ''}
              onClearFilters={() => setSearchText('')}
            >
              <NonIdealState
                icon={icon}
                title="لا مخابر بعد"
                subtitle="تظهر هنا المخابر التي تتعامل معها العيادة وأسعار خدماتها"
                action={canAdd && !isTouch ? { label: ADD, icon: Plus, onPress: form.open } : undefined}
              />
            </NoRows>
          }
        />
        {isTouch && (
          <ProtectedButton
            {...addProps}
            as={BottomSheetFab}
            effect="deny"
            icon={Plus}
            label={ADD}
            placement="bottom left"
            onPress={form.open}
          />
        )}
        <FabSlot />
      </SettingsPage>
      {form.isWanted && (
        <Suspense fallback={null}>
          {/* Opens the new lab's page after saving, where its services are added. */}
          <LabFormLayer editing={null} isOpen={form.isOpen} onClose={form.close} onSaved={open} />
        </Suspense>
      )}
    </>
  );
}
