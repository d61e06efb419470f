import { type ComponentProps, useCallback, useMemo } from 'react';
import { View } from 'react-native';
import { PageList } from '../../../components/lists/PageList';
import { useLocale } from '../../../library/locale/LocaleProvider';
import type { TransactionListRow } from '../list/TransactionListRow';
import { DayHeading } from './DayHeading';
import type { DaySums } from './daySum';
import { TransactionListItem } from './TransactionListItem';
import { buildTransactionListItems, type TransactionListEntry } from './transactionListItems';

type ListProps = Pick<
  ComponentProps<typeof PageList>,
  'toolbar' | 'ListHeaderComponent' | 'ListEmptyComponent' | 'placeKey' | 'listKey' | 'onEndReached' | 'testID'
>;

type Props = ListProps & {
  rows: readonly TransactionListRow[];
  /** Whether they are in the order of their days, and stand under them. Else each says its date. */
  isByDay: boolean;
  searchTerm?: string;
  /** What the page has told already. */
  known?: 'patient' | 'treatment';
  daySums?: DaySums;
  /** Opens a row's form. */
  onEdit?: (row: TransactionListRow) => void;
  /** Whether it has one. The rights are asked here. */
  canEdit?: (row: TransactionListRow) => boolean;
};

const isHeading = ({ type }: TransactionListEntry) => type === 'header';
const typeOf = ({ type }: TransactionListEntry) => (type === 'header' ? 'sectionHeader' : type);
const keyOf = ({ key }: TransactionListEntry) => key;

/** A list of the clinic's money. */
export function TransactionListContent({ rows, isByDay, searchTerm = '', known, daySums, ...list }: Props) {
  const { timeZone } = useLocale();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the days begin at this zone's midnight
  const entries = useMemo(() => buildTransactionListItems(rows, isByDay), [rows, isByDay, timeZone]);
  const renderItem = useCallback(
    ({ item: entry }: { item: TransactionListEntry }) => {
      if (entry.type === 'header') {
        return <DayHeading day={entry.day} sum={entry.day === null ? undefined : daySums?.get(entry.day)} />;
      }
      const shown = entry.type === 'item' ? [entry.item] : entry.group.rows;
      return (
        <View className={entry.isOdd ? 'bg-background-50' : undefined}>
          {shown.map((row) => (
            <TransactionListItem key={row.id} row={row} known={known} searchTerm={searchTerm} />
          ))}
        </View>
      );
    },
    [daySums, known, searchTerm],
  );
  return (
    <PageList
      {...list}
      rows={entries}
      keyOf={keyOf}
      renderItem={renderItem}
      getItemType={typeOf}
      isHeading={isByDay ? isHeading : undefined}
      estimatedItemSize={56}
    />
  );
}
