import { withRecentMonthPresets } from '#/components/dates/dateRange';
import { useLocale } from '#/library/locale/LocaleProvider';
import { type AccountPill, AccountPills } from './AccountPills';
import type { TabPillsProps } from './AccountTabPills';
import { daysPill } from './daysPill';
import { useCurrencyPill } from './useCurrencyPill';
import { usePatientsPill } from './usePatientsPill';

/** The filters that the payments of labs and members share, as the address names them. */
type State = { xPatients: readonly (string | null)[] | null; xFrom: Date | null; xTo: Date | null };
type Patch = { xPatients?: string[] | null; xFrom?: Date | null; xTo?: Date | null };

type Props = Omit<TabPillsProps<State>, 'patch'> & {
  /** The tab's name, as "lab-transactions". */
  name: string;
  state: State;
  patch: (patch: Patch) => void;
  services: readonly AccountPill[];
  currencies: readonly string[];
};

/** The pills that filter the payments to a lab or a member. */
export function PaymentsPills({ name, state, patch, services, currencies, ...chosen }: Props) {
  const { locale } = useLocale();
  const patients = usePatientsPill({ name, ids: state.xPatients, onChange: (xPatients) => patch({ xPatients }) });
  const days = daysPill({
    name,
    label: 'تاريخ الدفع',
    presets: withRecentMonthPresets(2, locale),
    from: state.xFrom,
    to: state.xTo,
    onChange: ({ from, to }) => patch({ xFrom: from, xTo: to }),
  });
  const currency = useCurrencyPill(currencies);
  return (
    <AccountPills {...chosen} name={name} label="تصفية الدفعات" pills={[...patients, ...services, days, currency]} />
  );
}
