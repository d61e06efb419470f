import { kindOfMoney } from '@quorvelane/domain/transactionKinds';
import type { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
import type { ToothId } from '#/records/teeth/toothIds';
import { getFullName } from '#/utils/getFullName';
import type { TransactionListRow } from '../list/TransactionListRow';
import { memberPayoutLabel, PAYMENT_GROUP_TITLES } from '../paymentGroups/paymentGroupTexts';
import { sharedBy } from './transactionListItems';

type About = 'title' | 'patient' | 'treatment' | 'labWork' | 'payee' | 'note';
/** What the page or the payment's row already shows, so that a row need not repeat it. */
export type AlreadyShown = Partial<Record<About, boolean>>;

export const isCredit = ({ kind }: TransactionListRow) => kindOfMoney(kind)?.credit !== undefined;

const isLabPayment = ({ lab_payee_name, lab_work_item_id }: TransactionListRow) =>
  Boolean(lab_payee_name || lab_work_item_id);

/** The kind of a transaction, in words. */
export const transactionTitle = (row: TransactionListRow, alreadyShown: AlreadyShown): string => {
  const money = kindOfMoney(row.kind);
  switch (money?.countsAs) {
    case 'income':
    case 'deposit':
      if (money.credit === -1) return alreadyShown.patient ? 'من الرصيد' : 'من رصيد المريض';
      return alreadyShown.patient ? 'دفعة' : PAYMENT_GROUP_TITLES.patient_payment;
    case 'payout':
      return alreadyShown.payee ? 'دفعة' : memberPayoutLabel(row.organization_member_roles);
    case 'expense':
      if (alreadyShown.payee) return 'دفعة';
      return isLabPayment(row) ? PAYMENT_GROUP_TITLES.lab_payment : 'نفقة';
    case 'correction':
      return 'تصحيح المحفظة';
    case 'transfer':
    case undefined:
      return 'معاملة';
  }
};

export const patientNameOf = (row: TransactionListRow) =>
  row.patient_profile_id &&
  (getFullName({ first_name: row.patient_first_name, last_name: row.patient_last_name }) || 'بدون اسم');

type WriteNumber = ReturnType<typeof useNamesakeText>;

/** The patient's name within a text, with the number that tells them from others of the same name. */
export const numberedNameOf = (row: TransactionListRow, writeNumber: WriteNumber) =>
  [patientNameOf(row), writeNumber(row.patient_number)].filter(Boolean).join(' ');

/** The same where there is no room for the badge of archived patients. */
export const patientTextOf = (row: TransactionListRow, writeNumber: WriteNumber) =>
  patientNameOf(row) && `${numberedNameOf(row, writeNumber)}${row.patient_archived_at ? ' (مؤرشف)' : ''}`;

export const payeeNameOf = (row: TransactionListRow) =>
  row.lab_payee_name ||
  getFullName({ first_name: row.organization_member_first_name, last_name: row.organization_member_last_name });

/** The payee, or else the patient, that all rows of a payment have in common. */
export const partyOf = (rows: readonly TransactionListRow[]) => {
  const [first] = rows;
  const payee = sharedBy(rows, payeeNameOf);
  const isOnePatient = sharedBy(rows, ({ patient_profile_id }) => patient_profile_id);
  return payee || (isOnePatient && first && patientNameOf(first)) || undefined;
};

type Fact = [text: string | null | undefined, about?: About];

/** What can be said about a row, the most important first. */
const factsOf = (row: TransactionListRow): Fact[] => {
  const patient: Fact = [patientNameOf(row), 'patient'];
  // Whoever may not see treatments has only their ids.
  const service: Fact = [row.treatment_id && (row.treatment_type_name || 'معالجة'), 'treatment'];
  const payee: Fact = [payeeNameOf(row), 'payee'];
  const note: Fact = [row.notes?.trim(), 'note'];
  switch (kindOfMoney(row.kind)?.countsAs) {
    case 'deposit':
      return [patient, ['إيداع رصيد'], note];
    case 'payout':
      return [payee, service, patient, note];
    case 'correction':
      // The title comes first, because the note alone wouldn't say that this is a correction.
      return [[transactionTitle(row, {}), 'title'], note];
    case 'expense':
      return isLabPayment(row)
        ? [payee, row.lab_work_item_name ? [row.lab_work_item_name, 'labWork'] : service, patient, note]
        : [[row.expense_category_name], note, service, patient];
    case 'income':
    case 'transfer':
    case undefined:
      return [patient, service, note];
  }
};

/** The secondary details of a row. The teeth come directly after their service. */
export type Details = {
  date?: string;
  before?: readonly string[];
  teeth?: readonly ToothId[];
  after?: readonly string[];
  /** Last, because notes are long. */
  notes?: readonly string[];
};

type Described = {
  main?: string;
  isMainPatient: boolean;
  /** `main` where it stands alone, as in a label. */
  name?: string;
  details: Details;
};

/** Describes a row in words, without what is already shown. `main` is the most important part. */
export const describeTransaction = (
  row: TransactionListRow,
  alreadyShown: AlreadyShown,
  writeNumber: WriteNumber,
): Described => {
  const facts = factsOf(row).flatMap(([text, about]) =>
    text && !(about && alreadyShown[about]) ? [{ text, about }] : [],
  );
  const isMainPatient = facts[0]?.about === 'patient';
  const others = facts.slice(1).filter(({ about }) => about !== 'note');
  const texts = others.map(({ text, about }) => (about === 'patient' && patientTextOf(row, writeNumber)) || text);
  const notes = facts.slice(1).flatMap(({ text, about }) => (about === 'note' ? [text] : []));
  const hasTeeth = row.tooth_ids_array.length > 0 && !alreadyShown.treatment;
  const isDone = ({ about }: { about?: About }) => about === 'treatment' || about === 'labWork';
  // The teeth come after the service, which may be `main`.
  const after = hasTeeth ? [...facts.slice(0, 1), ...others].findIndex(isDone) : -1;
  const details = after < 0 ? { before: texts } : { before: texts.slice(0, after), after: texts.slice(after) };
  return {
    main: facts[0]?.text,
    isMainPatient,
    name: isMainPatient ? numberedNameOf(row, writeNumber) : facts[0]?.text,
    details: { ...details, teeth: after < 0 ? [] : row.tooth_ids_array, notes },
  };
};
