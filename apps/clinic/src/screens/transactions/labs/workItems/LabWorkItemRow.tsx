/*
 * Fits a piece of lab work into the shared account table row: its name, status picker, bill and
 * menu. The link to the treatment is worked out once and serves both the row and the menu. Paying
 * and changing the status are handed to the parent through callbacks, and leaving a callback out
 * removes that ability from the row.
 */
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import { useRouter } from 'expo-router';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import HandCoins from 'lucide-react-native/icons/hand-coins';
import { memo } from 'react';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { LabWorkStatusPicker } from '#/records/labs/LabWorkStatusPicker';
import { LAB_PAYMENT_STATUS_LABELS } from '#/records/labs/labAccount/labWorkItemsFilters';
import type { LabWorkStatus } from '#/records/labs/labWorkStatus';
import { AccountTableRow } from '#/screens/transactions/accounts/table/AccountTableRow';
import type { LabWorkToPay } from '../useLabPage';
import type { LabWorkItem } from './createBuildLabWorkItemsQuery';

/**
 * The row is memoized with a shallow comparison, so the parent must pass stable callbacks, or each
 * of its renders redraws all rows.
 */
type Props = {
  item: LabWorkItem;
  /** The row's place in the list, from 0. */
  index: number;
  searchTerm: string;
  onOpen: (index: number) => void;
  /** Without it the status is only shown. */
  onStatusChange?: (id: string, status: LabWorkStatus) => void;
  /** Absent where the lab may not be paid. */
  onPay?: (item: LabWorkToPay) => void;
};

/** A piece of lab work with what it costs, and what is left of that. */
export const LabWorkItemRow = memo(({ item, index, searchTerm, onOpen, onStatusChange, onPay }: Props) => {
  const { id, amount, currency, paid, remaining, treatment_id: treatmentId } = item;
  const router = useRouter();
  // A treatment without a service has no page.
  const href =
    treatmentId && item.treatment_type_id
      ? ({ pathname: '/treatments/[treatmentId]/lab-work', params: { treatmentId } } as const)
      : undefined;
  // Paying needs the callback, a currency and a positive remainder: 100 with 70 paid can be paid,
  // 100 with 120 paid can't. The currency check also narrows its type, as `LabWorkToPay` requires
  // one. Either entry may be missing, and with none the menu isn't drawn.
  const actions: MenuAction[] = [
    ...(onPay && currency && hasPositiveAmount(remaining)
      ? [{ id: 'pay', label: 'تسديد دفعة', icon: HandCoins, onPress: () => onPay({ id, currency }) }]
      : []),
    ...(href ? [{ id: 'open', label: 'فتح المعالجة', icon: ClipboardList, onPress: () => router.push(href) }] : []),
  ];
  // `detail` is left out when the treatment is called like the work, so that the name doesn't
  // appear twice. A read-only picker goes with a missing `onStatusChange`, which is why the call
  // to it is optional.
  return (
    <AccountTableRow
      row={item}
      index={index}
      name={item.name || 'عمل بدون اسم'}
      detail={item.treatment_type_name === item.name ? null : item.treatment_type_name}
      date={item.created_at}
      searchTerm={searchTerm}
      status={
        <LabWorkStatusPicker
          status={item.status}
          readOnly={!onStatusChange}
          onStatusChange={(status) => onStatusChange?.(id, status)}
        />
      }
      bill={{ earned: amount, paid, remaining, currency }}
      words={LAB_PAYMENT_STATUS_LABELS}
      menu={actions.length > 0 && <ActionsMenu place="row" actions={actions} testID={`lab-work-menu-${id}`} />}
      href={href}
      onOpen={onOpen}
      testID={`lab-work-${id}`}
    />
  );
});
