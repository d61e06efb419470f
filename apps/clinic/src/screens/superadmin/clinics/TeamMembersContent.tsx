/*
 * Offers a search field above a list of clinics, and opens the members of the clinic that is
 * pressed. The typed text becomes `term`, and the term and the operator's rights together choose
 * between two queries: the whole list for an empty term, the search for a filled one. Where there
 * are no rows to show, `emptyState` tells apart what may not be asked, what has failed, what is
 * loading and what is really empty. The open layer is kept here as a request, with null for
 * closed.
 */
import { classifyUserSearchTerm, toSearchTerm } from '@quorvelane/phone/userSearch';
import Hospital from 'lucide-react-native/icons/hospital';
import SearchX from 'lucide-react-native/icons/search-x';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { ListSearchInput } from '#/components/ListSearchInput';
import { LoadingState } from '#/components/LoadingState';
import { LongList } from '#/components/lists/LongList';
import { useSearchField } from '#/components/lists/useSearchField';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { useSettledText } from '../frame/useSettledText';
import type { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { type ClinicLayerRequest, ClinicLayers } from './ClinicLayers';
import { ClinicRow, type TeamClinic } from './ClinicRow';
import { ClinicsInSightNote } from './ClinicsInSightNote';
import { useClinicList, useClinicSearch } from './clinicMembers';

const clinics = stateIcon(Hospital);
const notFound = stateIcon(SearchX);
const keyOf = ({ orgId }: TeamClinic) => orgId;

type Props = { refresh: Pick<ReturnType<typeof useSuperadminRefresh>, 'onRefresh' | 'isRefreshing'> };

/** All clinics, or those that a search finds. Each opens its list of members. */
export function TeamMembersContent({ refresh: { onRefresh, isRefreshing } }: Props) {
  const can = usePlatformCan();
  const field = useSearchField();
  const [typed, setTyped] = useState('');
  const [layer, setLayer] = useState<ClinicLayerRequest | null>(null);
  // The queries depend on the settled text, while the field itself shows `typed`.
  const term = toSearchTerm(useSettledText(typed));

  // Both rights are needed, because the one search covers the names of clinics and those of their
  // members.
  const isByName =
    can({ on: 'organizations', action: 'search_by_name' }) && can({ on: 'users', action: 'search_by_name' });
  // Without these rights a term must be something other than a name: "الأمل" is held back, a full
  // email address goes through.
  const isSearched = term !== '' && (isByName || classifyUserSearchTerm(term).kind !== 'name');
  // Needs an empty term where `isSearched` needs a filled one, so the two are never true together.
  const isListed = term === '' && can({ on: 'team_members', action: 'list' });
  const all = useClinicList(isListed);
  // A term that may not be searched is replaced by an empty one, so it never reaches the server.
  const found = useClinicSearch(isSearched ? term : '', true);
  const query = isListed ? all : found;
  // False if neither query applies. Otherwise rows kept from an earlier search could stand under a
  // term that may not be searched.
  const rows = (isListed || isSearched) && query.data?.data;

  // Can keep the same identity for good, as it uses nothing from the render but `setLayer`, which
  // React keeps stable.
  const renderItem = useCallback(
    ({ item, index }: { item: TeamClinic; index: number }) => (
      <ClinicRow
        clinic={item}
        onSelect={({ orgId, name }) => setLayer({ kind: 'members', orgId, orgName: name })}
        variant={index % 2 ? 'odd' : 'even'}
      />
    ),
    [],
  );

  // The order of the checks matters: first the terms that may not be searched, then the field
  // without a term, and only then the state of the query.
  const emptyState = () => {
    // Suggests names only to those who may search by them.
    const hintFor = (names: string) => (isByName ? names : 'ابحث ببريد أحد أعضاء العيادة أو برقم هاتفه كاملًا');
    if (term && !isSearched) {
      return (
        <NonIdealState
          variant="compact"
          icon={notFound}
          title="لا يمكن البحث بالاسم"
          subtitle="لا تملك صلاحية البحث بالاسم — ابحث بالبريد الإلكتروني كاملًا أو رقم الهاتف كاملًا"
        />
      );
    }
    if (!term && !isListed) {
      return (
        <NonIdealState
          variant="compact"
          icon={clinics}
          title="ابدأ بالكتابة للبحث عن عيادة"
          subtitle={hintFor('ابحث باسم العيادة أو باسم أحد أعضائها أو بريده أو هاتفه')}
        />
      );
    }
    // Must come before the check for loading: a failed query has no rows either, and would look as
    // if it were loading forever.
    if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر عرض العيادات" />;
    // An empty result that belongs to the previous term says nothing about this one, so it counts
    // as loading.
    if (!rows || query.isPlaceholderData) return <LoadingState />;
    return term ? (
      <NonIdealState
        variant="compact"
        icon={notFound}
        title="لا توجد عيادات تطابق بحثك"
        subtitle={hintFor('جرّب اسم عيادة أو اسم عضو أو بريدًا أو رقم هاتف آخر')}
      />
    ) : (
      <NonIdealState
        variant="compact"
        icon={clinics}
        title="لا توجد عيادات بعد"
        subtitle="ستظهر العيادات هنا فور إنشائها"
      />
    );
  };
  return (
    <>
      <View className="flex-row px-4 pb-3">
        <ListSearchInput
          ref={field}
          value={typed}
          onChangeText={setTyped}
          placeholder="بحث"
          isBusy={query.isFetching}
          testID="clinic-search-input"
        />
      </View>
      <ClinicsInSightNote />
      {rows && rows.length > 0 ? (
        // Rows of the previous search are faded until the new ones are loaded.
        <View className={query.isPlaceholderData ? 'flex-1 opacity-50' : 'flex-1'}>
          <LongList
            placeKey="superadmin-team-clinics"
            listKey={term}
            rows={rows}
            keyOf={keyOf}
            renderItem={renderItem}
            onRefresh={onRefresh}
            isRefreshing={isRefreshing}
            testID="team-clinics"
          />
        </View>
      ) : (
        <View className="flex-1 items-center justify-center p-6">{emptyState()}</View>
      )}
      <ClinicLayers layer={layer} onClose={() => setLayer(null)} />
    </>
  );
}
