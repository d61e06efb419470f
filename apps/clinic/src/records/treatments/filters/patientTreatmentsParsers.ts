/*
 * Assigns a parser to each URL parameter of the treatment filters: status and payment accept lists
 * from fixed sets of values, the others UUIDs or days.
 */
import {
  createEnumArrayParser,
  createListParser,
  parseAsNullableUUIDArray,
  parseAsUUID,
  parseDateOnlyStringAsDateISOString,
} from '#/library/lists/urlState/parsers';
import { TREATMENT_STATUS_VALUES } from '../status/treatmentStatus';
import { TREATMENT_PAYMENT_STATUS_VALUES } from './treatmentPaymentStatus';

/** Parsers for the treatment filters in the URL of a patient's page. */
export const patientTreatmentsParsers = {
  tStatus: createEnumArrayParser(TREATMENT_STATUS_VALUES),
  tServices: createListParser(parseAsUUID),
  tFrom: parseDateOnlyStringAsDateISOString,
  tTo: parseDateOnlyStringAsDateISOString,
  tPay: createEnumArrayParser(TREATMENT_PAYMENT_STATUS_VALUES),
  tDoctors: parseAsNullableUUIDArray,
  tLabels: createListParser(parseAsUUID),
};

/**
 * `Object.keys` returns plain strings, so the cast restores the parameter names as a type.
 */
export const PATIENT_TREATMENTS_FILTER_KEYS = Object.keys(
  patientTreatmentsParsers,
) as (keyof typeof patientTreatmentsParsers)[];
