/*
 * Renders one set as a row that leads to the set's page. The main line carries the label, store
 * and status; the line below joins the creation time, the number of slots, the markets and, for a
 * succeeded set, the last sign-in.
 */
import type { AppReviewSet } from '@quorvelane/superadmin-db/appReview';
import Store from 'lucide-react-native/icons/store';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { IconTile } from '#/components/IconTile';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { useShortDate } from '#/library/locale/useShortDate';
import { superadminPaths } from '../frame/superadminPaths';
import { labelOf } from '../labelOf';
import { AppReviewStatusBadge } from './AppReviewStatusBadge';
import { APP_REVIEW_COPY, marketNames, STORE_LABELS } from './appReviewTexts';

const { slots, lastSignIn, neverSignedIn } = APP_REVIEW_COPY.list;

/**
 * Finds the latest sign-in among all personas of all slots. `?? []` drops personas who never
 * signed in, because `flatMap` flattens an empty array to nothing. Times are compared as parsed
 * dates, not as text. With 10:00, null and 12:00 of one day the result is 12:00; with no sign-in
 * at all it is null.
 */
const lastSignInOf = (set: AppReviewSet) =>
  set.slots
    .flatMap(({ personas }) => personas.flatMap(({ lastSignInAt }) => lastSignInAt ?? []))
    .reduce<string | null>((latest, time) => (latest && Date.parse(latest) > Date.parse(time) ? latest : time), null);

/** A set in the list, with its store, status and last sign-in. */
export function AppReviewSetRow({ set, variant }: { set: AppReviewSet; variant?: 'odd' | 'even' }) {
  const { id, tag, label, store, status, createdAt, slotCount, markets } = set;
  const shortDate = useShortDate();
  const { formatNumber } = useNumberFormat();
  const write = (time: string) => shortDate(time, { withTime: true });
  const seen = lastSignInOf(set);
  // Sets that have not succeeded give `false` in the last place, which `filter(Boolean)` removes
  // before the join, so that no stray dot remains.
  const summary = [
    write(createdAt),
    slots(formatNumber(slotCount)),
    marketNames(markets),
    status === 'succeeded' && (seen ? lastSignIn(write(seen)) : neverSignedIn),
  ];
  return (
    <ListDetailItem
      testID={`app-review-set-row-${tag}`}
      variant={variant}
      href={superadminPaths.appReviewSet(id)}
      push
      navigates
      media={<IconTile icon={Store} />}
      wrapMainWithText={false}
      main={
        <View className="flex-row flex-wrap items-center gap-x-2 gap-y-1">
          <Text className="font-semibold">{label}</Text>
          <Badge tone="neutral">{labelOf(STORE_LABELS, store)}</Badge>
          <AppReviewStatusBadge status={status} />
        </View>
      }
      sub={<Text className="text-typography-500 text-xs">{summary.filter(Boolean).join(' · ')}</Text>}
    />
  );
}
