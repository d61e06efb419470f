/*
 * Draws the filter pills above either list of the lab page. The page state becomes a flat list of
 * prefixed values, the tab's component shows them as chosen, and a changed selection goes through
 * labPatchFromSelection back into the state. Patients and days have no such values and patch the
 * state directly. Services, doctors and currencies are read live from the lab's work, while the
 * statuses are fixed.
 */
import { useMemo } from 'react';
import { filterGroup } from '#/components/pills/filterGroup';
import { useLiveQuery } from '#/library/data/liveQueries';
import { prefixedTabFieldOf } from '#/library/lists/usage/filterFields';
import { useCan } from '#/library/permissions/useCan';
import { LAB_PAYMENT_STATUS_LABELS, LAB_PAYMENT_STATUSES } from '#/records/labs/labAccount/labWorkItemsFilters';
import { LAB_WORK_STATUS_ITEMS } from '#/records/labs/labWorkStatus';
import { STATUS_ICON_MAP } from '#/records/labs/labWorkStatusLooks';
import { doctorPillOption } from '#/records/team/doctorPillOption';
import { AccountPills } from '#/screens/transactions/accounts/pills/AccountPills';
import { AccountTabPills, type TabPillsProps } from '#/screens/transactions/accounts/pills/AccountTabPills';
import { daysPill } from '#/screens/transactions/accounts/pills/daysPill';
import { PaymentsPills } from '#/screens/transactions/accounts/pills/PaymentsPills';
import { useCurrencyPill } from '#/screens/transactions/accounts/pills/useCurrencyPill';
import { usePatientsPill } from '#/screens/transactions/accounts/pills/usePatientsPill';
import { getFullName } from '#/utils/getFullName';
import { type LabPageState, type LabTab, TRANSACTIONS_TAB_FILTER_KEYS, WORK_ITEMS_TAB_FILTER_KEYS } from '../labPage';
import { useLabPage } from '../useLabPage';
import { createBuildLabDoctorsQuery, createBuildLabServiceNamesQuery } from './labPillQueries';
import {
  DOCTOR_PREFIX,
  labPatchFromSelection,
  PAYMENT_PREFIX,
  SERVICE_PREFIX,
  STATUS_PREFIX,
  selectionFromLabState,
} from './labPillSelection';
import { useLabCurrencyOptions } from './useLabCurrencyOptions';

/**
 * Built once for the module, as these options don't depend on the lab. The prefix tells a status
 * from a service or doctor with the same text, since one selection holds them all.
 */
const statusGroup = filterGroup(
  'حالة العمل',
  LAB_WORK_STATUS_ITEMS.map(({ key, textValue }) => ({
    value: STATUS_PREFIX + key,
    label: textValue,
    icon: STATUS_ICON_MAP[key],
  })),
);
const paymentGroup = filterGroup(
  'حالة الدفع',
  LAB_PAYMENT_STATUSES.map((status) => ({ value: PAYMENT_PREFIX + status, label: LAB_PAYMENT_STATUS_LABELS[status] })),
);

const useServiceGroup = (labId: string) => {
  // Keeps the same builder between renders, so that only another lab gives useLiveQuery a new one.
  const build = useMemo(() => createBuildLabServiceNamesQuery(labId), [labId]);
  // The group has no options until the names have been read.
  const { data = [] } = useLiveQuery(build, 'lab:service-names', { canWait: true });
  return filterGroup(
    'الخدمات المخبرية',
    data.flatMap(({ name }) => (name ? { value: SERVICE_PREFIX + name, label: name } : [])),
  );
};

/** The pill that filters by doctor. It is empty if the lab has a single one, or the viewer may not see the team. */
const useDoctorGroup = (labId: string) => {
  const build = useMemo(() => createBuildLabDoctorsQuery(labId), [labId]);
  const { data = [] } = useLiveQuery(build, 'lab:doctors', { canWait: true });
  // With one doctor or none there is nothing to choose between. The query above runs whatever the
  // permission, because hooks can't be called conditionally; only its result is held back.
  const isOffered = useCan({ on: 'team_members', action: 'read' }).ok && data.length > 1;
  const doctors = isOffered ? data : [];
  return filterGroup(
    'الطبيب',
    doctors.map((doctor) =>
      doctorPillOption({ key: doctor.id, userId: doctor.user_id, textValue: getFullName(doctor) }, DOCTOR_PREFIX),
    ),
  );
};

/**
 * Takes patch out of the props, as it is needed for the patients and days here and is not passed
 * on to AccountPills.
 */
function WorkItemsPills({ patch, ...chosen }: TabPillsProps<LabPageState>) {
  const { labId, state } = useLabPage();
  const name = 'lab-work-items';
  const patients = usePatientsPill({ name, ids: state.wPatients, onChange: (wPatients) => patch({ wPatients }) });
  const services = useServiceGroup(labId);
  const doctors = useDoctorGroup(labId);
  const days = daysPill({
    name,
    label: 'تاريخ الإنشاء',
    from: state.wFrom,
    to: state.wTo,
    // Both ends change in one patch, so the state never mixes a new start with an old end.
    onChange: ({ from, to }) => patch({ wFrom: from, wTo: to }),
  });
  // Offers what this lab's work is priced in, besides the clinic's currencies.
  const currency = useCurrencyPill(useLabCurrencyOptions(labId, 'work-items'));
  return (
    <AccountPills
      {...chosen}
      name={name}
      label="تصفية الأعمال المخبرية"
      pills={[...patients, services, doctors, statusGroup, paymentGroup, days, currency]}
    />
  );
}

/**
 * Unlike the work items, payments use the pills shared by all accounts. Only the services and the
 * currencies are the lab's own.
 */
function TransactionsPills(props: TabPillsProps<LabPageState>) {
  const { labId, state } = useLabPage();
  // These are the names of all the lab's work, including work that has not been paid yet.
  const services = useServiceGroup(labId);
  const currencies = useLabCurrencyOptions(labId, 'transactions');
  return <PaymentsPills {...props} name="lab-transactions" {...{ state, currencies }} services={[services]} />;
}

/**
 * Pills is a component and not a function to call, so the hooks of a tab run only while that tab
 * is shown, and switching tabs doesn't change the order of hooks within one component.
 */
const TABS = {
  'work-items': {
    Pills: WorkItemsPills,
    list: 'lab_work_items',
    fields: { fieldOf: prefixedTabFieldOf(WORK_ITEMS_TAB_FILTER_KEYS) },
  },
  transactions: {
    Pills: TransactionsPills,
    list: 'lab_transactions',
    fields: { fieldOf: prefixedTabFieldOf(TRANSACTIONS_TAB_FILTER_KEYS) },
  },
};

export function LabTabPills({ tab, isListRead }: { tab: LabTab; isListRead?: boolean }) {
  const page = useLabPage();
  // The same selection is shown and later compared with the next one. If "svc.a" is shown and the
  // next selection also has "cur.USD", the difference is the currency alone, and only that is
  // patched.
  const selection = selectionFromLabState(page.state, tab);
  return (
    <AccountTabPills
      {...TABS[tab]}
      isListRead={isListRead}
      page={page}
      selection={selection}
      patchFrom={(next) => labPatchFromSelection(tab, selection, next)}
    />
  );
}
