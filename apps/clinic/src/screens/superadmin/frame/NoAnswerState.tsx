import CloudOff from 'lucide-react-native/icons/cloud-off';
import { View } from 'react-native';
import { errorMessage } from '#/components/forms/errorMessage';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';

const icon = stateIcon(CloudOff);

type Query = { error: unknown; fetchStatus: string; refetch: () => unknown };

type Answer = { data: unknown; isPlaceholderData: boolean; isError: boolean; fetchStatus: string };

/**
 * Whether a query has no data of its own and isn't loading any: it has failed, or there is no connection. Placeholder
 * data from another query doesn't count, since it would stay.
 */
export const isUnansweredQuery = ({ data, isPlaceholderData, isError, fetchStatus }: Answer) =>
  (data === undefined || isPlaceholderData) && (isError || fetchStatus === 'paused');

/** Replaces content that could not be loaded. */
export const NoAnswerState = ({ query: { error, fetchStatus, refetch }, title }: { query: Query; title: string }) => (
  <View className="flex-1 items-center justify-center p-6">
    {fetchStatus === 'paused' ? (
      <NonIdealState
        variant="compact"
        icon={icon}
        title="لا يوجد اتصال"
        subtitle="يظهر المحتوى هنا عند عودة الاتصال."
      />
    ) : (
      <NonIdealState
        variant="compact"
        icon={icon}
        title={title}
        subtitle={errorMessage(error, 'حدث خطأ في الخادم.')}
        action={{ label: 'إعادة المحاولة', variant: 'outline', onPress: () => void refetch() }}
      />
    )}
  </View>
);
