import { createUrlKeys } from '#/library/lists/urlState/createUrlKeys';
import {
  createEnumArrayParser,
  createListParser,
  parseAsNullableUUIDArray,
  parseAsUUID,
  parseDateOnlyStringAsDateISOString,
} from '#/library/lists/urlState/parsers';
import type { UrlParser } from '#/library/lists/urlState/UrlParser';
import { parseAsToothIdArray } from '#/records/teeth/parseAsToothId';
import type { ToothId } from '#/records/teeth/toothIds';
import { TREATMENT_STATUS_VALUES, type TreatmentStatus } from '../status/treatmentStatus';

/** The filters of the clinic's treatments; null or an empty list means no filter. */
export type TreatmentsFilters = {
  patientProfileIds: string[] | null;
  /** A null in the list stands for treatments without a doctor. */
  assignedDoctorIds: (string | null)[] | null;
  treatmentTypeIds: string[] | null;
  involvedTeeth: ToothId[] | null;
  treatmentLabelIds: string[] | null;
  patientLabelIds: string[] | null;
  treatmentStatuses: TreatmentStatus[] | null;
  /** The first and the last day on which a treatment may have started, each as its local midnight. */
  startDate: string | null;
  endDate: string | null;
};

type Field = keyof TreatmentsFilters;

export const EMPTY_TREATMENTS_FILTERS: TreatmentsFilters = {
  patientProfileIds: null,
  assignedDoctorIds: null,
  treatmentTypeIds: null,
  involvedTeeth: null,
  treatmentLabelIds: null,
  patientLabelIds: null,
  treatmentStatuses: null,
  startDate: null,
  endDate: null,
};

const parseAsUUIDArray = createListParser(parseAsUUID);

export const treatmentFiltersParsers: { readonly [Key in Field]: UrlParser<NonNullable<TreatmentsFilters[Key]>> } = {
  patientProfileIds: parseAsUUIDArray,
  assignedDoctorIds: parseAsNullableUUIDArray,
  treatmentTypeIds: parseAsUUIDArray,
  involvedTeeth: parseAsToothIdArray,
  treatmentLabelIds: parseAsUUIDArray,
  patientLabelIds: parseAsUUIDArray,
  treatmentStatuses: createEnumArrayParser(TREATMENT_STATUS_VALUES),
  startDate: parseDateOnlyStringAsDateISOString,
  endDate: parseDateOnlyStringAsDateISOString,
};

/** The names of the filters in the URL. */
export const TREATMENT_FILTER_URL_KEYS = {
  patientProfileIds: 'patient',
  assignedDoctorIds: 'doctor',
  treatmentTypeIds: 'treatmentType',
  involvedTeeth: 'involvedTeeth',
  treatmentLabelIds: 'treatmentLabel',
  patientLabelIds: 'patientLabel',
  treatmentStatuses: 'treatmentStatus',
  startDate: 'startFrom',
  endDate: 'startTo',
} as const satisfies Record<Field, string>;

const { toUrl, fromUrl } = createUrlKeys(TREATMENT_FILTER_URL_KEYS);

/** The parsers under the names in the URL. */
export const treatmentFiltersParsersByUrlKey = toUrl(treatmentFiltersParsers);
export const treatmentsFiltersToUrl = toUrl<TreatmentsFilters>;
export const treatmentsFiltersFromUrl = fromUrl<TreatmentsFilters>;
