/*
 * Lays out a single row of money: an icon for its direction, what it was for, facts such as wallet
 * and dates, the amount and a menu. Callers compute the texts and pass them as props; the context
 * from `useMoneyList` decides which of them are shown and where. The dates, the patient's name and
 * the creator are worked out first, then handed to one of two layouts. The wide layout has columns
 * that depend on what the page already shows. The narrow one folds date and wallet into the line
 * of details and has no place for `title` or the creator.
 */
import ArrowDownLeft from 'lucide-react-native/icons/arrow-down-left';
import ArrowLeftRight from 'lucide-react-native/icons/arrow-left-right';
import ArrowUpRight from 'lucide-react-native/icons/arrow-up-right';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { shortenMonths } from '#/library/locale/createLocaleFormatters';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { ArchivedPatientBadge } from '#/records/patients/ArchivedPatientBadge';
import { NamesakeNumber } from '#/records/patients/namesakes/NamesakeNumber';
import { getFullName } from '#/utils/getFullName';
import type { TransactionListRow } from '../list/TransactionListRow';
import { DetailsLine } from './DetailsLine';
import type { Details } from './describeTransaction';
import { useMoneyList } from './moneyList';

/**
 * The keys double as the type of the `direction` prop, so a new direction needs just an entry
 * here. `in` and `credit` share an arrow and differ in colour.
 */
const directions = {
  in: { icon: ArrowDownLeft, look: 'size-5 text-success-600' },
  out: { icon: ArrowUpRight, look: 'size-5 text-error-600' },
  credit: { icon: ArrowDownLeft, look: 'size-5 text-info-600' },
  across: { icon: ArrowLeftRight, look: 'size-5 text-typography-500' },
};

/**
 * In a narrow window `title` isn't rendered, so a caller whose row has no person to name must pass
 * something telling as `main`.
 */
type Props = {
  direction: keyof typeof directions;
  /** The kind of transaction. */
  title: string;
  /** The patient or payee; if the page already shows them, the treatment or the like. */
  main: ReactNode;
  /** Whether `main` is the name of the row's patient. */
  isPatient?: boolean;
  details: Details;
  wallet?: string;
  /** The transaction, or the first of a group, from which dates and creator are read. */
  row: TransactionListRow;
  amount: ReactNode;
  menu: ReactNode;
  isOdd: boolean;
  testID: string;
};

/**
 * A fact that may be missing: callers pass undefined for a row without a wallet instead of leaving
 * the element out, so the class with the column's width is still handed on.
 */
const Fact = ({ className, children }: { className: string; children: string | undefined }) => (
  <SensitiveText numberOfLines={1} className={`text-sm text-typography-700 ${className}`}>
    {children}
  </SensitiveText>
);

/** The layout of a row in lists of money: columns in wide windows, two lines in narrow ones. */
export function MoneyRow({
  direction,
  title,
  main,
  isPatient = false,
  details,
  wallet,
  row,
  amount,
  menu,
  isOdd,
  testID,
}: Props) {
  const { alreadyShown, searchTerm, hasColumns, hasCreators, hasDates } = useMoneyList();
  const shortDate = useShortDate();
  const { locale } = useLocale();
  // Stays falsy once the row is paid or if it has no due date, so the conditions below can test it
  // directly.
  const dueDay = !row.paid_at && row.due_at && `تستحق ${shortDate(row.due_at)}`;
  // A void promise replaces the due date with the words that it's no longer required, even where a
  // due date exists.
  const due = row.is_void_promise ? 'لم تعد مطلوبة' : dueDay;
  // Lists grouped by day turn `hasDates` off, since the heading above the row has the date
  // already.
  const day = row.paid_at && hasDates ? shortDate(row.paid_at) : undefined;
  // Plain text gets the search term highlighted; a node is placed as it is. The namesake number
  // and the archived badge depend on `isPatient`, because `row` can have a patient even where
  // `main` names a payee.
  const name = (
    <View className="min-w-0 shrink flex-row items-center gap-2">
      {typeof main === 'string' ? (
        <SearchHighlightedText
          textComponent={SensitiveText}
          text={main}
          searchTerm={searchTerm}
          numberOfLines={1}
          className="min-w-0 shrink font-medium"
        />
      ) : (
        main
      )}
      {isPatient && <NamesakeNumber number={row.patient_number} />}
      {isPatient && row.patient_archived_at && <ArchivedPatientBadge />}
    </View>
  );
  // Shown in the wide layout where the page is about a patient. There the wallet has a column of
  // its own, which leaves the place before the amount to the creator; on other pages that place
  // has the wallet.
  const creator = hasCreators
    ? getFullName({ first_name: row.created_by_first_name, last_name: row.created_by_last_name })
    : '';
  const { icon, look } = directions[direction];
  // In wide windows a transfer, or a row whose patient is known, joins name and details in one
  // flexible column; other rows split that space 3 to 2. The day wins over the due text there, as
  // both share one line. In narrow windows they are apart: the day goes into the details and the
  // due text below the amount. The wallet is appended after the caller's own `after` texts, so it
  // comes last.
  return (
    <ListDetailItem
      testID={testID}
      variant={isOdd ? 'odd' : 'even'}
      media={<Icon as={icon} className={look} />}
      wrapMainWithText={false}
      main={
        hasColumns ? (
          <View className="flex-row items-center gap-4">
            <View className="w-32">
              <Text numberOfLines={2} className="text-sm text-typography-600">
                {title}
              </Text>
              {(day || due) && (
                <Text numberOfLines={1} className="text-typography-500 text-xs">
                  {shortenMonths(day || due || '', locale)}
                </Text>
              )}
            </View>
            {alreadyShown.patient || direction === 'across' ? (
              <>
                <View className="min-w-0 flex-1 flex-row items-center">
                  {name}
                  <DetailsLine details={details} isContinued={Boolean(main)} />
                </View>
                {alreadyShown.patient && <Fact className="w-40">{wallet}</Fact>}
              </>
            ) : (
              <>
                <View className="min-w-0 flex-[3] flex-row">{name}</View>
                <View className="min-w-0 flex-[2] flex-row">
                  <DetailsLine details={details} className="text-sm text-typography-700" />
                </View>
              </>
            )}
            <View className="w-72 flex-row items-center justify-end gap-3">
              <Fact className="min-w-0 flex-1">{alreadyShown.patient ? creator : wallet}</Fact>
              {amount}
            </View>
          </View>
        ) : (
          <View className="flex-row items-center gap-3">
            <View className="min-w-0 flex-1">
              <View className="flex-row">{name}</View>
              <DetailsLine
                details={{
                  ...details,
                  date: day,
                  after: [...(details.after ?? []), ...(wallet ? [wallet] : [])],
                }}
              />
            </View>
            <View className="shrink-0 items-end">
              {amount}
              {/* Below the amount, the due date doesn't take room from the details. */}
              {due && <Text className="text-typography-500 text-xs">{due}</Text>}
            </View>
          </View>
        )
      }
      actions={menu}
    />
  );
}
