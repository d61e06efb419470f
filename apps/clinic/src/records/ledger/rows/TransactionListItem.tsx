import ArrowDownLeft from 'lucide-react-native/icons/arrow-down-left';
import ArrowUpRight from 'lucide-react-native/icons/arrow-up-right';
import { memo } from 'react';
import { SearchHighlightedText } from '../../../components/HighlightedText';
import { Icon } from '../../../components/Icon';
import { ListDetailItem } from '../../../components/lists/ListDetailItem';
import { StyledCurrency } from '../../../components/money/StyledCurrency';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { useInSight } from '../../../library/lists/paging/rowsInSight';
import { getFullName } from '../../../utils/getFullName';
import type { TransactionListRow } from '../list/TransactionListRow';
import { signedDisplayAmount } from './transactionListItems';

type Props = { row: TransactionListRow; known?: 'patient' | 'treatment'; searchTerm: string };

/** Money that came in or went out. */
export const TransactionListItem = memo(({ row, known, searchTerm }: Props) => {
  useInSight(row.id);
  const shown = signedDisplayAmount(row);
  const isOut = (shown?.amount ?? 0) < 0;
  const patient = getFullName({ first_name: row.patient_first_name, last_name: row.patient_last_name });
  const payee = row.lab_payee_name ?? row.expense_category_name;
  const service = row.treatment_type_name ?? row.lab_work_item_name ?? row.notes ?? '';
  const [who, what] = known ? [payee ?? service, payee ? service : ''] : [payee ?? patient, service];
  return (
    <ListDetailItem
      testID={`transaction-${row.id}`}
      media={
        <Icon
          as={isOut ? ArrowUpRight : ArrowDownLeft}
          className={`size-5 ${isOut ? 'text-error-600' : 'text-success-600'}`}
        />
      }
      wrapMainWithText={false}
      main={
        <SearchHighlightedText
          textComponent={SensitiveText}
          text={who}
          searchTerm={searchTerm}
          className="font-medium"
        />
      }
      sub={what}
      side={shown && <StyledCurrency {...shown} signDisplay="exceptZero" variant={isOut ? 'negative' : 'positive'} />}
    />
  );
});
