import {
  createEnumArrayParser,
  createListParser,
  parseAsNullableUUIDArray,
  parseAsUUID,
  parseDateOnlyStringAsDateISOString,
} from '#/library/lists/urlState/parsers';
import { patientTreatmentsParsers } from '#/records/treatments/filters/patientTreatmentsParsers';
import { TREATMENT_STATUS_VALUES } from '#/records/treatments/status/treatmentStatus';
import { TRANSACTION_TYPE_VALUES } from '../transactionFilters';

/** The filters of a patient's transactions in the address of the page. */
export const patientTransactionsParsers = {
  xType: createEnumArrayParser(TRANSACTION_TYPE_VALUES),
  xFrom: parseDateOnlyStringAsDateISOString,
  xTo: parseDateOnlyStringAsDateISOString,
  xStatus: createEnumArrayParser(TREATMENT_STATUS_VALUES),
  xCategory: parseAsNullableUUIDArray,
  xServices: createListParser(parseAsUUID),
  xTreatment: parseAsUUID,
};

/** All parameters of a patient's page. The links between its tabs keep them. */
export const patientPageParsers = { ...patientTransactionsParsers, ...patientTreatmentsParsers };
