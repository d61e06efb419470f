import {
  createEnumArrayParser,
  createListParser,
  parseAsNullableUUIDArray,
  parseAsUUID,
  parseDateOnlyStringAsDateISOString,
} from '#/library/lists/urlState/parsers';
import { patientTreatmentsParsers } from '#/records/treatments/filters/patientTreatmentsParsers';
import { TREATMENT_STATUSES } from '#/records/treatments/status/treatmentStatus';
import { TRANSACTION_TYPE_VALUES } from '../transactionFilters';

/** What narrows a patient's payments and expenses, as it stands in the address of the patient's page. */
export const patientTransactionsParsers = {
  xType: createEnumArrayParser(TRANSACTION_TYPE_VALUES),
  xFrom: parseDateOnlyStringAsDateISOString,
  xTo: parseDateOnlyStringAsDateISOString,
  xStatus: createEnumArrayParser(TREATMENT_STATUSES),
  xCategory: parseAsNullableUUIDArray,
  xServices: createListParser(parseAsUUID),
  xTreatment: parseAsUUID,
};

/** All that a patient's page keeps in its address: the links of its tabs carry it along. */
export const patientPageParsers = { ...patientTransactionsParsers, ...patientTreatmentsParsers };
