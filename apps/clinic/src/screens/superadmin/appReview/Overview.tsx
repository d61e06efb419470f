/*
 * Shows the facts of a set as labelled rows: its status, with progress while work is under way,
 * and the values it was created with. Dates follow two rules: the creation time is a moment and is
 * written with its time, whereas the anchor date is a calendar day and is written without one. The
 * tag and the seed use `CodeText`, which keeps them running from left to right.
 */
import type { AppReviewSet } from '@quorvelane/superadmin-db/appReview';
import { isFinalStatus } from '@quorvelane/superadmin-db/consoleJobs';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { RowGroup } from '#/components/RowGroup';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { labelOf } from '../labelOf';
import { Field } from '../users/UserFacts';
import { AppReviewStatusBadge } from './AppReviewStatusBadge';
import { APP_REVIEW_COPY, marketNames, STAGE_LABELS, STORE_LABELS } from './appReviewTexts';
import { CodeText } from './CodeText';

const copy = APP_REVIEW_COPY.set;

/**
 * A string is wrapped in the common text style, aligned to the end. Any other node is placed as it
 * is, so it has to bring its own style, as the tag and the badge do.
 */
export const OverviewRow = ({ label, value, testID }: { label: string; value: ReactNode; testID?: string }) => (
  <View testID={testID}>
    <Field
      label={label}
      value={
        typeof value === 'string' ? <Text className="min-w-0 shrink text-end font-medium text-sm">{value}</Text> : value
      }
    />
  </View>
);

/** A set's status, and the values that it was created with. */
export function Overview({ set }: { set: AppReviewSet }) {
  const { locale } = useLocale();
  const shortDate = useShortDate();
  const { formatNumber } = useNumberFormat();
  // `anchorDate` is a plain date: in UTC it stays the same day for every reader.
  const day = new Intl.DateTimeFormat(locale, { dateStyle: 'long', timeZone: 'UTC' }).format(new Date(set.anchorDate));
  // Progress needs both a status that is not final and a known stage, so a finished set does not
  // show what is left of its last progress. The row for the creator is left out if none is
  // recorded.
  return (
    <RowGroup title={copy.overview} testID="app-review-overview">
      <OverviewRow
        label={copy.status}
        value={
          <View className="items-end gap-1">
            <AppReviewStatusBadge status={set.status} />
            {!isFinalStatus(set.status) && set.progress?.stage && <Progress progress={set.progress} />}
          </View>
        }
      />
      <OverviewRow label={copy.store} value={labelOf(STORE_LABELS, set.store)} />
      <OverviewRow label={copy.created} value={shortDate(set.createdAt, { withTime: true })} />
      {set.requestedBy && <OverviewRow label={copy.createdBy} value={set.requestedBy} />}
      <OverviewRow label={copy.markets} value={marketNames(set.markets)} />
      <OverviewRow label={copy.tag} value={<CodeText testID="app-review-overview-tag">{set.tag}</CodeText>} />
      <OverviewRow label={copy.seed} value={<CodeText>{set.seed}</CodeText>} />
      <OverviewRow label={copy.anchorDate} value={day} />
      <OverviewRow label={copy.specVersion} value={formatNumber(set.specVersion)} />
    </RowGroup>
  );
}

/**
 * The caller checks that there is a stage before it renders this.
 */
function Progress({ progress }: { progress: NonNullable<AppReviewSet['progress']> }) {
  const { formatNumber } = useNumberFormat();
  // Counts that are absent are written as 0. With `done` 3 and `total` 12 the text after the stage
  // reads "3 من 12"; with neither it reads "0 من 0".
  const { stage, done = 0, total = 0 } = progress;
  return (
    <Text className="text-typography-500 text-xs">
      {`${labelOf(STAGE_LABELS, stage)} — ${formatNumber(done)} من ${formatNumber(total)}`}
    </Text>
  );
}
