/*
 * Lists clinics and searches among them, within what the operator's permissions allow. The typed
 * text becomes a term, the term and the permissions decide whether the question may be asked, and
 * that answer goes to the directory query together with the term. Rows are shown whenever an
 * allowed question has some. Otherwise the same place explains why there are none: not allowed,
 * loading, failed or empty.
 */
import { useValue } from '@legendapp/state/react';
import { classifyUserSearchTerm, toSearchTerm } from '@quorvelane/phone/userSearch';
import type { DirectoryClinic } from '@quorvelane/superadmin-db/answers';
import { useRouter } from 'expo-router';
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
import { isTrulyOffline$ } from '#/library/session/offline';
import { NoAnswerState } from '../frame/NoAnswerState';
import { superadminPaths } from '../frame/superadminPaths';
import { useSettledText } from '../frame/useSettledText';
import type { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { ClinicDirectoryRow } from './ClinicDirectoryRow';
import { ClinicsInSightNote } from './ClinicsInSightNote';
import { useClinicDirectory } from './clinicDirectory';

const clinics = stateIcon(Hospital);
const notFound = stateIcon(SearchX);
/**
 * Kept outside the component, so the list gets the same function at each render.
 */
const keyOf = ({ id }: DirectoryClinic) => id;

type Props = { refresh: Pick<ReturnType<typeof useSuperadminRefresh>, 'onRefresh' | 'isRefreshing'> };

/** The clinics, and a search among them by name or by somebody who works there. */
export function ClinicDirectoryContent({ refresh: { onRefresh, isRefreshing } }: Props) {
  const can = usePlatformCan();
  const router = useRouter();
  const isOffline = useValue(isTrulyOffline$);
  const field = useSearchField();
  const [typed, setTyped] = useState('');
  // The field shows typed directly, while the search uses it only after it has settled and been
  // made into a term. The two can therefore differ for a moment.
  const term = toSearchTerm(useSettledText(typed));

  const seesAll = can({ on: 'organizations', action: 'read_all' });
  // The permission to search by name matters only to those who see all clinics. Others may always
  // search by name, among the clinics in their sight.
  const isByName = !seesAll || can({ on: 'organizations', action: 'search_by_name' });
  const isAllowed = () => {
    // Without a term the question is for the plain list. An operator with read_all but without
    // list is therefore asked to search first, while one without read_all gets the list at once. A
    // term that isn't a name looks for a person, so it needs the permission to read users.
    if (!term) return !seesAll || can({ on: 'organizations', action: 'list' });
    return classifyUserSearchTerm(term).kind === 'name' ? isByName : can({ on: 'users', action: 'read' });
  };
  const isAsked = isAllowed();
  // The hook has to run at each render, so a question that isn't allowed is held back by the flag
  // and not by skipping the call.
  const list = useClinicDirectory(term, isAsked);

  // Typing renders this component again at each key. The callback stays the same meanwhile, so the
  // list isn't handed a new row renderer every time.
  const renderItem = useCallback(
    ({ item, index }: { item: DirectoryClinic; index: number }) => (
      <ClinicDirectoryRow
        clinic={item}
        showOnboarder={seesAll}
        onOpen={({ id }) => router.push(superadminPaths.clinic(id))}
        variant={index % 2 ? 'odd' : 'even'}
      />
    ),
    [seesAll, router],
  );

  // Called only when no rows are shown. The order of its checks matters: an empty list proves
  // nothing until the question was allowed, has been answered and didn't fail. Only then may the
  // text say that there are no clinics.
  const emptyState = () => {
    const hint = isByName
      ? 'ابحث باسم العيادة، أو ببريد أحد أعضائها أو رقم هاتفه كاملًا'
      : 'ابحث ببريد أحد أعضاء العيادة أو برقم هاتفه كاملًا';
    if (!isAsked) {
      const title = term ? 'لا يمكنك البحث بالاسم' : 'ابحث عن عيادة';
      return (
        <NonIdealState
          variant="compact"
          testID="directory-search-required"
          icon={notFound}
          title={title}
          subtitle={hint}
        />
      );
    }
    if (list.isLoading) return <LoadingState />;
    if (list.error) {
      // Put together by hand in the shape that NoAnswerState takes, with the status taken from the
      // app's own offline state: paused when offline, and idle otherwise.
      const query = { error: list.error, fetchStatus: isOffline ? 'paused' : 'idle', refetch: list.refetch };
      return <NoAnswerState query={query} title="تعذّر عرض العيادات" />;
    }
    if (term)
      return <NonIdealState variant="compact" icon={notFound} title="لا توجد عيادات تطابق بحثك" subtitle={hint} />;
    return (
      <NonIdealState
        variant="compact"
        icon={clinics}
        title="لا توجد عيادات بعد"
        subtitle={
          seesAll
            ? 'ستظهر العيادات هنا فور إنشائها'
            : 'ستظهر هنا العيادات التي تنشئها مع مالكها من صفحة المستخدمين، والعيادات التي تُكلَّف بها'
        }
      />
    );
  };
  // Rows need isAsked as well as items, so rows held from an earlier search disappear once the
  // current one isn't allowed. If a fetch fails while there are rows, they stay, and the failure
  // text isn't reached.
  return (
    <>
      <View className="flex-row px-4 pb-3">
        <ListSearchInput
          ref={field}
          value={typed}
          onChangeText={setTyped}
          placeholder={
            isByName ? 'ابحث باسم العيادة أو ببريد أحد أعضائها أو هاتفه' : 'ابحث ببريد أحد أعضاء العيادة أو هاتفه'
          }
          isBusy={list.isFetching}
          className="md:max-w-[380px]"
          testID="directory-search-input"
        />
      </View>
      <ClinicsInSightNote />
      {isAsked && list.items.length > 0 ? (
        // Rows of the previous search are faded until the new ones are loaded.
        <View className={list.isOutdated ? 'flex-1 opacity-50' : 'flex-1'}>
          <LongList
            placeKey="superadmin-clinics"
            listKey={term}
            rows={list.items}
            keyOf={keyOf}
            renderItem={renderItem}
            onEndReached={list.fetchNextPage}
            onRefresh={onRefresh}
            isRefreshing={isRefreshing}
            testID="clinic-directory"
          />
        </View>
      ) : (
        <View className="flex-1 items-center justify-center p-6">{emptyState()}</View>
      )}
    </>
  );
}
