/*
 * Translates between the t-prefixed values in the address and the filter object that the treatment
 * list works with. The two mappings mirror each other field by field, so a filter added to one
 * must be added to the other as well.
 */
import { areKeysEmpty, listOrNull } from '#/library/lists/selections';
import type { UrlValues } from '#/library/lists/urlState/UrlParser';
import {
  PATIENT_TREATMENTS_FILTER_KEYS,
  type patientTreatmentsParsers,
} from '#/records/treatments/filters/patientTreatmentsParsers';
import type { PatientTreatmentsFilters } from '#/records/treatments/list/patientTreatmentsFilters';

export type PatientTreatmentsUrlState = UrlValues<typeof patientTreatmentsParsers>;

/** The filters as they stand in the address. */
export const patientTreatmentsFilters = (state: PatientTreatmentsUrlState): PatientTreatmentsFilters => ({
  statuses: listOrNull(state.tStatus),
  treatmentTypeIds: listOrNull(state.tServices),
  startDate: state.tFrom,
  endDate: state.tTo,
  paymentStatuses: listOrNull(state.tPay),
  doctorIds: listOrNull(state.tDoctors),
  labelIds: listOrNull(state.tLabels),
});

/**
 * Gives a value for all seven parameters, so that applying a new choice also replaces what the
 * previous one left in the address.
 */
export const patientTreatmentsUrlPatch = (filters: PatientTreatmentsFilters): PatientTreatmentsUrlState => ({
  tStatus: listOrNull(filters.statuses),
  tServices: listOrNull(filters.treatmentTypeIds),
  tFrom: filters.startDate,
  tTo: filters.endDate,
  tPay: listOrNull(filters.paymentStatuses),
  tDoctors: listOrNull(filters.doctorIds),
  tLabels: listOrNull(filters.labelIds),
});

/**
 * Looks just at the listed keys: a filter missing from PATIENT_TREATMENTS_FILTER_KEYS would not
 * count as set.
 */
export const hasPatientTreatmentsFilters = (state: PatientTreatmentsUrlState) =>
  !areKeysEmpty(state, PATIENT_TREATMENTS_FILTER_KEYS);
