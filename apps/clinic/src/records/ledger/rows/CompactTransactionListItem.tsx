/*
 * Renders one transaction of a payment as a compact row: heading, details, amount and menu.
 * Settings, search term and edit callbacks come from `useMoneyList`, while the props say what the
 * payment's own row has already shown. Both are merged into `known`, from which
 * `describeTransaction` decides which texts remain for the heading and the details line. The same
 * texts also make up the name that the menu gets.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useIsTouch } from '#/components/viewport';
import { useInSight } from '#/library/lists/paging/rowsInSight';
import { NamesakeNumber } from '#/records/patients/namesakes/NamesakeNumber';
import { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
import { useToothNumbersTextFor } from '#/records/teeth/useToothNumbersText';
import type { TransactionListRow } from '../list/TransactionListRow';
import { DetailsLine } from './DetailsLine';
import { type AlreadyShown, describeTransaction, transactionTitle } from './describeTransaction';
import { MoneyAmounts } from './MoneyAmounts';
import { useMoneyList } from './moneyList';
import { TransactionRowMenu } from './TransactionRowMenu';

type Props = {
  row: TransactionListRow;
  /** Hides what the payment's own row above already shows for all its items. */
  hidesPatient?: boolean;
  /**
   * Like `hidesPatient`, this can only hide more than the list already does; it can't bring back a
   * payee that the list leaves out.
   */
  hidesPayee?: boolean;
  hidesNote?: boolean;
  /**
   * Adds the wallet's label to the end of the details that follow the teeth.
   */
  showsWallet?: boolean;
};

/** One item of a payment group, with its amount aligned below that of the payment. */
export const CompactTransactionListItem = memo(({ row, hidesPatient, hidesPayee, hidesNote, showsWallet }: Props) => {
  useInSight(row.id);
  const { alreadyShown, searchTerm, hasColumns, walletLabel, numberingSystem, ...list } = useMoneyList();
  const { canEdit, canDelete, onEdit, onDelete } = list;
  // Patient and payee are hidden if either the list or the payment's row shows them. The note is
  // set after the spread, so `hidesNote` alone decides about it.
  const known: AlreadyShown = {
    ...alreadyShown,
    patient: alreadyShown.patient || hidesPatient,
    payee: alreadyShown.payee || hidesPayee,
    note: hidesNote,
  };
  const title = transactionTitle(row, known);
  // When the description has no `main` or `name` of its own, the title takes its place, so the
  // heading and the menu still get a text.
  const { main = title, isMainPatient, name = title, details } = describeTransaction(row, known, useNamesakeText());
  const wallet = showsWallet && walletLabel.ofRow(row);
  // Copies the details instead of pushing to them, so the described object stays unchanged.
  // Without a wallet they pass through as they are.
  const more = wallet ? { ...details, after: [...(details.after ?? []), wallet] } : details;
  // A hook has to run on every render, so a row without teeth passes an empty list instead of
  // skipping the call.
  const teeth = useToothNumbersTextFor(details.teeth ?? [], numberingSystem);
  // Shared by both layouts below. Only the text shrinks when space is short; the number that tells
  // namesakes apart keeps its full width.
  const heading = (
    <>
      <SearchHighlightedText
        textComponent={SensitiveText}
        text={main}
        searchTerm={searchTerm}
        numberOfLines={1}
        className="min-w-0 shrink text-sm"
      />
      {isMainPatient && row.patient_number && (
        <View className="shrink-0 ps-2">
          <NamesakeNumber number={row.patient_number} />
        </View>
      )}
    </>
  );
  return (
    <View testID={`transaction-${row.id}`} className={`flex-row items-center ${useIsTouch() ? 'min-h-11' : 'min-h-9'}`}>
      <View className="min-w-0 flex-1 flex-row items-center gap-4 px-edge">
        {/* Aligns the text with that of the payment's row, which begins with an arrow. */}
        <View className="w-4" />
        {hasColumns && <View className="w-32" />}
        {hasColumns ? (
          <View className="min-w-0 flex-1 flex-row items-center">
            {heading}
            <DetailsLine details={more} isContinued />
          </View>
        ) : (
          <View className="min-w-0 flex-1">
            <View className="flex-row items-center">{heading}</View>
            <DetailsLine details={more} />
          </View>
        )}
        <MoneyAmounts rows={[row]} size="sm" />
      </View>
      <View className="pe-edge">
        <TransactionRowMenu
          row={row}
          // A payment may be for the same service on two teeth, or of two patients, at one price.
          name={[name, teeth, ...(details.before ?? []), ...(details.after ?? [])].filter(Boolean).join('، ')}
          isPart
          onEdit={canEdit(row) ? () => onEdit(row) : undefined}
          onDelete={canDelete(row) ? () => onDelete(row) : undefined}
        />
      </View>
    </View>
  );
});
