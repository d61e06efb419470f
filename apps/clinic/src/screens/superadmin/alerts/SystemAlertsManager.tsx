/*
 * Shows the alerts as a paged list or, while there are no rows, a failure, a loading state or an
 * invitation to add one. `useSystemAlertsAdminList` supplies the rows and the flags that choose
 * between these. Deletions go to `useDeleteSystemAlert`, with failures told to the operator, while
 * creating and refreshing are left to the callbacks from the parent.
 */
import { useValue } from '@legendapp/state/react';
import Megaphone from 'lucide-react-native/icons/megaphone';
import Plus from 'lucide-react-native/icons/plus';
import { useCallback } from 'react';
import { View } from 'react-native';
import { FabSlot } from '#/components/floating/FabSlot';
import { LoadingState } from '#/components/LoadingState';
import { LongList } from '#/components/lists/LongList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Spinner } from '#/components/Spinner';
import { tellFailure } from '#/components/tellFailure';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { isTrulyOffline$ } from '#/library/session/offline';
import { NoAnswerState } from '../frame/NoAnswerState';
import { useSuperadminDb } from '../frame/SuperadminDbContext';
import type { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { AlertRow } from './AlertRow';
import { useDeleteSystemAlert } from './systemAlertChanges';
import { type SystemAlertListItem, useSystemAlertsAdminList } from './useSystemAlertsAdminList';

const megaphone = stateIcon(Megaphone);
const NAME = 'system-alerts';
const keyOf = ({ id }: SystemAlertListItem) => id;

type Props = {
  canCreate: boolean;
  openCreate: () => void;
  refresh: Pick<ReturnType<typeof useSuperadminRefresh>, 'onRefresh' | 'isRefreshing'>;
};

/** The list of alerts, the latest change first. */
export const SystemAlertsManager = (props: Props) => (
  <View className="min-h-0 flex-1">
    <AlertList {...props} />
    <FabSlot />
  </View>
);

/**
 * Tests the states in a fixed order: rows, failure, loading, empty. Moving one up changes what is
 * shown when several apply at once.
 */
function AlertList({ canCreate, openCreate, refresh: { onRefresh, isRefreshing } }: Props) {
  const { alerts, fetchNextPage, hasNextPage, isFetchingNextPage, isLoading, hasFailed } = useSystemAlertsAdminList();
  const { systemAlerts } = useSuperadminDb().collections;
  const isOffline = useValue(isTrulyOffline$);
  const canDelete = usePlatformCan()({ on: 'system_alerts', action: 'delete' });
  const deleteAlert = useDeleteSystemAlert();
  // An operator without the delete permission gets no `onDelete`, and the row then has no menu.
  // The callback is kept until the permission or the delete function changes, so that rows need
  // not be rendered anew each time.
  const renderItem = useCallback(
    ({ item, index }: { item: SystemAlertListItem; index: number }) => (
      <AlertRow
        alert={item}
        variant={index % 2 ? 'odd' : 'even'}
        onDelete={
          canDelete ? (id) => void tellFailure('SystemAlertsManager', deleteAlert(id), 'تعذّر حذف التنبيه') : undefined
        }
      />
    ),
    [canDelete, deleteAlert],
  );
  // Rows come first, so alerts already read stay visible when a later read fails or the connection
  // is lost.
  if (alerts.length > 0) {
    return (
      <LongList
        placeKey={NAME}
        listKey={NAME}
        rows={alerts}
        keyOf={keyOf}
        renderItem={renderItem}
        onEndReached={() => {
          // The end can be reached repeatedly during one fetch, which must not request further
          // pages. The flag also stays set while texts of loaded alerts are missing, so the next
          // page waits for them.
          if (hasNextPage && !isFetchingNextPage) void fetchNextPage();
        }}
        onEndReachedThreshold={0.5}
        onRefresh={onRefresh}
        isRefreshing={isRefreshing}
        footer={
          isFetchingNextPage && (
            <View className="items-center py-4">
              <Spinner size="small" />
            </View>
          )
        }
        testID={NAME}
      />
    );
  }
  // Loading while offline counts as no answer, since the spinner below could otherwise turn for as
  // long as the connection is gone.
  if (hasFailed || (isLoading && isOffline)) {
    // Shaped like a query for `NoAnswerState`: offline is passed as a paused fetch, and trying
    // again runs the same refresh as pulling the list.
    const query = {
      error: systemAlerts.utils.lastError,
      fetchStatus: isOffline ? 'paused' : 'idle',
      refetch: onRefresh,
    };
    return <NoAnswerState query={query} title="تعذّر عرض التنبيهات" />;
  }
  if (isLoading) return <LoadingState />;
  return (
    <View className="flex-1 items-center justify-center p-6">
      <NonIdealState
        icon={megaphone}
        title="لا توجد تنبيهات"
        subtitle={canCreate && 'أضف تنبيهًا ليظهر للمستخدمين'}
        action={canCreate ? { label: 'إضافة تنبيه', icon: Plus, onPress: openCreate } : undefined}
      />
    </View>
  );
}
