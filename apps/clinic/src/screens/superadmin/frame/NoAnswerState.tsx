import CloudOff from 'lucide-react-native/icons/cloud-off';
import { View } from 'react-native';
import { errorMessage } from '#/components/forms/errorMessage';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';

const icon = stateIcon(CloudOff);

type Query = { error: unknown; fetchStatus: string; refetch: () => unknown };

type Answer = { data: unknown; isPlaceholderData: boolean; isError: boolean; fetchStatus: string };

/**
 * Whether a query has nothing of its own to show and waits for no answer: it has failed, or there is no connection. The
 * answer to another question, shown meanwhile, would stay then.
 */
export const isUnansweredQuery = ({ data, isPlaceholderData, isError, fetchStatus }: Answer) =>
  (data === undefined || isPlaceholderData) && (isError || fetchStatus === 'paused');

/** Stands in place of what the server did not answer. */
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
