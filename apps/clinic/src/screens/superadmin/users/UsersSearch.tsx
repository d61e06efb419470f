/*
 * Finds accounts by what the operator types, and offers to create new ones. The typed text is
 * first left to settle and is then normalised into a term. From the term and the operator's
 * permissions, Search chooses between a hint, the results, the list of everybody and an invitation
 * to type. Found and Everybody each run their own query and pass it to Users, which handles
 * failure, loading, emptiness and rows in one place. Found also reports its loading upwards, so
 * that the input can show it.
 */
import { classifyUserSearchTerm, toSearchTerm } from '@quorvelane/phone/userSearch';
import type { UserSummary } from '@quorvelane/superadmin-db/answers';
import { router } from 'expo-router';
import SearchX from 'lucide-react-native/icons/search-x';
import UserPlus from 'lucide-react-native/icons/user-plus';
import UserRoundSearch from 'lucide-react-native/icons/user-round-search';
import { type ComponentProps, type ReactNode, useCallback, useEffect, useState } from 'react';
import { View } from 'react-native';
import { FabSlot } from '#/components/floating/FabSlot';
import { ListSearchInput } from '#/components/ListSearchInput';
import { LoadingState } from '#/components/LoadingState';
import { LongList } from '#/components/lists/LongList';
import { useSearchField } from '#/components/lists/useSearchField';
import { NonIdealState, type NonIdealStateAction, stateIcon } from '#/components/NonIdealState';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { AddingScreen } from '../frame/AddingScreen';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { superadminPaths } from '../frame/superadminPaths';
import { useSettledText } from '../frame/useSettledText';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { CREATE_USER, CreateUserFormLayer } from './create/CreateUserFormLayer';
import { UserRow } from './UserRow';
import { useUserList, useUserSearch } from './userData';

const permission = { on: 'users', action: 'read' } as const;
/**
 * Created once, outside the components, so that every render uses the same icon.
 */
const notFound = stateIcon(SearchX);
const toSearch = stateIcon(UserRoundSearch);

const CREATE_LABEL = 'إنشاء مستخدم';

/** Finds any account of the service, and creates new ones. */
export function UsersSearch() {
  const can = usePlatformCan();
  // Governs both ways to create an account: the screen's own button, and the action in the empty
  // states, which is left out when onCreate is undefined.
  const canCreate = can(CREATE_USER);
  return (
    <AddingScreen
      title="المستخدمون"
      allowed={can(permission)}
      permission={permission}
      refresh={useSuperadminRefresh()}
      adding={canCreate && { label: CREATE_LABEL, icon: UserPlus, stepUp: CREATE_USER, testID: 'create-user' }}
      form={(layer) => (
        <CreateUserFormLayer {...layer} onCreated={(userId) => router.push(superadminPaths.user(userId))} />
      )}
    >
      {(create) => <Search onCreate={canCreate ? create : undefined} />}
    </AddingScreen>
  );
}

function Search({ onCreate }: { onCreate?: () => void }) {
  const can = usePlatformCan();
  const isByName = can({ on: 'users', action: 'search_by_name' });
  const field = useSearchField();
  const [typed, setTyped] = useState('');
  // The input shows the raw text at once, while everything below it follows the settled term. This
  // keeps typing fluent and spares a search for each letter.
  const term = toSearchTerm(useSettledText(typed));
  const [isSearching, setIsSearching] = useState(false);
  // Only the typed text is cleared. The term follows by itself once the empty text has settled.
  const clear = { label: 'إزالة البحث', variant: 'link' as const, onPress: () => setTyped('') };
  const create = onCreate && { label: CREATE_LABEL, icon: UserPlus, onPress: onCreate };

  // Separate components, so that none shows the previous answer of another.
  const content = () => {
    // The order of the cases matters. A term that reads as a name is stopped here if the operator
    // may not search by name, so no request is made for it. The same operator gets past this line
    // with a term of another kind, such as a complete phone number.
    if (term && !isByName && classifyUserSearchTerm(term).kind === 'name') {
      return (
        <Empty
          icon={notFound}
          title="تابع الكتابة للبحث"
          subtitle="لا تملك صلاحية البحث بالاسم — ابحث بالبريد الإلكتروني كاملًا أو رقم الهاتف كاملًا"
          action={clear}
        />
      );
    }
    if (term) return <Found term={term} clear={clear} onSearchingChange={setIsSearching} />;
    // Reached only with an empty term. Seeing everybody takes a permission of its own, and without
    // it the page just invites the operator to type.
    if (can({ on: 'users', action: 'list' })) return <Everybody create={create} />;
    return (
      <Empty
        icon={toSearch}
        title="ابدأ بالكتابة للبحث عن مستخدم"
        subtitle={
          isByName
            ? 'ابحث بالبريد الإلكتروني أو رقم الهاتف أو الاسم'
            : 'ابحث بالبريد الإلكتروني كاملًا أو رقم الهاتف كاملًا'
        }
        action={create}
      />
    );
  };
  // The content is called as a function and not rendered as a component. It is created anew in
  // each render, and as a component it would be mounted anew each time, losing the state below it.
  return (
    <>
      <View className="flex-row px-4 pb-3">
        <ListSearchInput
          ref={field}
          value={typed}
          onChangeText={setTyped}
          placeholder={isByName ? 'الاسم أو البريد أو الهاتف' : 'البريد أو الهاتف كاملًا'}
          isBusy={isSearching}
          testID="users-search"
        />
      </View>
      {content()}
      <FabSlot />
    </>
  );
}

type FoundProps = {
  term: string;
  clear: NonIdealStateAction;
  /** Called when a search begins to load, and when it has ended. */
  onSearchingChange: (isSearching: boolean) => void;
};

function Found({ term, clear, onSearchingChange }: FoundProps) {
  const query = useUserSearch(term, true);
  // The cleanup matters when the component goes away during a search, for example because the text
  // was cleared: without it the input would stay busy for good. The callback has to be stable, as
  // a state setter is, or the effect would run on every render.
  useEffect(() => {
    onSearchingChange(query.isFetching);
    return () => onSearchingChange(false);
  }, [query.isFetching, onSearchingChange]);
  return (
    <Users query={query} term={term}>
      <Empty
        icon={notFound}
        title="لا يوجد مستخدمون يطابقون بحثك"
        subtitle="جرّب بريدًا إلكترونيًّا أو رقم هاتف أو اسمًا آخر"
        action={clear}
      />
    </Users>
  );
}

/**
 * The empty term means that nothing is highlighted in the rows. Without the permission to create,
 * the subtitle and the action are both left out.
 */
const Everybody = ({ create }: { create?: NonIdealStateAction }) => (
  <Users query={useUserList(true)} term="">
    <Empty icon={toSearch} title="لا يوجد مستخدمون بعد" subtitle={create && 'أنشئ أوّل مستخدم للبدء'} action={create} />
  </Users>
);

/**
 * Typed by the search, so the answer of the full list has to have the same shape.
 */
type UsersProps = {
  query: ReturnType<typeof useUserSearch>;
  term: string;
  /** Shown if nobody was found. */
  children: ReactNode;
};

function Users({ query, term, children }: UsersProps) {
  // Stays the same function until the term changes, so that other renders don't give the list a
  // new one. It depends on the term because the rows highlight it.
  const renderItem = useCallback(
    ({ item, index }: { item: UserSummary; index: number }) => (
      <UserRow user={item} searchTerm={term} variant={index % 2 ? 'odd' : 'even'} />
    ),
    [term],
  );
  const users = query.data?.data;
  // Failure is handled before missing data, since a query that failed has no data either and would
  // otherwise seem to load forever.
  if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر البحث عن المستخدمين" />;
  if (!users) return <LoadingState />;
  // Placeholder data is the answer to the previous term. If that term found nobody and a new one
  // is loading, the old empty list proves nothing about the new term, so loading is shown instead
  // of the message that nobody was found.
  if (users.length === 0) return query.isPlaceholderData ? <LoadingState /> : children;
  return (
    // Rows of the previous search are faded until the new ones are loaded.
    <View className={query.isPlaceholderData ? 'flex-1 opacity-50' : 'flex-1'}>
      <LongList
        placeKey="superadmin-users"
        listKey={term}
        rows={users}
        keyOf={({ userId }) => userId}
        renderItem={renderItem}
        testID="users-list"
      />
    </View>
  );
}

/**
 * The props come after the variant, so a caller could replace it.
 */
const Empty = (props: ComponentProps<typeof NonIdealState>) => (
  <View className="flex-1 items-center justify-center p-6">
    <NonIdealState variant="compact" {...props} />
  </View>
);
