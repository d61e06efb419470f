/*
 * Shows one treatment of a member as a table row: its status, its price, the member's share and
 * what was paid of that. The money comes from the list query, while the tooltip and the offer of
 * an advance work the share out again from the same row. The menu is put together from the
 * callbacks that the parent passes and from the state of the money. The component is memoized, so
 * the parent should pass callbacks that stay the same between renders.
 */
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import { useRouter } from 'expo-router';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import HandCoins from 'lucide-react-native/icons/hand-coins';
import { memo } from 'react';
import { View } from 'react-native';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { Text } from '#/components/Text';
import { useHasRoomForColumns } from '#/components/viewport';
import { useLocale } from '#/library/locale/LocaleProvider';
import { MemberShareTooltip } from '#/records/money/memberShare/MemberShareTooltip';
import { computeMemberShare, effectiveProfitShare } from '#/records/money/memberShare/memberShare';
import { TreatmentStatusPicker } from '#/records/treatments/status/TreatmentStatusPicker';
import { getTreatmentStatus, type TreatmentStatus } from '#/records/treatments/status/treatmentStatus';
import { AccountTableRow } from '#/screens/transactions/accounts/table/AccountTableRow';
import { ColumnAmount } from '#/screens/transactions/accounts/table/BillAmounts';
import { MEMBER_PAYMENT_STATUS_LABELS } from '../memberTexts';
import type { TreatmentToPay } from '../useMemberPage';
import type { MemberTreatmentRow } from './createBuildMemberTreatmentsQuery';

type Props = {
  treatment: MemberTreatmentRow;
  /** The row's place in the list, from 0. */
  index: number;
  searchTerm: string;
  /**
   * Has to be the setting with which the rows were queried, since `remaining` and `member_share`
   * already depend on it.
   */
  includeUnrealized: boolean;
  /**
   * Gets the row's place in the list, not the id of the treatment.
   */
  onOpen: (index: number) => void;
  /** Without it the status is only shown. */
  onStatusChange?: (treatment: MemberTreatmentRow, status: TreatmentStatus) => void;
  /** Absent where the member may not be paid. */
  onPay?: (treatment: TreatmentToPay) => void;
  /** Pays the member in advance, where nothing is owed until the patient has paid. */
  onPayAhead?: (treatment: TreatmentToPay) => void;
};

/** A treatment with what its doctor earned by it, and what is left of that. */
export const MemberTreatmentItem = memo(
  ({ treatment, index, searchTerm, includeUnrealized, onOpen, onStatusChange, onPay, onPayAhead }: Props) => {
    const { id, amount, currency, remaining, paid_to_member: paid, member_share: share } = treatment;
    const { shareFormatter } = useLocale();
    const router = useRouter();
    const hasColumns = useHasRoomForColumns();
    const profitShare = treatment.assigned_organization_member_profit_share;
    // A treatment without a service has no page.
    const href = treatment.treatment_type_id
      ? ({ pathname: '/treatments/[treatmentId]', params: { treatmentId: id } } as const)
      : undefined;
    // The tooltip computes the amount in the earned column from this, whereas the payment status
    // uses `member_share` from the query. Both need the same inputs, or the row would contradict
    // itself.
    const earned = {
      amount,
      paidByPatient: treatment.paid_by_patient,
      expenses: treatment.paid_expenses,
      profitShare,
      expenseShare: treatment.assigned_organization_member_expense_share,
      includeUnrealized,
    };
    // Compares the share of the whole price with what was paid out, whatever the current setting.
    // With a price of 100, a share of 0.4, no expenses and nothing paid by the patient,
    // `remaining` is 0 but 40 can still be earned. After an advance of 40 nothing is left to
    // offer.
    const isStillToEarn = hasPositiveAmount(computeMemberShare({ ...earned, includeUnrealized: true }) - paid);
    // `remaining` is either above 0 or not, so a row offers a payment or an advance but not both.
    // Each needs a currency to pass on. Without a currency and a service the list stays empty, and
    // the row then gets no menu.
    const actions: MenuAction[] = [
      ...(onPay && currency && remaining > 0
        ? [{ id: 'pay', label: 'تسديد دفعة', icon: HandCoins, onPress: () => onPay({ id, currency }) }]
        : []),
      ...(onPayAhead && currency && remaining <= 0 && isStillToEarn
        ? [{ id: 'pay-ahead', label: 'تسجيل سلفة', icon: HandCoins, onPress: () => onPayAhead({ id, currency }) }]
        : []),
      ...(href ? [{ id: 'open', label: 'فتح المعالجة', icon: ClipboardList, onPress: () => router.push(href) }] : []),
    ];
    // An empty name falls back to the placeholder just as a missing one does, because of `||`. The
    // status picker is read-only exactly when there is no handler for a change.
    return (
      <AccountTableRow
        row={treatment}
        index={index}
        name={treatment.treatment_type_name || 'معالجة بدون اسم'}
        date={treatment.anchor_date}
        searchTerm={searchTerm}
        status={
          <TreatmentStatusPicker
            status={getTreatmentStatus(treatment)}
            readOnly={!onStatusChange}
            onStatusChange={(status) => onStatusChange?.(treatment, status)}
          />
        }
        price={
          <View className={hasColumns ? 'max-w-full items-start' : 'max-w-full flex-row items-baseline gap-1.5'}>
            <ColumnAmount amount={amount} currency={currency} size="sm" />
            <Text numberOfLines={1} className="text-typography-500 text-xs">
              {`نسبته ${shareFormatter.format(effectiveProfitShare(profitShare))}`}
            </Text>
          </View>
        }
        earned={
          <MemberShareTooltip
            input={earned}
            currency={currency ?? ''}
            trigger={(memberShare) => <ColumnAmount amount={memberShare} currency={currency} />}
          />
        }
        // Null rather than 0, or a share of which nothing is earned yet would show as paid in full.
        bill={{ earned: share || null, paid, remaining, currency }}
        words={MEMBER_PAYMENT_STATUS_LABELS}
        menu={
          actions.length > 0 && <ActionsMenu place="row" actions={actions} testID={`member-treatment-menu-${id}`} />
        }
        href={href}
        onOpen={onOpen}
        testID={`member-treatment-${id}`}
      />
    );
  },
);
