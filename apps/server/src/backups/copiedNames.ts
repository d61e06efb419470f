import { describe, type TableName } from '@quorvelane/domain/tables';
import { RECEIVED_CURRENCY_KINDS } from '@quorvelane/domain/transactionKinds';
import { quote } from '../store/clinicTables.ts';

const fullName = (person: string) =>
  `trim(coalesce(${person}.first_name, '') || ' ' || coalesce(${person}.last_name, ''))`;

const namesOf = (table: TableName, column = 'name') =>
  `select id, ${column} from ${table} where organization_id = @clinic and ${column} <> ''`;

/** Statements that find the names of a table's rows. Of several names for one row, the first counts. */
const NAMES: { readonly [Table in TableName]?: readonly string[] } = {
  patient_profiles: [`select id, ${fullName('patient')} from patient_profiles patient where organization_id = @clinic`],
  user_organization_associations: [
    `select member.id, ${fullName('person')}
      from user_organization_associations member join user_profiles person on person.user_id = member.user_id
      where member.organization_id = @clinic`,
  ],
  wallets: [
    namesOf('wallets'),
    // The wallet that each currency has by itself is found by the currency.
    `select currency, name from default_wallet_names where organization_id = @clinic and name <> '' order by updated_at desc`,
  ],
  treatment_types: [
    `select treatment_type_id, name from treatment_type_organization_customizations
      where organization_id = @clinic and name <> '' order by created_at`,
    `select treatment_type_id, name from treatment_types_translations
      where (organization_id = @clinic or organization_id is null) and locale = 'ar_SY' and name <> ''
      order by organization_id is null`,
    `select id, name from treatment_types where organization_id = @clinic or organization_id is null`,
  ],
  // By their service.
  treatments: [
    `select treatment.id, service.name from patient_profiles patient
      cross join treatments treatment on treatment.patient_profile_id = patient.id
      cross join temp.names service on service.id = treatment.treatment_type_id
      where patient.organization_id = @clinic`,
  ],
  labs: [namesOf('labs')],
  chairs: [namesOf('chairs')],
  expense_categories: [namesOf('expense_categories')],
  patient_profile_labels: [namesOf('patient_profile_labels', 'label')],
  treatment_labels: [namesOf('treatment_labels', 'label')],
};

/**
 * A temporary table with names for the ids in other rows. It only has names of the clinic's own, whatever a row points
 * to.
 */
export const keepNames = 'create table temp.names (id text primary key, name text) without rowid';
export const findNames = Object.values(NAMES).flatMap((selects) =>
  selects.map((select) => `insert or ignore into temp.names ${select}`),
);

const received = RECEIVED_CURRENCY_KINDS.map((kind) => `'${kind}'`).join(', ');
const walletKey = `coalesce(row.wallet_id,
  case when row.kind in (${received}) then nullif(row.preferred_display_currency, '') end, row.currency)`;

/** The name that stands beside a column of a table: what it is called, and how it is found. */
export const nameBeside = (table: TableName, column: string): [name: string, sql: string] | null => {
  const isMember = table === 'user_organization_associations' && column === 'user_id';
  const to = describe(table).columns[column]?.to as TableName | undefined;
  if (!isMember && !(to && NAMES[to])) return null;
  const isPayment = table === 'transactions' && column === 'wallet_id';
  const key = isPayment ? walletKey : isMember ? 'row.id' : `row.${quote(column)}`;
  return [column.replace(/_id$/, '_name'), `(select name from temp.names where id = ${key})`];
};
