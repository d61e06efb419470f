/*
 * Draws one group of audit entries as a dot on a rail with its text beside it. The dot's colour
 * comes from the intents of all the group's rows. A lone row without a payment is written as a
 * full sentence with its actor; otherwise a header comes first and the rows follow below it,
 * except for a wallet transfer, where the header says it all. Error boundaries stand at two
 * levels: a row that fails is replaced by its summary, and a failure elsewhere in the content
 * replaces the group's text.
 */
import type { AuditLogRow } from '@quorvelane/domain/auditEntries';
import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { ErrorBoundary } from '#/components/boundaries/ErrorBoundary';
import { useDrawnCount } from '#/components/lists/useDrawnCount';
import { useKeptState } from '#/components/lists/useKeptState';
import { StartRail } from '#/components/StartRail';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { sayCount } from '#/utils/sayCount';
import { AuditRow } from './AuditRow';
import { getAuditLogSummary, isAuditMetadataV2 } from './labels/auditRows';
import { type ChangeIntent, changeIntent } from './model/changes';
import { type AuditRowGroup, isJoining } from './model/groups';
import type { TimelineItem } from './model/timeline';
import { isWalletTransferGroup, useGroupHeader } from './sentences/groupHeader';
import { LegacyActorByline } from './sentences/LegacyActorByline';

/** How many changes a group shows at first: an import may have hundreds. */
const ROWS_AT_ONCE = 20;
/**
 * The forms complete both `عرض …` and `إضافةً إلى …`, hence the oblique dual `تغييرين`. A new
 * sentence around them must call for the same case.
 */
const CHANGES = {
  one: 'تغيير واحد آخر',
  two: 'تغييرين آخرين',
  few: 'تغييرات أخرى',
  many: 'تغييرًا آخر',
  other: 'تغيير آخر',
};

/**
 * `restorative` and `additive` look the same but remain separate intents, because they rank
 * differently in `intentOfGroup`.
 */
const dots: Record<ChangeIntent, string> = {
  destructive: 'bg-error-600',
  restorative: 'bg-success-600',
  additive: 'bg-success-600',
  edit: 'bg-info-600',
};

const intentOf = ({ table_name, operation, metadata }: AuditLogRow): ChangeIntent => {
  // Metadata in another format yields neither diff nor snapshot, so the intent then rests on the
  // operation alone.
  const { diff, snapshot } = isAuditMetadataV2(metadata) ? metadata : {};
  // An override without a recorded effect is judged like a row of any other table. With one,
  // inserting `deny` or deleting another effect is destructive, while deleting `deny` or inserting
  // another effect is restorative.
  if (table_name !== 'permission_overrides' || !snapshot?.effect) return changeIntent(operation, diff);
  // Inserting a denial takes a permission away; deleting that row restores it.
  return (snapshot.effect === 'deny') === (operation === 'DELETE') ? 'restorative' : 'destructive';
};

/** The colour of the whole group: if any of its changes removes something, that one decides. */
const intentOfGroup = ({ rows }: AuditRowGroup): ChangeIntent => {
  const intents = rows.map(intentOf);
  // The order of this list is the ranking, since `find` stops at the first intent that is present.
  // Additive plus restorative gives `restorative`; additive plus edit finds nothing here and ends
  // as `edit`, as does an empty group.
  const strongest = (['destructive', 'restorative'] as const).find((intent) => intents.includes(intent));
  return strongest ?? (intents.length > 0 && intents.every((intent) => intent === 'additive') ? 'additive' : 'edit');
};

/** The changes of one write, at their place on the timeline. */
export const AuditGroup = memo(function AuditGroup({ group, isFirst, isLast }: TimelineItem) {
  const intent = intentOfGroup(group);
  return (
    <View testID={`audit-group-${group.key}`} className="flex-row gap-2.5 ps-4 pe-4">
      <View className="w-3 items-center">
        <View
          testID={isFirst ? undefined : 'audit-rail-above'}
          className={mergeClasses('h-4 w-px', !isFirst && 'bg-outline-300')}
        />
        <View testID={`audit-dot-${intent}`} className={mergeClasses('size-2.5 rounded-full', dots[intent])} />
        {!isLast && <View testID="audit-rail-below" className="w-px flex-1 bg-outline-300" />}
      </View>
      <View className="min-w-0 flex-1 gap-1 border-outline-100 border-b py-2.5">
        {/* An entry that can't be rendered must not take the others with it. */}
        <ErrorBoundary subject={group.key} renderFailure={() => <PlainSummary group={group} />}>
          <GroupContent group={group} />
        </ErrorBoundary>
      </View>
    </View>
  );
});

function GroupContent({ group }: { group: AuditRowGroup }) {
  const { rows, payment, performedByUserName } = group;
  const { header, relative } = useGroupHeader(group, rows);
  // A payment makes even a single row count as several, so that the header is shown and the row
  // stands below it.
  const isSeveral = rows.length > 1 || payment !== undefined;
  // Undefined for a group without rows, in which case only the time is shown.
  const [first] = rows;
  return (
    <>
      {isSeveral ? header : first && <AuditRow row={first} actorName={performedByUserName || undefined} />}
      <Text className="text-typography-500 text-xs">{relative}</Text>
      {isSeveral && !isWalletTransferGroup(group) && <Rows group={group} />}
    </>
  );
}

function Rows({ group: { key, rows: all, payment, passedOver = 0 } }: { group: AuditRowGroup }) {
  // Who joined is the headline: below it stand the rights that came with the invitation.
  const rows = all.filter((row) => !isJoining(row));
  const { numberFormatter } = useLocale();
  // Kept under the group's key, so each group remembers separately whether it was expanded.
  const [isWhole, setIsWhole] = useKeptState(`history:${key}:whole`, false);
  // With 45 rows the target is 20 until the button is pressed, and 45 afterwards.
  const drawnCount = useDrawnCount(isWhole ? rows.length : Math.min(rows.length, ROWS_AT_ONCE), ROWS_AT_ONCE);
  // Zero or negative when everything fits: 5 rows give -15. With 45 rows it is 25, the number on
  // the button. The line about `passedOver` waits until that button is gone, so the two counts
  // never stand together.
  const hiddenCount = rows.length - ROWS_AT_ONCE;
  const say = (count: number) => sayCount(count, CHANGES, numberFormatter.format);
  return (
    <StartRail className="gap-1.5 ps-3.5 pt-0.5">
      {rows.slice(0, drawnCount).map((row) => (
        <ErrorBoundary key={row.id} renderFailure={() => <Summary row={row} />}>
          <AuditRow row={row} payment={payment} />
        </ErrorBoundary>
      ))}
      {hiddenCount > 0 && !isWhole && (
        <Button variant="link" size="xs" className="self-start px-0" onPress={() => setIsWhole(true)}>
          <ButtonText>{`عرض ${say(hiddenCount)}`}</ButtonText>
        </Button>
      )}
      {passedOver > 0 && (isWhole || hiddenCount <= 0) && (
        <Text className="text-sm text-typography-500">{`إضافةً إلى ${say(passedOver)}`}</Text>
      )}
    </StartRail>
  );
}

/**
 * The fallback of both error boundaries. It reads only the operation and the table name, so
 * metadata that broke a sentence can't break this too.
 */
const Summary = ({ row: { operation, table_name } }: { row: AuditLogRow }): ReactNode => (
  <Text className="text-base">{getAuditLogSummary(operation, table_name)}</Text>
);

/** Says at least what was changed, and by whom, without the code that failed to write the sentence. */
const PlainSummary = ({ group: { rows, performedByUserName } }: { group: AuditRowGroup }) => (
  <>
    {rows[0] && <Summary row={rows[0]} />}
    {performedByUserName && typeof performedByUserName === 'string' ? (
      <LegacyActorByline actorName={performedByUserName} />
    ) : null}
  </>
);
