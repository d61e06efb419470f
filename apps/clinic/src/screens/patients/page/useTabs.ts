/*
 * Defines the tabs of a patient's page and narrows them to those the member has a right to. Each
 * definition carries its link, its abilities and its component; the hook checks the abilities and
 * wraps the link so that the query of the page travels along from tab to tab.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { lazyContent } from '#/components/lazyPart';
import type { TabDescriptor } from '#/components/tabs/SwipeableTabContent';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { AppointmentCount } from '#/records/appointments/patientAppointments/AppointmentCount';
import { usePatientPageQuery } from '#/records/ledger/patientPage/usePatientPageQuery';
import { PatientTreatments } from './treatments/PatientTreatments';

/**
 * The module is loaded on demand. lazyContent gets an object with a default, while the module
 * exports the component by name, hence the wrapping. PatientTreatments is imported directly and so
 * loads together with the tabs.
 */
const PatientTransactions = lazyContent(async () => ({
  default: (await import('./money/PatientTransactions')).PatientTransactions,
}));
const PatientAppointments = lazyContent(async () => ({
  default: (await import('#/records/appointments/patientAppointments/PatientAppointments')).PatientAppointments,
}));

const PatientDocuments = lazyContent(async () => ({
  default: (await import('#/records/documents/PatientDocuments')).PatientDocuments,
}));

/**
 * Here a link is made from the patient's id alone and always returns its path and params apart,
 * which lets useTabs merge the filters into them.
 */
type PatientTab = Omit<TabDescriptor, 'getHref'> & {
  getHref: (patientId: string) => { pathname: string; params: Record<string, string> };
  /** Any one of them shows the tab. */
  abilities: readonly Ability[];
};

/**
 * The tabs appear in this order, since filtering keeps it. The transactions tab lists two
 * abilities, so a member who may read just the expenses still gets it.
 */
const patientTabs: readonly PatientTab[] = [
  {
    key: 'treatments',
    label: 'المعالجات',
    getHref: (patientId) => ({ pathname: '/patients/[patientId]/treatments', params: { patientId } }),
    abilities: [{ on: 'treatments', action: 'read_any' }],
    Component: PatientTreatments,
  },
  {
    key: 'documents',
    label: 'الوثائق',
    getHref: (patientId) => ({ pathname: '/patients/[patientId]/documents', params: { patientId } }),
    abilities: [{ on: 'patients', action: 'view' }],
    Component: PatientDocuments,
  },
  {
    key: 'appointments',
    label: 'المواعيد',
    getHref: (patientId) => ({ pathname: '/patients/[patientId]/appointments', params: { patientId } }),
    abilities: [{ on: 'appointments', action: 'read_any' }],
    Count: AppointmentCount,
    Component: PatientAppointments,
  },
  {
    key: 'transactions',
    label: 'المعاملات المالية',
    getHref: (patientId) => ({ pathname: '/patients/[patientId]/transactions', params: { patientId } }),
    abilities: [
      { on: 'transactions', action: 'read_any' },
      { on: 'org_expenses', action: 'read' },
    ],
    Component: PatientTransactions,
  },
];

/** The tabs that the member may see. Their links keep the filters of the page's lists. */
export const useTabs = (): readonly TabDescriptor[] => {
  // While there is no checker, no ability passes and the list of tabs is empty.
  const checker = useAbilityChecker();
  const filters = usePatientPageQuery();
  return useMemo(
    () =>
      patientTabs
        .filter(({ abilities }) => abilities.some((ability) => checker?.can(ability)))
        .map(({ getHref, ...tab }) => ({
          ...tab,
          getHref: (patientId) => {
            const { pathname, params } = getHref(patientId);
            // The tab's own params come last, so its patientId wins over one in the page's query:
            // { patientId: 'a' } followed by { patientId: 'b' } gives 'b'.
            return { pathname, params: { ...filters, ...params } };
          },
        })),
    [checker, filters],
  );
};
