/*
 * Shows the signup reviews one status at a time, and opens the card of the row that is pressed.
 * The chosen status and the selected row are held at the top: the tabs change the first, which
 * selects the query of the list, and a row's press sets the second, which mounts the card. Closing
 * the card clears the selection and unmounts it.
 */
import { REVIEW_STATUSES, type ReviewStatus, type SignupReviewRow } from '@quorvelane/superadmin-db/signUpReviews';
import History from 'lucide-react-native/icons/history';
import UserCheck from 'lucide-react-native/icons/user-check';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { LoadingState } from '#/components/LoadingState';
import { LongList } from '#/components/lists/LongList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { radioKeys, radioTabIndex } from '#/components/radioKeys';
import { mergeClasses } from '#/utils/mergeClasses';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import type { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { ReviewCardLayer } from './ReviewCardLayer';
import { ReviewRow } from './ReviewRow';
import { useSignupReviewQueue } from './reviewData';
import { accountName, REVIEW_STATUS_LABELS } from './reviewTexts';

const nobodyWaits = stateIcon(UserCheck);
const noDecisions = stateIcon(History);
/**
 * Kept outside the component, like the two icons above, so that it is the same function on every
 * render.
 */
const keyOf = ({ id }: SignupReviewRow) => id;

/**
 * The two fields that are spread into the list, so that pulling it down uses the same refresh as
 * the screen's frame.
 */
type Refresh = Pick<ReturnType<typeof useSuperadminRefresh>, 'onRefresh' | 'isRefreshing'>;

export function QueueContent({ refresh }: { refresh: Refresh }) {
  const [status, setStatus] = useState<ReviewStatus>('pending');
  // Holds the row itself and not its place in the list, so the card stays open with its title even
  // if a refetch drops that row, for instance after a colleague's decision.
  const [selected, setSelected] = useState<SignupReviewRow>();
  return (
    <View className="min-h-0 flex-1">
      <StatusTabs current={status} onChange={setStatus} />
      <Queue status={status} refresh={refresh} onSelect={setSelected} />
      {selected && (
        <ReviewCardLayer
          userId={selected.userId}
          title={accountName(selected, 'حساب')}
          isOpen
          onClose={() => setSelected(undefined)}
        />
      )}
    </View>
  );
}

type TabsProps = { current: ReviewStatus; onChange: (status: ReviewStatus) => void };

/**
 * Buttons that act as one radio group: the current status is announced through `aria-checked`, and
 * `radioKeys` and `radioTabIndex` supply the keyboard handling and tab stops.
 */
const StatusTabs = ({ current, onChange }: TabsProps) => (
  <View
    role="radiogroup"
    aria-label="القرار"
    className="flex-row flex-wrap gap-2 border-outline-200 border-b px-4 pb-3"
    {...radioKeys()}
  >
    {REVIEW_STATUSES.map((status) => {
      const isCurrent = status === current;
      return (
        <Button
          key={status}
          size="xs"
          variant={isCurrent ? 'solid' : 'outline'}
          action="secondary"
          role="radio"
          aria-checked={isCurrent}
          tabIndex={radioTabIndex(isCurrent, false, true)}
          onPress={() => onChange(status)}
          className={mergeClasses(
            'rounded-full px-3',
            isCurrent && 'bg-info-600 active:bg-info-700 web:hover:bg-info-700',
          )}
          testID={`signup-review-tab-${status}`}
        >
          <ButtonText>{REVIEW_STATUS_LABELS[status]}</ButtonText>
        </Button>
      );
    })}
  </View>
);

type QueueProps = { status: ReviewStatus; refresh: Refresh; onSelect: (row: SignupReviewRow) => void };

function Queue({ status, refresh, onSelect }: QueueProps) {
  const query = useSignupReviewQueue(status, true);
  // `onSelect` is a state setter, which React keeps stable, so this callback also stays the same
  // between renders. Rows at index 0, 2, 4 are even and the others odd.
  const renderItem = useCallback(
    ({ item, index }: { item: SignupReviewRow; index: number }) => (
      <ReviewRow row={item} variant={index % 2 ? 'odd' : 'even'} onSelect={onSelect} />
    ),
    [onSelect],
  );
  const rows = query.data?.data;
  // The order of these checks matters. An unanswered query is caught first, so that when offline
  // the rows of the previous tab don't pass for those of the chosen one.
  if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر عرض الحسابات" />;
  // An empty placeholder says nothing about this tab. If the pending list had 0 rows and the
  // operator goes to the banned one, that 0 belongs to the pending list, so loading is shown until
  // the real answer comes.
  if (!rows || (rows.length === 0 && query.isPlaceholderData)) return <LoadingState />;
  // Reached only with an answer for this very status, so the text can say that there is nothing.
  if (rows.length === 0) {
    return (
      <View className="flex-1 items-center justify-center p-6">
        {status === 'pending' ? (
          <NonIdealState
            icon={nobodyWaits}
            title="لا توجد حسابات بانتظار المراجعة"
            subtitle="يظهر هنا كل حساب جديد رجّح النظام أنه غير حقيقي"
          />
        ) : (
          <NonIdealState
            icon={noDecisions}
            title="لا توجد قرارات سابقة"
            subtitle="ستظهر هنا القرارات التي اتُّخذت على الحسابات المُبلّغ عنها"
          />
        )}
      </View>
    );
  }
  return (
    // Rows of the previous tab are faded until the new ones are loaded.
    <View className={query.isPlaceholderData ? 'min-h-0 flex-1 opacity-50' : 'min-h-0 flex-1'}>
      <LongList
        placeKey="signup-reviews"
        listKey={status}
        rows={rows}
        keyOf={keyOf}
        renderItem={renderItem}
        {...refresh}
        testID="signup-reviews"
      />
    </View>
  );
}
