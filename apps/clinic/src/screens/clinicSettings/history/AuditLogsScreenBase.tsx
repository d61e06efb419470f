/*
 * Loads the change history page by page and draws it as a list, or as a single message while there
 * is nothing to list. Pages from `useAuditLogs` pass through `toTimeline` into `items`, and both
 * the body and the paging logic work from those. One `reload` serves focus, the retry and refresh
 * controls, the end of an upload, and a server that becomes reachable while no data is there.
 * Further pages are requested by an effect that compares the list's length with the length the
 * reader has asked to exceed.
 */
import { useValue } from '@legendapp/state/react';
import { useFocusEffect } from 'expo-router';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import History from 'lucide-react-native/icons/history';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { errorMessage } from '#/components/forms/errorMessage';
import { IconButton } from '#/components/IconButton';
import { LongList } from '#/components/lists/LongList';
import { NonIdealState, stateIcon, waitingIcon } from '#/components/NonIdealState';
import { SettingsPage } from '#/components/SettingsPage';
import { Spinner } from '#/components/Spinner';
import { useIsMobile } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { isTrulyOffline$ } from '#/library/session/offline';
import { useOrganization } from '#/library/user/organizationContext';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { AuditGroup } from './AuditGroup';
import { useAuditLogs } from './auditQueries';
import { type TimelineItem, toTimeline } from './model/timeline';

export const HISTORY_TITLE = 'سِجِلّ التغييرات';
/**
 * One shared array, so that `items` keeps its identity between renders while there is no data.
 */
const NONE: readonly TimelineItem[] = [];

const keyOf = ({ group }: TimelineItem) => group.key;
const renderItem = ({ item }: { item: TimelineItem }) => <AuditGroup {...item} />;

/** The history of the clinic's data, the newest change first. */
export function AuditLogsScreenBase() {
  const { organizationId } = useOrganization();
  const isOffline = useValue(isTrulyOffline$);
  const isMobile = useIsMobile();
  // Read here once, so that not every row suspends for it.
  useToothNumberingSystem();
  const {
    data,
    error,
    isLoading,
    isFetching,
    isFetchingNextPage,
    isFetchNextPageError,
    hasNextPage,
    fetchNextPage,
    refetch,
  } = useAuditLogs();
  // With `cancelRefetch: false` a call leaves a request that is already running alone. Triggers
  // that coincide, such as opening and focusing the screen, therefore cause one request and not
  // several.
  const reload = useCallback(() => void refetch({ cancelRefetch: false }), [refetch]);
  useFocusEffect(reload);
  const { pendingUploadCount, connected } = useSystemStatus();
  useReloadAfterUpload({ pendingUploadCount, isFetching, reload });
  // The query stays disabled for a screen that was opened offline, so nothing but an explicit
  // refetch can load it. This turns true when the connection is back, and false again once data
  // has arrived.
  const isStillAwaited = !data && connected && !isOffline;
  useEffect(() => {
    // A history that was opened offline loads as soon as the server can be reached.
    if (isStillAwaited) reload();
  }, [isStillAwaited, reload]);

  // Hands the previous result to the next `toTimeline` run. It is a ref because storing it must
  // not cause another render.
  const former = useRef(NONE);
  const items = useMemo(() => (data ? toTimeline(data.pages, hasNextPage, former.current) : NONE), [data, hasNextPage]);
  former.current = items;
  // A fetched page may add no item, as when all of it belongs to one import: then the next one is fetched, too.
  const [lengthToExceed, setLengthToExceed] = useState(0);
  // With 40 items and `lengthToExceed` at 40, pages are fetched until there are at least 41 items
  // or no page is left. It starts at 0, so an empty first page also leads to the next. A failed
  // page ends the chain, which would otherwise request it over and over.
  const isMoreDue = items.length <= lengthToExceed && hasNextPage && !isFetching && !isFetchNextPageError;
  // The page count, not a boolean: it differs after each added page, so the effect runs again even
  // if two renders in a row both find more due.
  const dueAfterPage = isMoreDue ? data?.pages.length : undefined;
  useEffect(() => {
    if (dueAfterPage) void fetchNextPage();
  }, [dueAfterPage, fetchNextPage]);
  const showMore = () => {
    setLengthToExceed(items.length);
    // After a failed page `isMoreDue` stays false, so reaching the end again has to retry
    // directly.
    if (isFetchNextPageError && !isFetching) void fetchNextPage();
  };

  const renderBody = () => {
    // Being offline or failing to reload replaces the body only if nothing was loaded; otherwise
    // the list stays.
    if (isOffline && !data) {
      return (
        <State
          icon={stateIcon(WifiOff)}
          title="غير متاح بدون اتصال"
          subtitle="يجب الاتصال بالإنترنت لعرض سِجِلّ التغييرات"
        />
      );
    }
    if (error && !data) {
      return (
        <State
          icon={stateIcon(CircleAlert)}
          title="حدث خطأ"
          subtitle={errorMessage(error, 'فشل تحميل سِجِلّ التغييرات')}
          action={{ label: 'إعادة المحاولة', onPress: reload }}
        />
      );
    }
    if (items.length === 0) {
      // An empty list means an empty history only when data is there and no page is left. `!data`
      // is checked as well, because `isLoading` is false for a disabled query that isn't fetching.
      return isLoading || hasNextPage || !data ? (
        <State icon={waitingIcon} title="جاري التحميل..." subtitle="جاري تحميل سِجِلّ التغييرات..." />
      ) : (
        <State icon={stateIcon(History)} title="لا توجد سجلات" subtitle="لم يتم تسجيل أي أحداث بعد" />
      );
    }
    return (
      <LongList
        testID="audit-log-list"
        placeKey={`history:${organizationId}`}
        listKey="history"
        rows={items}
        keyOf={keyOf}
        renderItem={renderItem}
        onEndReached={showMore}
        onEndReachedThreshold={0.5}
        onRefresh={reload}
        isRefreshing={isLoading}
        footer={
          isFetchingNextPage && (
            <View className="items-center py-4">
              <Spinner />
            </View>
          )
        }
      />
    );
  };

  return (
    <SettingsPage
      title={HISTORY_TITLE}
      useScrollView={false}
      headerRight={
        isMobile
          ? undefined
          : () => (
              <IconButton
                icon={RefreshCw}
                label="تحديث"
                look="outline"
                disabled={isLoading || isOffline}
                onPress={reload}
                testID="reload-history"
              />
            )
      }
    >
      {renderBody()}
    </SettingsPage>
  );
}

const State = (props: Parameters<typeof NonIdealState>[0]): ReactNode => (
  <View className="flex-1 items-center justify-center px-6">
    <NonIdealState {...props} />
  </View>
);

type Upload = { pendingUploadCount: number; isFetching: boolean; reload: () => void };

/** Reloads the history once this device has uploaded all its changes, which then are part of it. */
const useReloadAfterUpload = ({ pendingUploadCount, isFetching, reload }: Upload) => {
  // Remembers that there was something to upload. Counts of 2, 1, 0 lead to one reload, while a
  // count that is 0 from the start leads to none.
  const wasPending = useRef(false);
  useEffect(() => {
    if (pendingUploadCount > 0) wasPending.current = true;
    // Not while a request is running: the server may have answered it before the upload.
    else if (wasPending.current && !isFetching) {
      // Cleared before reloading, so that the change of `isFetching` which follows doesn't start
      // another reload.
      wasPending.current = false;
      reload();
    }
  }, [pendingUploadCount, isFetching, reload]);
};
