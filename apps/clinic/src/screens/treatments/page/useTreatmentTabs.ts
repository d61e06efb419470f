/*
 * Holds the fixed list of tabs for a treatment's page and narrows it to what the member may see.
 * The hook drops the tabs without a permitted ability, then turns the rest into descriptors whose
 * links join the base path, the tab's key and the current query. The content of each tab is
 * imported lazily, apart from the list itself.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import type { Href } from 'expo-router';
import { useMemo } from 'react';
import { lazyContent } from '#/components/lazyPart';
import type { TabDescriptor } from '#/components/tabs/SwipeableTabContent';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { usePatientPageQuery } from '#/records/ledger/patientPage/usePatientPageQuery';

/**
 * A tab without its link, which depends on the page's base path and query and is added by the
 * hook.
 */
type Tab = Pick<TabDescriptor, 'key' | 'label' | 'Component'> & {
  /** Any one of them shows the tab. */
  abilities: readonly Ability[];
};

const READ_TREATMENTS: Ability = { on: 'treatments', action: 'read_any' };

/**
 * Filtering keeps this order. Each key is also the last part of the tab's path, so changing one
 * changes its address. The imports are wrapped because the modules are used by named exports,
 * while the lazy loader is given a default one.
 */
const tabs: readonly Tab[] = [
  {
    key: 'notes',
    label: 'ملاحظات',
    abilities: [READ_TREATMENTS],
    Component: lazyContent(async () => ({ default: (await import('./notes/TreatmentNotes')).TreatmentNotes })),
  },
  {
    key: 'documents',
    label: 'الوثائق',
    abilities: [{ on: 'patients', action: 'view' }],
    Component: lazyContent(async () => ({
      default: (await import('#/records/documents/PatientDocuments')).PatientDocuments,
    })),
  },
  {
    key: 'appointments',
    label: 'المواعيد',
    abilities: [{ on: 'appointments', action: 'read_any' }],
    Component: lazyContent(async () => ({
      default: (await import('#/records/appointments/patientAppointments/PatientAppointments')).PatientAppointments,
    })),
  },
  {
    key: 'lab-work',
    label: 'الأعمال المخبرية',
    abilities: [READ_TREATMENTS],
    Component: lazyContent(async () => ({ default: (await import('./TreatmentLabWork')).TreatmentLabWork })),
  },
  {
    key: 'transactions',
    label: 'المعاملات المالية',
    abilities: [
      { on: 'transactions', action: 'read_any' },
      { on: 'org_expenses', action: 'read' },
    ],
    Component: lazyContent(async () => ({ default: (await import('./TreatmentTransactions')).TreatmentTransactions })),
  },
];

/** The tabs of a treatment's page that the member may see. Their links keep the filters of the patient's page. */
export const useTreatmentTabs = (basePath: string): TabDescriptor[] => {
  // While there is no checker, no ability passes and the list is empty.
  const checker = useAbilityChecker();
  const query = usePatientPageQuery();
  return useMemo(() => {
    const search = new URLSearchParams(query).toString();
    return tabs
      .filter(({ abilities }) => abilities.some((ability) => checker?.can(ability)))
      .map(({ abilities, ...tab }) => ({
        ...tab,
        // An empty query yields an empty string, so no lone question mark is added: "/x/notes",
        // but "/x/notes?a=1" with a filter.
        getHref: () => `${basePath}/${tab.key}${search && `?${search}`}` as Href,
      }));
  }, [basePath, checker, query]);
};
