import { clinicsPartOf, isDerivedId } from '@quorvelane/domain/derivedIds';
import { mergeTexts } from '@quorvelane/domain/mergeLists';
import { describe, type TableName } from '@quorvelane/domain/tables';
import {
  BALANCE_ADJUSTMENT_KINDS,
  isOfKind,
  PATIENT_CREDIT_DEPOSIT_KINDS,
  PRICE_CURRENCY_KINDS,
} from '@quorvelane/domain/transactionKinds';
import { RefusalCode, type StoredValue, toStored, type UploadChange } from '@quorvelane/domain/upload';
import { UPLOAD_COLUMNS } from '@quorvelane/domain/uploadColumns';
import { isWrittenByMembers } from '../../rights/writeRights.ts';
import type { AnyRow } from '../../store/anyRow.ts';
import { clinicOf } from '../../store/clinicOf.ts';
import { perStore } from '../../store/perStore.ts';
import { perTable } from '../../store/perTable.ts';
import type { Store } from '../../store/store.ts';
import { pricedFor } from '../otherCurrencyAmounts.ts';
import { findMisfits, type Misfit, movesWhatHappened, tellsOfCancelled } from './appointmentPairs.ts';
import { takeDeposit } from './creditDeposits.ts';
import type { Draft } from './draft.ts';
import { foldedRows } from './foldedRows.ts';
import { isGranted, OTHER_CLINIC } from './judgeRow.ts';
import { keepLateAnswers } from './keepLateAnswers.ts';
import { mergeAnswers } from './mergeAnswers.ts';
import { notGranted, Refusal } from './Refusal.ts';
import { readChange } from './readChange.ts';
import { spendCredit } from './spentCredit.ts';
import type { Uploader } from './uploader.ts';

type Values = Record<string, StoredValue>;

/** Changes of these columns alone are dropped silently when the row was deleted meanwhile. */
const MOOT_COLUMNS = new Set<string>(['updated_at', 'order_key', 'sort_order', ...UPLOAD_COLUMNS]);

const emptyColumns = perTable((table) =>
  Object.fromEntries(Object.keys(describe(table).columns).map((name) => [name, null])),
);
const emptyRow = (table: TableName, id: string): AnyRow => ({ ...emptyColumns(table), id });

/**
 * Merges an insert into a row that another device has inserted for the same thing. Empty values overwrite nothing, and
 * the first author and time stay.
 */
const fillIn = (table: TableName, row: AnyRow, values: Values): Values => {
  const { columns } = describe(table);
  const isFixed = (name: string) => row[name] && ['added', 'author'].includes(columns[name]?.guard ?? '');
  const filled = Object.entries(values).filter(([name, value]) => value !== null && !isFixed(name));
  // Adding what exists already, such as a patient's label, is no change, and adds nothing to the history.
  const isNews = filled.some(([name, value]) => name !== 'updated_at' && value !== row[name]);
  return isNews ? Object.fromEntries(filled) : {};
};

/**
 * Two offline devices that correct the balance of the same wallet insert the same row. Their amounts must not be
 * merged.
 */
const isOtherCorrection = (stored: AnyRow, sent: Values): boolean =>
  isOfKind(BALANCE_ADJUSTMENT_KINDS, stored.kind) && (sent.kind !== stored.kind || sent.amount !== stored.amount);

const readTexts = (stored: StoredValue | undefined): string[] => JSON.parse(String(stored ?? '[]'));

const without = (values: Values, columns: readonly string[]): Values =>
  Object.fromEntries(Object.entries(values).filter(([name]) => !columns.includes(name)));

const clinicsByPart = perStore(({ sqlite }) =>
  sqlite.prepare<[string, string], string>('select id from organizations where id >= ? and id < ?').pluck(),
);

/**
 * Whether a new row's id is one that only devices of another clinic derive (see `derivedIds.ts`). Older ids
 * don't begin with their clinic's, and may still arrive from devices that were offline: they are no other clinic's.
 */
const isForOtherClinic = (store: Store, id: string, organizationId: string | null): boolean => {
  if (!isDerivedId(id)) return false;
  const part = clinicsPartOf(id);
  const clinics = clinicsByPart(store).all(part, `${part}~`);
  return clinics.length > 0 && !clinics.some((clinic) => clinic === organizationId);
};

/**
 * Whether a changed amount that is no longer there was only converted. Devices convert a price or payment anew when they
 * correct it, and meanwhile the server may have removed that amount, as after a colleague's correction: theirs must not
 * be refused for it. Money that was counted in the currency is no such amount.
 */
const isGoneConversion = (draft: Draft, table: TableName, sent: Values): boolean => {
  const priced = pricedFor(table);
  const counted = priced && draft.countedCurrenciesOf(priced);
  return !!sent.currency && counted !== undefined && !counted.has(String(sent.currency));
};

/** A treatment's new price in another currency than the one in which somebody has paid meanwhile. */
const findPaidPrice = (draft: Draft, stored: AnyRow, { currency }: Values): Misfit[] => {
  if (currency === undefined || !stored.currency || currency === stored.currency) return [];
  const isPaid = draft
    .find('transactions', { treatment_id: stored.id })
    // The answer must not tell of payments that the sender can't read.
    .some(
      ({ id, kind }) =>
        isOfKind(PRICE_CURRENCY_KINDS, kind) && draft.unseenOf('transactions', id, ['currency']).length === 0,
    );
  const reason = 'سُجّلت دفعة لهذه المعالجة في هذه الأثناء، فبقي سعرها كما كان.';
  return isPaid ? [{ reason, columns: ['amount', 'currency'] }] : [];
};

/** The columns that name a record's treatment, and what the record is called. */
const TREATMENT_OF: Partial<Record<TableName, { name: string; columns: readonly string[] }>> = {
  patient_appointments: { name: 'هذا الموعد', columns: ['treatment_id', 'treatment_type_step_id'] },
  transactions: { name: 'هذه المعاملة', columns: ['treatment_id'] },
};

/**
 * Another treatment for an appointment or for money, or none, from somebody who can't read the one that it has: they
 * could not put it back. With the patient it may change, since it is theirs.
 */
const findUnreadTreatment = (draft: Draft, table: TableName, stored: AnyRow, sent: Values): Misfit[] => {
  const { name, columns } = TREATMENT_OF[table] ?? {};
  const { treatment_id: treatmentId, patient_profile_id: patientId } = { ...stored, ...sent };
  if (!stored.treatment_id || treatmentId === stored.treatment_id || patientId !== stored.patient_profile_id) return [];
  if (!columns || draft.unseenOf('treatments', String(stored.treatment_id), ['patient_profile_id']).length === 0)
    return [];
  return [{ reason: `لا تتيح لك صلاحياتك رؤية معالجة ${name}، فبقيت كما كانت.`, columns }];
};

/**
 * Applies one change to the draft. Returns refusals of single columns that were left out; throws one that refuses the
 * transaction.
 */
export const draftChange = (store: Store, draft: Draft, uploader: Uploader, change: UploadChange): Refusal[] => {
  const folded = foldedRows(store);
  const { table, id: sentId, values } = readChange(change);
  let sent = values;
  // Refused before any row is read: some ids can be guessed, and the answer must not tell whether they exist.
  if (!isWrittenByMembers(table)) throw notGranted(change);
  const { columns } = describe(table);
  // A stored row with the sent id comes first: somebody in another clinic may have had the same id folded.
  const keptId = (name: TableName, given: string) =>
    describe(name).oneFor && !draft.read(name, given) ? folded.keptId(name, given) : given;
  const id = keptId(table, sentId);
  const stored = draft.read(table, id) as AnyRow | undefined;

  if (change.operation === 'delete') {
    draft.put(table, id, undefined, change);
    return [];
  }
  for (const [name, value] of Object.entries(sent)) {
    const target = columns[name]?.to as TableName | undefined;
    if (target && value) sent[name] = keptId(target, String(value));
  }
  if (
    table === 'patient_appointment_status_events' &&
    draft.withoutNewStatus.has(String(sent.patient_appointment_id))
  ) {
    return [new Refusal(RefusalCode.DoesNotFit, 'تغيّرت حالة الموعد في هذه الأثناء.', change)];
  }

  const { response_json: knownAnswers } = change.previous ?? {};
  if (table === 'filled_forms' && stored && sent.response_json && typeof knownAnswers === 'string') {
    const merged = mergeAnswers(sent.response_json, knownAnswers, stored.response_json ?? null);
    const isFinal = draft.readFirst(table, id)?.finalized_at;
    if (isFinal && merged !== stored.response_json) return [keepLateAnswers(draft, stored, sent, knownAnswers, change)];
    sent.response_json = merged;
  }
  for (const [name, value] of Object.entries(change.previous ?? {})) {
    const column = columns[name];
    const known = column?.kind === 'list' ? toStored(column, value) : undefined;
    if (!stored || !sent[name] || known === undefined) continue;
    const versions = { before: readTexts(known), mine: readTexts(sent[name]), theirs: readTexts(stored[name]) };
    sent[name] = JSON.stringify(mergeTexts(versions));
  }

  const isInsert = change.operation === 'insert';
  if (isInsert && draft.knownCredit.has(String(sent.transaction_id))) return [];
  if (isInsert && !stored && isForOtherClinic(store, sentId, clinicOf(draft.read, table, { ...sent, id }))) {
    throw new Refusal(RefusalCode.OtherClinic, OTHER_CLINIC, change);
  }
  const isMoney = isInsert && table === 'transactions' && draft.unseenOf(table, id, Object.keys(sent)).length === 0;
  if (isMoney && stored && isOtherCorrection(stored, sent)) {
    throw new Refusal(RefusalCode.DoesNotFit, 'صُحّحت هذه المحفظة في هذه الأثناء، وتلزم مراجعة رصيدها.', change);
  }
  // A stored deposit that devices restore is no second one: it may have been corrected since its amount was noted.
  const isKnownBack = uploader.restores && stored !== undefined;
  if (isMoney && !isKnownBack && isOfKind(PATIENT_CREDIT_DEPOSIT_KINDS, sent.kind)) {
    const taken = takeDeposit(store, stored, id, sent);
    if (!taken) {
      draft.knownCredit.set(id, change);
      return [];
    }
    sent = taken;
  }
  if (isMoney && !uploader.restores) {
    const spent = spendCredit(draft, sent, change);
    if (!spent) {
      draft.knownCredit.set(id, change);
      return [];
    }
    sent = spent;
  }
  const known = stored ?? (isInsert ? draft.findTwin(table, sent) : undefined);
  const row = known ?? (isInsert ? emptyRow(table, id) : undefined);
  if (!row) {
    // Deleting a wallet also clears `wallet_id` in transactions that a colleague has deleted meanwhile.
    const isMoot = ([name, value]: [string, StoredValue]) =>
      MOOT_COLUMNS.has(name) || (name === 'wallet_id' && value === null);
    if (Object.entries(sent).every(isMoot) || isGoneConversion(draft, table, sent)) return [];
    throw new Refusal(RefusalCode.DoesNotFit, 'حُذف هذا السجل في هذه الأثناء.', change);
  }

  if (row.id !== id) folded.fold(table, id, row.id);
  // A deleted row that is inserted again loses the values that are not sent.
  const unseen = draft.unseenOf(table, row.id, Object.keys(known ? sent : columns));
  const isFilledIn = isInsert && known !== undefined;
  const written = isInsert ? fillIn(table, row, isFilledIn ? without(sent, unseen) : sent) : sent;

  if (table === 'patient_appointments' && tellsOfCancelled(row, written)) {
    const restored = { ...row, status: written.status, canceled_at: null } as AnyRow;
    const clinic = clinicOf(draft.readFirst, table, row);
    if (isGranted(draft, uploader, clinic, { table, before: row, after: restored })) written.canceled_at = null;
  }
  // The device would have reset the status itself, had it known what was said to have happened at the former time.
  if (table === 'patient_appointments' && movesWhatHappened(row, written)) written.status = 'scheduled';
  const misfits = table === 'patient_appointments' ? findMisfits(row, written) : [];
  misfits.push(...findUnreadTreatment(draft, table, row, written));
  if (table === 'treatments' && !unseen.includes('currency')) misfits.push(...findPaidPrice(draft, row, written));
  const refusals = misfits.map(({ reason }) => new Refusal(RefusalCode.DoesNotFit, reason, change));
  if (misfits.some((misfit) => !misfit.columns)) throw refusals[0];
  for (const column of misfits.flatMap((misfit) => misfit.columns ?? [])) {
    delete written[column];
    if (column === 'status') draft.withoutNewStatus.add(id);
  }
  const isAddedAgain = isFilledIn && unseen.length > 0 && Object.keys(written).length === 0;
  draft.put(table, row.id, { ...row, ...written }, change, isFilledIn ? { isAddedAgain } : { unseen });
  return refusals;
};
