import { currencyLongName } from '@quorvelane/domain/currencyNames';
import type { DescribeFilter } from '#/library/export/ExportConfig';
import { LAB_PAYMENT_STATUS_LABELS, type LabPaymentStatus } from '#/records/labs/labAccount/labWorkItemsFilters';
import { type LabWorkStatus, labWorkStatusText } from '#/records/labs/labWorkStatus';
import { dayInFile, doctorsLine, lineOf, patientsLine, servicesLine } from '#/records/treatments/list/treatmentExport';

/** Mentions a filter even if the chosen names are unknown: a filtered file must not pass for the whole account. */
const ofChosen =
  (
    title: string,
    line: (title: string) => DescribeFilter<readonly string[]>,
  ): DescribeFilter<readonly (string | null)[]> =>
  async (ids, db, organizationId) => {
    const chosen = ids.filter((id) => id !== null);
    return chosen.length > 0 ? ((await line(title)(chosen, db, organizationId)) ?? `${title}: `) : null;
  };

export const describePatients = ofChosen('المرضى', patientsLine);
export const describeTreatmentTypes = ofChosen('الخدمات', servicesLine);
export const describeDoctors = ofChosen('الأطباء', doctorsLine);

/** A lab's services, which are chosen by name. */
export const describeServices = (names: readonly string[]) => lineOf('الخدمات المخبرية', names);

/** The first or the last day: each has a line of its own in the file. */
export const describeDayRange = (label: string, from: Date | null, to: Date | null, locale: string) => {
  if (from) return `${label}: من ${dayInFile(from, locale)}`;
  return to && `${label}: حتى ${dayInFile(to, locale)}`;
};

export const describeCurrency = (code: string) => lineOf('العملة', [currencyLongName(code, 'ar')]);

export const describeLabWorkStatuses = (statuses: readonly LabWorkStatus[]) =>
  lineOf('حالة العمل المخبري', statuses.map(labWorkStatusText));

export const describeLabPaymentStatuses = (statuses: readonly LabPaymentStatus[]) =>
  lineOf(
    'حالة الدفع',
    statuses.map((status) => LAB_PAYMENT_STATUS_LABELS[status]),
  );
