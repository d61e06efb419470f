/*
 * Lists the operators and opens the form that a row asks for. Typed text settles first and then
 * drives the query, whose rows fill the list or, if there are none, give way to `emptyState`. A
 * row's menu records just a user id and which form is wanted; the operator handed to that form is
 * looked up again in the newest list on each render, so form and list can't disagree.
 */
import type { PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import SearchX from 'lucide-react-native/icons/search-x';
import ShieldUser from 'lucide-react-native/icons/shield-user';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { FabSlot } from '#/components/floating/FabSlot';
import { ListSearchInput } from '#/components/ListSearchInput';
import { LoadingState } from '#/components/LoadingState';
import { LongList } from '#/components/lists/LongList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import type { useManualRefresh } from '#/components/useManualRefresh';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { useSettledText } from '../frame/useSettledText';
import { AdminRow } from './AdminRow';
import { usePlatformAdminsList } from './adminQueries';
import { PlatformPermissionsFormLayer } from './permissions/PlatformPermissionsFormLayer';
import { AdminRolesFormLayer } from './roles/AdminRolesFormLayer';
import { useRemoveAdmin } from './useRemoveAdmin';

const LIST = 'superadmin-platform-admins';
const nobody = stateIcon(ShieldUser);
const nobodyFound = stateIcon(SearchX);
/**
 * One shared array, so that `admins` keeps its identity between renders while no data has arrived.
 */
const NONE: PlatformAdmin[] = [];
const keyOf = ({ userId }: PlatformAdmin) => userId;

/**
 * `isOpen` is kept apart from the record itself, so that a closed form stays mounted. `opening`
 * counts the openings and becomes the form's key.
 */
type OpenForm = { form: 'permissions' | 'roles'; userId: string; isOpen: boolean; opening: number };

type Props = {
  canGrant: boolean;
  openPromote: () => void;
  refresh: Pick<ReturnType<typeof useManualRefresh>, 'onRefresh' | 'isRefreshing'>;
};

/** The list of operators, with a search and the forms that change their roles and permissions. */
export function AdminsManager({ canGrant, openPromote, refresh }: Props) {
  const [text, setText] = useState('');
  const searchTerm = useSettledText(text);
  const query = usePlatformAdminsList(searchTerm, true);
  const admins = query.data?.data ?? NONE;

  const [opened, setOpened] = useState<OpenForm>();
  const remove = useRemoveAdmin();
  const renderItem = useCallback(
    ({ item, index }: { item: PlatformAdmin; index: number }) => {
      // The count goes from none to 1, then 2 and so on. The new key mounts a fresh form, even for
      // the same operator, so nothing typed earlier comes back.
      const open = (form: OpenForm['form']) => () =>
        setOpened((last) => ({ form, userId: item.userId, isOpen: true, opening: (last?.opening ?? 0) + 1 }));
      return (
        <AdminRow
          admin={item}
          variant={index % 2 === 1 ? 'odd' : 'even'}
          canGrant={canGrant}
          onEditPermissions={open('permissions')}
          onEditRoles={open('roles')}
          onRemove={remove}
        />
      );
    },
    [canGrant, remove],
  );

  // Taken from the latest list: the operator may change while the form is open, or be removed.
  const edited = opened && admins.find(({ userId }) => userId === opened.userId);
  // Undefined before the first opening, and also when the operator is no longer among the rows:
  // the form then unmounts, whatever `isOpen` says.
  const layer = edited && {
    admin: edited,
    isOpen: opened.isOpen,
    onClose: () => setOpened({ ...opened, isOpen: false }),
  };

  // The order of the checks matters: a failed or unfinished request has no rows either, and must
  // not be reported as an empty result.
  const emptyState = () => {
    // An empty list would wrongly say that there are no operators.
    if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر عرض المشرفين" />;
    if (query.isLoading || query.isPlaceholderData) return <LoadingState />;
    // Spaces alone are no search, just as `usePlatformAdminsList` trims them away before asking.
    if (searchTerm.trim()) {
      return (
        <NonIdealState
          icon={nobodyFound}
          title="لا يوجد مشرف مطابق"
          subtitle="جرّب اسمًا أو بريدًا أو رقم هاتف آخر"
          action={{ label: 'إزالة البحث', variant: 'link', onPress: () => setText('') }}
        />
      );
    }
    // Spreading `false` adds nothing, so somebody who may not grant sees the title without an
    // invitation to add anyone.
    return (
      <NonIdealState
        icon={nobody}
        title="لا يوجد مشرفو منصّة"
        {...(canGrant && {
          subtitle: 'امنح أوّل مستخدم صلاحيات إدارة المنصّة',
          action: { label: 'إضافة مشرف منصّة', onPress: openPromote },
        })}
      />
    );
  };
  return (
    <View className="min-h-0 flex-1">
      <View className="flex-row px-4 pb-2">
        <ListSearchInput
          placeholder="بحث"
          value={text}
          onChangeText={setText}
          isBusy={query.isFetching}
          testID="admin-search-input"
        />
      </View>
      {admins.length > 0 ? (
        <LongList
          placeKey={LIST}
          listKey={searchTerm.trim()}
          rows={admins}
          keyOf={keyOf}
          renderItem={renderItem}
          {...refresh}
        />
      ) : (
        <View className="flex-1 items-center justify-center p-6">{emptyState()}</View>
      )}
      <FabSlot />
      {layer && opened.form === 'permissions' && <PlatformPermissionsFormLayer key={opened.opening} {...layer} />}
      {layer && opened.form === 'roles' && <AdminRolesFormLayer key={opened.opening} {...layer} />}
    </View>
  );
}
