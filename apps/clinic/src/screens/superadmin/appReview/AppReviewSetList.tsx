/*
 * Lists the sets, or shows in their place why there is no list: no answer from the server, still
 * loading, or none created yet. The inner component holds the query, while the outer one adds the
 * slot for the floating button beside it, outside the scrolling area, so that the slot is there in
 * each of these states.
 */
import Store from 'lucide-react-native/icons/store';
import { ScrollView, View } from 'react-native';
import { FabPlaceholder } from '#/components/floating/FabPlaceholder';
import { FabSlot } from '#/components/floating/FabSlot';
import { LoadingState } from '#/components/LoadingState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import type { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { AppReviewSetRow } from './AppReviewSetRow';
import { useAppReviewSets } from './appReviewData';
import { APP_REVIEW_COPY } from './appReviewTexts';

const store = stateIcon(Store);
const { add, emptyTitle, emptySubtitle } = APP_REVIEW_COPY.list;

type Props = {
  canCreate: boolean;
  openCreate: () => void;
  refresh: Pick<ReturnType<typeof useSuperadminRefresh>, 'refreshControl'>;
};

export const AppReviewSetList = (props: Props) => (
  <View className="min-h-0 flex-1">
    <Sets {...props} />
    <FabSlot />
  </View>
);

function Sets({ canCreate, openCreate, refresh }: Props) {
  const query = useAppReviewSets();
  // This test comes before the one for missing data, since a query that got no answer has no data
  // to show either and would otherwise look as if it were loading.
  if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر تحميل المجموعات" />;
  if (!query.data) return <LoadingState />;
  if (query.data.length === 0) {
    // The button to add a set is offered only to those who may create one; others see the same
    // texts without it.
    return (
      <View className="flex-1 items-center justify-center p-6">
        <NonIdealState
          icon={store}
          title={emptyTitle}
          subtitle={emptySubtitle}
          action={canCreate ? { label: add, onPress: openCreate } : undefined}
        />
      </View>
    );
  }
  // Rows alternate by position, starting with "even" at index 0, so a row's shade can change when
  // a set is added or removed.
  return (
    <ScrollView refreshControl={refresh.refreshControl}>
      {query.data.map((set, index) => (
        <AppReviewSetRow key={set.id} set={set} variant={index % 2 ? 'odd' : 'even'} />
      ))}
      <FabPlaceholder />
    </ScrollView>
  );
}
