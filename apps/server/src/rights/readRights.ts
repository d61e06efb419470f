import { describe, type ReadRight, type TableName } from '@quorvelane/domain/tables';
import { kindOfMoney } from '@quorvelane/domain/transactionKinds';
import type { ReadRow } from '../store/clinicOf.ts';

/**
 * Those members of a clinic who may have a row on their devices. The sync sends rows in buckets, one for each audience,
 * so an audience is a text: a permission such as `patients.view`, `members` for all, or a kind of work and the member
 * whose it is, as in `treatments@<member>`. Of several joined by "+", one is enough.
 *
 * A device can hold a row in one version only. So treatments have two audiences: `prices@<member>` gets them with their
 * prices, `unpriced@<member>` without.
 */
export type Audience = string;

type Row = Readonly<Record<string, unknown>>;
export type FindRows = (table: TableName, where: Record<string, string>) => readonly Row[];

export type Viewer = { memberId: string; may(permission: string): boolean };

/** The permissions to read each kind of work: the member's own, and everybody else's. */
const readPermissions = {
  treatments: ['own_treatments.read', 'non_own_treatments.read_basic'],
  appointments: ['own_appointments.read', 'non_own_appointments.read_basic'],
  transactions: ['own_transactions.read', 'non_own_transactions.read'],
  expenses: ['own_org_expenses.read', 'non_own_org_expenses.read'],
  tasks: ['own_tasks.read', 'non_own_tasks.read'],
} as const;
type Work = keyof typeof readPermissions;

/** A treatment's price is for its doctor, and for colleagues who may see it, take money for it or add it up. */
const othersPrices = [
  'non_own_treatments.read_extra',
  'non_own_transactions.read',
  'non_own_transactions.add',
  'insights.view',
];

const isWork = (text: string): text is Work => Object.hasOwn(readPermissions, text);

/** Work that nobody is assigned to is nobody's own. */
const NOBODY = '-';
const workOf = (work: Work | 'prices' | 'unpriced', memberId: unknown): Audience =>
  `${work}@${typeof memberId === 'string' && memberId ? memberId : NOBODY}`;

/** The row itself, or the nearest one above it that is of the wanted table: a note's treatment, for example. */
const ancestor = (wanted: TableName, table: TableName, row: Row, read: ReadRow): Row | undefined => {
  if (table === wanted) return row;
  for (const [column, { to }] of Object.entries(describe(table).columns)) {
    if (to !== wanted && !(to === 'lab_work_items' && wanted === 'treatments')) continue;
    const id = row[column];
    const parent = typeof id === 'string' ? read(to as TableName, id) : undefined;
    const found = parent && ancestor(wanted, to as TableName, parent, read);
    if (found) return found;
  }
  return undefined;
};

const join = (audiences: readonly Audience[]): Audience =>
  [...new Set(audiences.flatMap((audience) => audience.split('+')))].join('+');

const audienceOfMoney = (row: Row | undefined, read: ReadRow): Audience => {
  const treatment = row && ancestor('treatments', 'transactions', row, read);
  const byTreatment = workOf('transactions', treatment?.assigned_organization_member_id);
  const byExpense = workOf('expenses', row?.created_by_member_id);
  switch (kindOfMoney(row?.kind)?.countsAs) {
    case 'expense':
      // What a lab was paid belongs to the treatment and to the expenses. Whoever sees only one of them must see the
      // payment, too, or would pay again.
      return row?.treatment_id || row?.lab_work_item_id ? join([byTreatment, byExpense]) : byExpense;
    case 'payout': {
      // A payee keeps seeing the payout when the treatment has another doctor now.
      const byPayee = workOf('transactions', row?.payee_organization_association_id);
      return row?.treatment_id ? join([byTreatment, byPayee]) : byPayee;
    }
    case 'correction':
      return 'wallet_balancing.read';
    case 'transfer':
      return 'wallet_transfers.read';
    case 'income':
    case 'deposit':
    case undefined:
      return row?.treatment_id ? byTreatment : 'non_own_transactions.read';
  }
};

/** The audience of a clinic's row; empty when nobody may have it. */
export const audienceOf = (table: TableName, row: Row, read: ReadRow, find: FindRows = () => []): Audience => {
  const right = describe(table).read;
  switch (right) {
    case 'treatments':
      return workOf('treatments', ancestor('treatments', table, row, read)?.assigned_organization_member_id);
    case 'prices': {
      const doctor = ancestor('treatments', table, row, read)?.assigned_organization_member_id;
      const whole = workOf('prices', doctor);
      return table === 'treatments' ? `${whole}+${workOf('unpriced', doctor)}` : whole;
    }
    case 'appointments':
      return workOf(
        'appointments',
        ancestor('patient_appointments', table, row, read)?.assigned_organization_member_id,
      );
    case 'transactions':
      return audienceOfMoney(ancestor('transactions', table, row, read), read);
    case 'payments': {
      const rows = find('transactions', { payment_group_id: String(row.id) });
      return join(rows.map((paid) => audienceOfMoney(paid, read)));
    }
    case 'tasks':
      return workOf('tasks', ancestor('todos', table, row, read)?.assigned_organization_member_id);
    case 'colleagues':
    case 'files':
      return 'members';
    default:
      return right;
  }
};

export const isOfTreatments = (audience: Audience): boolean => /^(treatments|prices|unpriced)@/.test(audience);

/** The columns of a row that an audience does not get. */
export const hiddenFrom = (audience: Audience, table: TableName): string[] =>
  audience.startsWith('unpriced@')
    ? Object.entries(describe(table).columns).flatMap(([column, { price }]) => (price ? [column] : []))
    : [];

/**
 * Whether a member may have the rows of an audience.
 *
 *     mayRead('treatments@m1', { memberId: 'm1', may }) // asks for own_treatments.read
 */
export const mayRead = (audience: Audience, { memberId, may }: Viewer): boolean =>
  audience.split('+').some((right) => {
    if (right === 'members') return true;
    const [work = '', owner] = right.split('@');
    const isOwn = owner === memberId;
    const mayReadWork = (wanted: Work) => may(readPermissions[wanted][isOwn ? 0 : 1]);
    if (isWork(work)) return mayReadWork(work);
    if (work !== 'prices' && work !== 'unpriced') return may(right);
    // A device can hold a row in one version only: with its price or without.
    return mayReadWork('treatments') && (isOwn || othersPrices.some(may)) === (work === 'prices');
  });

/** One audience for each case that rows with this right may be in: the member's own work, others' work, and so on. */
const allAudiences = (right: ReadRight, memberId: string): Audience[] => {
  const of = (...kinds: (Work | 'prices')[]) => kinds.flatMap((kind) => [workOf(kind, memberId), workOf(kind, NOBODY)]);
  switch (right) {
    case 'treatments':
    case 'prices':
    case 'appointments':
    case 'tasks':
      return of(right);
    case 'transactions':
    case 'payments':
      return [...of('transactions', 'expenses'), 'wallet_balancing.read', 'wallet_transfers.read'];
    case 'everyone':
    case 'user':
    case 'colleagues':
    case 'files':
      return ['members'];
    default:
      return [right];
  }
};

/** Whether a member may have every row with this right. */
export const mayReadAll = (right: ReadRight, viewer: Viewer): boolean =>
  allAudiences(right, viewer.memberId).every((audience) => mayRead(audience, viewer));
