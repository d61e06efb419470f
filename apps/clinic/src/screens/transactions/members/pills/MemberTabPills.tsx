/*
 * Builds the row of filter pills for either tab of a member's page. `MemberTabPills` turns the
 * page state into a list of chosen pill values and picks the tab's component, list name and fields
 * from `TABS`. Presses on plain pills come back as a new list of values, which
 * `memberPatchFromSelection` turns into a change of the state. The pills for patients, services
 * and days hold more than a value can express and patch the state directly.
 */
import { filterGroup } from '#/components/pills/filterGroup';
import { prefixedTabFieldOf } from '#/library/lists/usage/filterFields';
import { treatmentStatusPillGroup } from '#/records/treatments/status/treatmentStatusPills';
import { AccountPills } from '#/screens/transactions/accounts/pills/AccountPills';
import { AccountTabPills, type TabPillsProps } from '#/screens/transactions/accounts/pills/AccountTabPills';
import { daysPill } from '#/screens/transactions/accounts/pills/daysPill';
import { PaymentsPills } from '#/screens/transactions/accounts/pills/PaymentsPills';
import { useCurrencyPill } from '#/screens/transactions/accounts/pills/useCurrencyPill';
import { usePatientsPill } from '#/screens/transactions/accounts/pills/usePatientsPill';
import {
  MEMBER_PAYMENT_STATUSES,
  type MemberPageState,
  type MemberTab,
  TRANSACTIONS_TAB_FILTER_KEYS,
  TREATMENTS_TAB_FILTER_KEYS,
} from '../memberPage';
import { MEMBER_PAYMENT_STATUS_LABELS, UNREALIZED_TOGGLE_LABEL } from '../memberTexts';
import { useMemberPage } from '../useMemberPage';
import {
  memberPatchFromSelection,
  PAYMENT_PREFIX,
  selectionFromMemberState,
  UNREALIZED_VALUE,
} from './memberPillSelection';
import { useMemberCurrencyOptions } from './useMemberCurrencyOptions';
import { useServicesPill } from './useServicesPill';

/**
 * Built once on loading, like the next group, since neither depends on the member or the state.
 */
const statusGroup = treatmentStatusPillGroup();
/**
 * The prefix tells these values from the other pills' in the one flat selection: the status
 * "unpaid" becomes "pay.unpaid", and `memberPatchFromSelection` looks for exactly that.
 */
const paymentGroup = filterGroup(
  'حالة الدفع',
  MEMBER_PAYMENT_STATUSES.map((status) => ({
    value: PAYMENT_PREFIX + status,
    label: MEMBER_PAYMENT_STATUS_LABELS[status],
  })),
);

/**
 * `patch` is taken out for the pills that write the state themselves; the rest goes on to
 * `AccountPills` untouched.
 */
function TreatmentsPills({ patch, ...chosen }: TabPillsProps<MemberPageState>) {
  const { memberId, state } = useMemberPage();
  const name = 'member-treatments';
  const patients = usePatientsPill({ name, ids: state.tPatients, onChange: (tPatients) => patch({ tPatients }) });
  const services = useServicesPill({ name, ids: state.tTypes, onChange: (tTypes) => patch({ tTypes }) });
  const days = daysPill({
    name,
    label: 'تاريخ البدء',
    from: state.tFrom,
    to: state.tTo,
    // Both ends go into one patch, so the state never holds a new start with an old end.
    onChange: ({ from, to }) => patch({ tFrom: from, tTo: to }),
  });
  // The options depend on the tab: here they include the currencies of the member's treatments, in
  // the other tab those of the payouts.
  const currency = useCurrencyPill(useMemberCurrencyOptions(memberId, 'treatments'));
  return (
    <AccountPills
      {...chosen}
      name={name}
      label="تصفية المعالجات"
      pills={[
        ...patients,
        ...services,
        statusGroup,
        paymentGroup,
        days,
        currency,
        { kind: 'divider', key: 'view' },
        { value: UNREALIZED_VALUE, label: UNREALIZED_TOGGLE_LABEL },
      ]}
    />
  );
}

/**
 * Leaves patients, days and currency to the shared payments pills and adds only what depends on
 * the member: the services and the currencies.
 */
function TransactionsPills(props: TabPillsProps<MemberPageState>) {
  const { memberId, state } = useMemberPage();
  const name = 'member-transactions';
  const onServices = (xTypes: string[] | null) => props.patch({ xTypes });
  const services = useServicesPill({ name, ids: state.xTypes, onChange: onServices });
  const currencies = useMemberCurrencyOptions(memberId, 'transactions');
  return <PaymentsPills {...props} {...{ name, state, services, currencies }} />;
}

/**
 * A tab's keys carry a prefix in the state, such as `tTypes` and `xTypes`; `fieldOf` is made from
 * the same keys that the tab's reset clears.
 */
const TABS = {
  treatments: {
    Pills: TreatmentsPills,
    list: 'member_treatments',
    fields: { fieldOf: prefixedTabFieldOf(TREATMENTS_TAB_FILTER_KEYS) },
  },
  transactions: {
    Pills: TransactionsPills,
    list: 'member_transactions',
    fields: { fieldOf: prefixedTabFieldOf(TRANSACTIONS_TAB_FILTER_KEYS) },
  },
};

export function MemberTabPills({ tab, isListRead }: { tab: MemberTab; isListRead?: boolean }) {
  const page = useMemberPage();
  // Also serves as the previous selection in `patchFrom`, so a press is compared with the pills
  // that were on screen when it was made.
  const selection = selectionFromMemberState(page.state, tab);
  return (
    <AccountTabPills
      {...TABS[tab]}
      isListRead={isListRead}
      page={page}
      selection={selection}
      patchFrom={(next) => memberPatchFromSelection(tab, selection, next)}
    />
  );
}
