/*
 * Defines the orders for the patient list, their labels and the store that remembers the choice.
 */
import { createPersistedSortStore } from '../../library/lists/sorting/createPersistedSortStore';

/**
 * The key type derives from this array, so a new key won't compile without a label.
 */
export const PATIENT_SORT_KEYS = ['recentlyUpdated', 'recentlyAdded', 'oldestAdded'] as const;
export type PatientSortKey = (typeof PATIENT_SORT_KEYS)[number];

export const PATIENT_SORT_LABELS: Record<PatientSortKey, string> = {
  recentlyUpdated: 'الأحدث تعديلًا أولًا',
  recentlyAdded: 'الأحدث إضافةً أولًا',
  oldestAdded: 'الأقدم إضافةً أولًا',
};

export const patientListSortStore = createPersistedSortStore('patients.listSortOrders.v1');
