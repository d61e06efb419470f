import { withRecentMonthPresets } from '../../../../components/dates/dateRange';
import { filterGroup } from '../../../../components/pills/filterGroup';
import { prefixedTabFieldOf } from '../../../../library/lists/usage/filterFields';
import { useLocale } from '../../../../library/locale/LocaleProvider';
import { treatmentStatusPillGroup } from '../../../../records/treatments/status/treatmentStatusPills';
import { AccountPills } from '../../accounts/pills/AccountPills';
import { AccountTabPills, type TabPillsProps } from '../../accounts/pills/AccountTabPills';
import { daysPill } from '../../accounts/pills/daysPill';
import { useCurrencyPill } from '../../accounts/pills/useCurrencyPill';
import { usePatientsPill } from '../../accounts/pills/usePatientsPill';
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

const statusGroup = treatmentStatusPillGroup();
const paymentGroup = filterGroup(
  'حالة الدفع',
  MEMBER_PAYMENT_STATUSES.map((status) => ({
    value: PAYMENT_PREFIX + status,
    label: MEMBER_PAYMENT_STATUS_LABELS[status],
  })),
);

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
    onChange: ({ from, to }) => patch({ tFrom: from, tTo: to }),
  });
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

function TransactionsPills({ patch, ...chosen }: TabPillsProps<MemberPageState>) {
  const { memberId, state } = useMemberPage();
  const { locale } = useLocale();
  const name = 'member-transactions';
  const patients = usePatientsPill({ name, ids: state.xPatients, onChange: (xPatients) => patch({ xPatients }) });
  const services = useServicesPill({ name, ids: state.xTypes, onChange: (xTypes) => patch({ xTypes }) });
  const days = daysPill({
    name,
    label: 'تاريخ الدفع',
    presets: withRecentMonthPresets(2, locale),
    from: state.xFrom,
    to: state.xTo,
    onChange: ({ from, to }) => patch({ xFrom: from, xTo: to }),
  });
  const currency = useCurrencyPill(useMemberCurrencyOptions(memberId, 'transactions'));
  return (
    <AccountPills {...chosen} name={name} label="تصفية الدفعات" pills={[...patients, ...services, days, currency]} />
  );
}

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

export function MemberTabPills({ tab }: { tab: MemberTab }) {
  const page = useMemberPage();
  const selection = selectionFromMemberState(page.state, tab);
  return (
    <AccountTabPills
      {...TABS[tab]}
      page={page}
      selection={selection}
      patchFrom={(next) => memberPatchFromSelection(tab, selection, next)}
    />
  );
}
