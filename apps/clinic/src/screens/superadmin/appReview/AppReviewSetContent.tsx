/*
 * Lays out the content of one loaded set: an alert if something went wrong, the revealed passwords
 * beside the overview, and then a body that depends on the status. The alert and the body are
 * chosen separately from the same fields, `stale`, `status` and `revokedAt`, so a change to one
 * choice has to be checked against the other.
 */
import type { AppReviewSet } from '@quorvelane/superadmin-db/appReview';
import { isFinalStatus } from '@quorvelane/superadmin-db/consoleJobs';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Trash from 'lucide-react-native/icons/trash-2';
import { ScrollView, View } from 'react-native';
import { LoadingState } from '#/components/LoadingState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { NoticeBox } from '#/components/NoticeBox';
import type { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { APP_REVIEW_COPY } from './appReviewTexts';
import { Overview } from './Overview';
import { RevealedPasswords } from './RevealedPasswordsSection';
import { useRevealedPasswords } from './revealedPasswords';
import { SlotSection } from './SlotSection';

const copy = APP_REVIEW_COPY.set;
const gone = stateIcon(Trash);

/**
 * `stale` is tested first and wins over any status. A failed set with `revokedAt` failed while it
 * was being deleted, so it gets the cleanup texts; without `revokedAt` it gets the general failure
 * texts. Other sets have no trouble and give undefined.
 */
const troubleOf = ({ stale, status, revokedAt }: AppReviewSet) => {
  if (stale) return [copy.staleTitle, copy.staleSubtitle];
  if (status !== 'failed') return undefined;
  return revokedAt
    ? [copy.cleanupIncompleteTitle, copy.cleanupIncompleteSubtitle]
    : [copy.failedTitle, copy.failedSubtitle];
};

type Props = {
  set: AppReviewSet;
  canManage: boolean;
  refresh: Pick<ReturnType<typeof useSuperadminRefresh>, 'refreshControl'>;
};

export function AppReviewSetContent({ set, canManage, refresh }: Props) {
  // A pair of title and subtitle, or undefined. With title A, subtitle B and error E the alert
  // reads "A. B (E)"; without an error it ends after B.
  const trouble = troubleOf(set);
  // The wrapper is left out when there are no passwords, so that the overview takes the whole
  // width.
  const hasPasswords = useRevealedPasswords(set.id).size > 0;
  return (
    <ScrollView refreshControl={refresh.refreshControl} contentContainerClassName="grow gap-3 p-4 pt-0 pb-10">
      {trouble && (
        <NoticeBox tone="error" icon={CircleAlert} testID="app-review-set-alert">
          {[trouble.join('. '), set.error && `(${set.error})`].filter(Boolean).join(' ')}
        </NoticeBox>
      )}
      <View className="gap-3 md:flex-row md:items-start">
        {hasPasswords && (
          <View className="md:min-w-0 md:flex-1">
            <RevealedPasswords set={set} />
          </View>
        )}
        <View className="md:min-w-0 md:flex-1">
          <Overview set={set} />
        </View>
      </View>
      <Body set={set} canManage={canManage} />
    </ScrollView>
  );
}

function Body({ set, canManage }: Omit<Props, 'refresh'>) {
  const { status, stale, revokedAt, slots } = set;
  if (status === 'cleaned') {
    return (
      <View className="grow items-center justify-center p-6">
        <NonIdealState variant="compact" icon={gone} title={copy.revokedTitle} subtitle={copy.revokedSubtitle} />
      </View>
    );
  }
  // Slots appear only while the set is usable: finished, and without a revocation begun.
  if (status === 'succeeded' && !revokedAt) {
    return slots.map((slot) => <SlotSection key={slot.slot} set={set} slot={slot} canManage={canManage} />);
  }
  // The alert above already explains a stale or failed set, and a loading state would promise
  // progress that is not coming.
  if (stale || isFinalStatus(status)) return null;
  return <LoadingState subtitle={status === 'cleaning_up' ? copy.cleaningUpTitle : copy.generating} />;
}
