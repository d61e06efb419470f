/*
 * Builds one entry of an account's table from small pieces: what was done, whom it was for, the
 * price, the amounts. Each piece is made once and then placed by the room there is, either as
 * cells of an AccountTableLine or as the two ends of three stacked lines. Plain pieces are wrapped
 * in Passive and the layout views let presses pass, so a press on text reaches the ListDetailItem,
 * while a status, an earned amount or a menu that is a control can still be pressed.
 */
import type { Href } from 'expo-router';
import { Fragment, type ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { WholeParts } from '#/components/lists/WholeParts';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useHasRoomForColumns } from '#/components/viewport';
import { useInSight } from '#/library/lists/paging/rowsInSight';
import { useShortDate } from '#/library/locale/useShortDate';
import { ArchivedPatientBadge } from '#/records/patients/ArchivedPatientBadge';
import { NamesakeNumber } from '#/records/patients/namesakes/NamesakeNumber';
import { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
import { TreatmentTeeth } from '#/records/treatments/TreatmentTeeth';
import { type ToothIdsArray, useTreatmentToothIds } from '#/records/treatments/useTreatmentToothIds';
import { getFullName } from '#/utils/getFullName';
import { mergeClasses } from '#/utils/mergeClasses';
import { AccountTableLine } from './AccountTableLine';
import { type Bill, ColumnAmount, PaidAmount, type PaymentWords, RemainingAmount } from './BillAmounts';

type Props = {
  row: {
    id: string;
    patient_first_name: string | null;
    patient_last_name: string | null;
    patient_archived_at: string | null;
    patient_number: string | null;
    tooth_ids_array: ToothIdsArray;
  };
  /** The row's place in the list, from 0. */
  index: number;
  /** What was done. */
  name: string;
  /** What else tells the row from others, beside the patient. */
  detail?: string | null;
  /**
   * Null leaves the date out in both layouts.
   */
  date: string | null;
  searchTerm: string;
  /** The status of the work, which may be a control. */
  status: ReactNode;
  /** The price from which the earned amount was calculated. */
  price?: ReactNode;
  bill: Bill;
  words: PaymentWords;
  /** Explains what was earned; may be a control. */
  earned?: ReactNode;
  /** Without one, its place stays free. */
  menu?: ReactNode;
  href?: Href;
  /**
   * Called with the row's index, and only where the row has an href as well.
   */
  onOpen?: (index: number) => void;
  testID: string;
};

/** One thing that a lab or a doctor is paid for: in columns where there is room for them, else on three lines. */
export function AccountTableRow({
  row,
  index,
  name,
  detail,
  date,
  searchTerm,
  status,
  price,
  bill,
  words,
  earned = <Passive>{bill.earned !== null && <ColumnAmount amount={bill.earned} currency={bill.currency} />}</Passive>,
  menu,
  href,
  onOpen,
  testID,
}: Props) {
  useInSight(row.id);
  const hasColumns = useHasRoomForColumns();
  const shortDate = useShortDate();
  // A null date stays null here and is never formatted.
  const day = date && shortDate(date);
  const patient = getFullName({ first_name: row.patient_first_name, last_name: row.patient_last_name });
  const textOf = (text: string) => (
    <SearchHighlightedText
      textComponent={SensitiveText}
      text={text}
      searchTerm={searchTerm}
      numberOfLines={1}
      className="min-w-0 shrink text-typography-500 text-xs"
    />
  );

  // False rather than an empty element where there are no teeth, so neither layout is given a
  // blank part to place.
  const teeth = useTreatmentToothIds(row.tooth_ids_array).length > 0 && (
    <TreatmentTeeth toothIdsArray={row.tooth_ids_array} />
  );

  // The teeth stand beside the name only where there are no columns, on at most half of the width,
  // so that the name keeps some room. With columns they move to the patient's line below.
  const what = (
    <Passive className="w-full flex-row items-center gap-2">
      <SearchHighlightedText text={name} searchTerm={searchTerm} numberOfLines={1} className="shrink font-medium" />
      {!hasColumns && <View className="max-w-1/2 shrink-0">{teeth}</View>}
    </Passive>
  );
  // A row with neither a patient's name nor an archive date gets no patient part at all. An
  // archived patient without a name still shows the badge.
  const who = (
    <Passive className="w-full">
      <WholeParts>
        {(patient || row.patient_archived_at) && (
          <View key="patient" className="min-w-0 shrink flex-row items-center gap-2">
            {textOf(patient)}
            <NamesakeNumber number={row.patient_number} />
            {row.patient_archived_at && <ArchivedPatientBadge />}
          </View>
        )}
        {/* Left out whole in a narrow column: teeth that are cut off would read as others. */}
        {hasColumns && teeth}
        {detail && textOf(detail)}
        {!hasColumns && day}
      </WholeParts>
    </Passive>
  );
  // Without a price this stays empty and its cell is dropped from the columns: six cells instead
  // of seven. The names given to the table's head must leave out that column too, or every amount
  // would stand under the wrong name.
  const basis = price && <Passive>{price}</Passive>;
  const remaining = (
    <Passive>
      <RemainingAmount bill={bill} words={words} />
    </Passive>
  );
  // The label joins the parts that aren't empty, so a row without a patient is read as its name
  // alone, with no stray separator. The namesake hook is called within that array at every render,
  // so it must not be moved behind a condition. Stripes follow the index: 0 is even, 1 is odd. An
  // empty view as wide as a menu keeps the columns aligned in rows without one.
  return (
    <ListDetailItem
      testID={testID}
      variant={index % 2 === 1 ? 'odd' : 'even'}
      label={[name, patient, useNamesakeText()(row.patient_number)].filter(Boolean).join(' · ')}
      wrapMainWithText={false}
      main={
        hasColumns ? (
          <AccountTableLine
            cells={[
              <Fragment key="what">
                {what}
                {who}
              </Fragment>,
              <Passive key="date">
                <Text className="text-sm text-typography-700">{day}</Text>
              </Passive>,
              status,
              ...(basis ? [basis] : []),
              earned,
              <Passive key="paid">
                <PaidAmount bill={bill} />
              </Passive>,
              remaining,
            ]}
          />
        ) : (
          <View pointerEvents="box-none">
            <Ends start={what} end={earned} />
            <Ends start={who} end={remaining} />
            <Ends className="pt-1" start={status} end={basis} />
          </View>
        )
      }
      actions={menu || <View className="size-8" />}
      href={href}
      onActivate={href && onOpen ? () => onOpen(index) : undefined}
    />
  );
}

/** Lets presses through to the row. */
const Passive = ({ className, ...props }: ViewProps) => (
  <View pointerEvents="none" className={mergeClasses('max-w-full', className)} {...props} />
);

/**
 * The start gives way and may shrink, while the end keeps its full width, so a long name is cut
 * before an amount is.
 */
const Ends = ({ start, end, className }: { start: ReactNode; end: ReactNode; className?: string }) => (
  <View pointerEvents="box-none" className={mergeClasses('flex-row items-center justify-between gap-3', className)}>
    <View pointerEvents="box-none" className="min-w-0 flex-1 items-start">
      {start}
    </View>
    <View pointerEvents="box-none" className="shrink-0">
      {end}
    </View>
  </View>
);
