import { getFullName } from '#/utils/getFullName';

/** The details that tell payable items of the same name apart. */
export type DescribedPayable = {
  patient_first_name: string | null;
  patient_last_name: string | null;
  /** What it belongs to, as lab work to a treatment. */
  part_of?: string | null;
  starts_at?: string | null;
  /** Shown only where there is no `starts_at`. */
  created_at: string | null;
};

type FormatDate = (date: Date) => string;

const dateText = ({ starts_at, created_at }: DescribedPayable, formatDate: FormatDate) => {
  if (starts_at) {
    const start = new Date(starts_at);
    return `${start.getTime() > Date.now() ? 'تبدأ' : 'بدأت'} ${formatDate(start)}`;
  }
  return created_at && `أضيفت ${formatDate(new Date(created_at))}`;
};

export const payableRowSubtitle = (row: DescribedPayable, formatDate: FormatDate): string => {
  const patient = getFullName({ first_name: row.patient_first_name, last_name: row.patient_last_name });
  return [patient, row.part_of, dateText(row, formatDate)].filter(Boolean).join(' • ');
};
