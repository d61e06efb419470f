import type { AppReviewSet } from '@quorvelane/superadmin-db/appReview';
import Store from 'lucide-react-native/icons/store';
import { View } from 'react-native';
import { FabSlot } from '../../../components/floating/FabSlot';
import { LoadingState } from '../../../components/LoadingState';
import { LongList } from '../../../components/lists/LongList';
import { NonIdealState, stateIcon } from '../../../components/NonIdealState';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import type { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { AppReviewSetRow } from './AppReviewSetRow';
import { useAppReviewSets } from './appReviewData';
import { APP_REVIEW_COPY } from './appReviewTexts';

const store = stateIcon(Store);
const NAME = 'app-review-sets';
const { add, emptyTitle, emptySubtitle } = APP_REVIEW_COPY.list;
const keyOf = ({ id }: AppReviewSet) => id;
const renderItem = ({ item, index }: { item: AppReviewSet; index: number }) => (
  <AppReviewSetRow set={item} variant={index % 2 ? 'odd' : 'even'} />
);

type Props = {
  canCreate: boolean;
  openCreate: () => void;
  refresh: Pick<ReturnType<typeof useSuperadminRefresh>, 'onRefresh' | 'isRefreshing'>;
};

export const AppReviewSetList = (props: Props) => (
  <View className="min-h-0 flex-1">
    <Sets {...props} />
    <FabSlot />
  </View>
);

function Sets({ canCreate, openCreate, refresh: { onRefresh, isRefreshing } }: Props) {
  const query = useAppReviewSets();
  if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر تحميل المجموعات" />;
  if (!query.data) return <LoadingState />;
  if (query.data.length === 0) {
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
  return (
    <LongList
      placeKey={NAME}
      listKey={NAME}
      rows={query.data}
      keyOf={keyOf}
      renderItem={renderItem}
      onRefresh={onRefresh}
      isRefreshing={isRefreshing}
    />
  );
}
