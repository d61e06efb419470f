/*
 * Shows the history of messages in a settings card, with the total beside the title and a list
 * that loads further pages as it is scrolled. SendHistoryCard owns the query and hands it whole to
 * Sends, which decides between rows, an empty history, a failure and a spinner. Refreshing is
 * offered in one of two ways, by a button or by pulling the list, and both run the same function.
 * That function asks refetch to throw, because it otherwise resolves even when the load failed and
 * tellFailure would have nothing to report.
 */
import { useValue } from '@legendapp/state/react';
import BellRing from 'lucide-react-native/icons/bell-ring';
import MessageSquareX from 'lucide-react-native/icons/message-square-x';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { InnerList } from '#/components/lists/InnerList';
import { usePullsToRefresh } from '#/components/lists/usePullsToRefresh';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { OutlineBadge } from '#/components/OutlineBadge';
import { SettingsCard } from '#/components/SettingsCard';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { tellFailure } from '#/components/tellFailure';
import { isUnanswered } from '#/library/api/isUnanswered';
import { useLocale } from '#/library/locale/LocaleProvider';
import { isTrulyOffline$ } from '#/library/session/offline';
import { ReminderSendItem } from './ReminderSendItem';
import { type ReminderSend, useReminderSends } from './useReminderSends';

const TITLE = 'سجلّ الإرسال';
const LARGEST_HEIGHT = 320;
const keyOf = ({ id }: ReminderSend) => id;
/**
 * Defined outside the component, like keyOf, so that the list gets the same functions at each
 * render. Index 0 counts as even.
 */
const renderSend = ({ item, index }: { item: ReminderSend; index: number }) => (
  <ReminderSendItem send={item} variant={index % 2 === 0 ? 'even' : 'odd'} />
);

/** The history of messages to the clinic's patients. */
export function SendHistoryCard() {
  const sends = useReminderSends();
  const { numberFormatter } = useLocale();
  const isOffline = useValue(isTrulyOffline$);
  const isPulled = usePullsToRefresh();
  // A failed refresh keeps the rows; without a message it would look like a success.
  const refresh = () =>
    void tellFailure('SendHistoryCard', sends.refetch({ throwOnError: true }), 'تعذّر تحديث سجلّ الإرسال');
  // The server's total for the whole history, for example 384 when a single page is loaded. It is
  // 0 until the first page arrives, which hides the badge.
  const count = sends.data?.pages[0]?.totalCount ?? 0;
  return (
    <SettingsCard>
      <View className="flex-row items-center justify-between gap-3">
        <View className="min-w-0 flex-1 gap-0.5">
          <View className="flex-row items-center gap-2">
            <Text role="heading" className="font-semibold text-sm">
              {TITLE}
            </Text>
            {count > 0 && <OutlineBadge>{numberFormatter.format(count)}</OutlineBadge>}
          </View>
          <Text className="text-typography-500 text-xs">الرسائل المُرسلة إلى المرضى، وسبب تخطّي أي رسالة لم تُرسل.</Text>
        </View>
        {!isPulled && (
          <Button
            variant="outline"
            action="secondary"
            size="sm"
            isDisabled={sends.isFetching || isOffline}
            onPress={refresh}
            testID="reminder-history-refresh"
          >
            <ButtonIcon as={RefreshCw} />
            <ButtonText className="sr-only">تحديث سجلّ الإرسال</ButtonText>
          </Button>
        )}
      </View>
      <View testID="reminder-send-history">
        <Sends sends={sends} isOffline={isOffline} onPull={isPulled ? refresh : undefined} />
      </View>
    </SettingsCard>
  );
}

/**
 * onPull is left out where the card shows its button, so that the list then has no refresh of its
 * own.
 */
type Props = { sends: ReturnType<typeof useReminderSends>; isOffline: boolean; onPull?: () => void };

/**
 * The order of the checks matters: rows that were loaded once stay visible when the connection or
 * a later refresh fails, since the offline and error states are reached only without data.
 */
function Sends({ sends, isOffline, onPull }: Props) {
  const { data, error, isFetching, isFetchingNextPage, hasNextPage, refetch, fetchNextPage } = sends;
  if (!data) {
    // No button to retry here: unanswered queries are repeated once there is a connection.
    if (isOffline || isUnanswered(error)) {
      return (
        <NonIdealState
          variant="compact"
          direction="horizontal"
          icon={stateIcon(WifiOff)}
          title="غير متاح بدون اتصال"
          subtitle="يجب الاتصال بالإنترنت لعرض سجلّ الإرسال"
        />
      );
    }
    // Comes after the offline check, so a missing connection isn't reported as a failed load. A
    // retry makes sense here.
    if (error) {
      return (
        <NonIdealState
          variant="compact"
          direction="horizontal"
          icon={stateIcon(MessageSquareX)}
          title="حدث خطأ"
          subtitle="فشل تحميل سجلّ الإرسال"
          action={{ label: 'إعادة المحاولة', onPress: () => void refetch(), isLoading: isFetching }}
        />
      );
    }
    // Neither data nor an error: the first load is under way, or the query is disabled because no
    // clinic is chosen.
    return (
      <View className="items-center py-4">
        <Spinner />
      </View>
    );
  }
  const rows = data.pages.flatMap((page) => page.rows);
  if (rows.length === 0) {
    return (
      <NonIdealState
        variant="compact"
        direction="horizontal"
        icon={stateIcon(BellRing)}
        title="لم تُرسل أي رسائل بعد"
        subtitle="ستظهر هنا الرسائل المُرسلة إلى المرضى."
      />
    );
  }
  return (
    <InnerList
      label={TITLE}
      maxHeight={LARGEST_HEIGHT}
      data={rows}
      keyExtractor={keyOf}
      renderItem={renderSend}
      estimatedItemSize={56}
      className="-mx-4"
      onEndReached={() => {
        // The end can be reached again while the next page is still loading, and a second call
        // would cancel that request and start it over. hasNextPage turns false once the server
        // returns null for nextPage. Loading a page shows the spinner in the footer, not the
        // refresh indicator at the top.
        if (hasNextPage && !isFetchingNextPage) void fetchNextPage();
      }}
      onEndReachedThreshold={0.5}
      onRefresh={onPull}
      refreshing={isFetching && !isFetchingNextPage}
      ListFooterComponent={
        isFetchingNextPage ? (
          <View className="items-center py-3">
            <Spinner />
          </View>
        ) : null
      }
    />
  );
}
