import { DAY_MS } from '@quorvelane/domain/durations';
import { type ColumnName, describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import { walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import { RefusalCode, type StoredValue } from '@quorvelane/domain/upload';
import { mayWrite } from '../../rights/writeRights.ts';
import type { AnyRow } from '../../store/anyRow.ts';
import { clinicOf } from '../../store/clinicOf.ts';
import { perTable } from '../../store/perTable.ts';
import { whenGone } from '../whenGone.ts';
import type { Draft, DraftedRow } from './draft.ts';
import { keepMoneyOfGone } from './keepMoneyOfGone.ts';
import { findMoneyFault, type MoneyFault } from './moneyFaults.ts';
import { notGranted, Refusal } from './Refusal.ts';
import type { Uploader } from './uploader.ts';

export const OTHER_CLINIC = 'يعود هذا السجل إلى عيادة أخرى.';

/** The clinic that the row stays in; undefined for rows of a person. */
const judgeClinic = (draft: Draft, { table, before, after, change }: DraftedRow): string | undefined => {
  const from = before && clinicOf(draft.readFirst, table, before);
  const to = after && clinicOf(draft.read, table, after);
  const { clinicBy, shared } = describe(table);
  if (after && !to && clinicBy && !shared && table !== 'files') {
    throw new Refusal(RefusalCode.DoesNotFit, 'حُذف ما يتبع له هذا السجل في هذه الأثناء.', change);
  }
  if (before && after && from !== to) throw new Refusal(RefusalCode.OtherClinic, OTHER_CLINIC, change);
  return to ?? from ?? undefined;
};

type RowWrite = Pick<DraftedRow, 'table' | 'before' | 'after'> & Partial<Pick<DraftedRow, 'unseen'>>;

/** Whether the uploader holds in the clinic what the write needs. */
export const isGranted = (
  draft: Draft,
  uploader: Uploader,
  organizationId: string | null | undefined,
  { table, before, after, unseen }: RowWrite,
): boolean => {
  const found = organizationId ? uploader.rightsIn(organizationId) : undefined;
  const rights = found && 'may' in found ? found : undefined;
  return mayWrite(
    { table, before: before as StoredRow<TableName>, after: after as StoredRow<TableName>, unseen },
    {
      viewer: { userId: uploader.userId, memberId: rights?.memberId ?? '', roles: rights?.roles ?? [] },
      read: draft.readFirst,
      find: draft.findStored,
      isNew: draft.isNew,
    },
    (permission) => rights?.may(permission) ?? false,
  );
};

const GONE = 'حُذف ما يرتبط بهذا السجل في هذه الأثناء.';

/** `cause`: why the row needs another right than the one with which it was written. */
const judgeRights = (
  draft: Draft,
  uploader: Uploader,
  row: DraftedRow,
  organizationId: string | undefined,
  cause: string | undefined,
): void => {
  const { table, after, change, unseen } = row;
  const before = row.isAddedAgain ? undefined : row.before;
  const rights = organizationId ? uploader.rightsIn(organizationId) : undefined;
  if (rights && 'code' in rights) throw new Refusal(rights.code, rights.reason, change);
  if (isGranted(draft, uploader, organizationId, { table, before, after, unseen })) return;
  if (!rights?.isLocked) throw cause ? new Refusal(RefusalCode.DoesNotFit, cause, change) : notGranted(change);
  throw new Refusal(RefusalCode.Forbidden, 'العيادة مجدولة للحذف، وبياناتها للقراءة فقط.', change);
};

const references = perTable((table) =>
  Object.entries(describe(table).columns).flatMap(([column, { to }]) =>
    to ? [{ column, to: to as TableName, fate: whenGone(table, column) }] : [],
  ),
);

/** Each row that the changed row names must be one of the same clinic, or of the catalogue that all share. */
const judgeReferences = (draft: Draft, row: DraftedRow, organizationId: string | undefined): AnyRow | undefined => {
  const { table, before, after, change } = row;
  let kept = after;
  for (const { column, to, fate } of references(table)) {
    const id = after?.[column];
    if (!kept || !id || id === before?.[column]) continue;
    const target = draft.read(to, String(id));
    if (target) {
      const clinic = clinicOf(draft.read, to, target as AnyRow);
      // A person's picture can't become a clinic's document: it would be deleted along with that.
      const isPersons = to === 'files' && !clinic && organizationId !== undefined;
      if (isPersons || (clinic && clinic !== organizationId))
        throw new Refusal(RefusalCode.OtherClinic, OTHER_CLINIC, change);
      continue;
    }
    if (!fate) throw new Refusal(RefusalCode.DoesNotFit, GONE, change);
    if (fate === 'clear') kept = { ...kept, [column]: null };
    if (fate === 'remove') kept = undefined;
  }
  return kept;
};

/** Work without a network arrives late, but an older time is taken for that of a wrong clock. */
const BELIEVABLE_DAYS = 90;

/** When a new row was added: the time that its device says, if that can be true, or else that of its arrival. */
export const timeAdded = ({ arrivedAt }: Uploader, sent: StoredValue | undefined): string => {
  const earliest = new Date(Date.parse(arrivedAt) - BELIEVABLE_DAYS * DAY_MS).toISOString();
  return typeof sent === 'string' && sent >= earliest && sent <= arrivedAt ? sent : arrivedAt;
};

const guardedColumns = perTable((table) =>
  Object.entries(describe(table).columns).flatMap(([column, { guard }]) => (guard ? [{ column, guard }] : [])),
);

/**
 * The row with the columns that no device decides (`guard` in `tables.ts`) set back to their stored or required values.
 */
const guardValues = (
  uploader: Uploader,
  row: DraftedRow,
  after: AnyRow,
  organizationId: string | undefined,
): AnyRow => {
  const { table, before, change, unseen } = row;
  const kept: AnyRow = { ...after };
  for (const { column, guard } of guardedColumns(table)) {
    const [was, sent = null] = [before?.[column], after[column]];
    if (guard === 'author') kept[column] = uploader.authorOf(organizationId, sent, was);
    if (guard === 'added') kept[column] = was ?? timeAdded(uploader, sent);
    // What is restored keeps its time: hours that have the same one are known to be one week.
    if (guard === 'past' && !uploader.restores && String(sent ?? '') > uploader.arrivedAt) {
      kept[column] = uploader.arrivedAt;
    }
    if (guard === 'arrival' && sent === 'succeeded' && !uploader.restores) kept[column] = was ?? 'queued';
    if (was === undefined || (sent === was && !unseen.has(column))) continue;
    if (guard === 'server') throw new Refusal(RefusalCode.Forbidden, 'لا يُعدّل هذه القيمة إلا الخادم.', change);
    if (guard === 'filled' && String(sent ?? '').trim() === '') kept[column] = was;
  }
  return kept;
};

const MONEY_FAULTS: Readonly<Record<MoneyFault, string>> = {
  rewritten: 'لا يتغيّر نوع المعاملة المالية ولا صاحبها ولا دفعتها بعد تسجيلها.',
  other_patient: 'تخصّ المعالجة مريضًا آخر.',
  other_treatment: 'يخصّ العمل المخبري معالجة أخرى.',
  nobodys: 'لا تقول هذه الدفعة لمن دُفعت.',
  other_payment: 'تعود هذه الدفعة إلى مريض آخر أو إلى نوع آخر من المعاملات.',
};

const judgeMoney = (draft: Draft, { table, before, change }: DraftedRow, after: AnyRow): AnyRow => {
  const versions = { before: before as StoredRow<TableName> | undefined, after: after as StoredRow<TableName> };
  const fault = findMoneyFault(table, versions, { read: draft.read, find: draft.findStored });
  if (fault) throw new Refusal(RefusalCode.DoesNotFit, MONEY_FAULTS[fault], change);
  const wallet =
    table === 'transactions' && after.wallet_id ? draft.read('wallets', String(after.wallet_id)) : undefined;
  // No wallet holds money of another currency: that lies in its own currency's default one.
  const currencyOf = (row: AnyRow) => walletCurrencyOf(row as StoredRow<'transactions'> & { currency: string });
  const isMisplaced = wallet?.currency && currencyOf(after) !== wallet.currency;
  const isMoved = !before || before.wallet_id !== after.wallet_id || currencyOf(before) !== currencyOf(after);
  return isMisplaced && isMoved ? { ...after, wallet_id: null } : after;
};

/** Columns that a second device may send when it finalises the same answers: the first time counts, silently. */
const HARMLESS_IN_FINALISED = new Set<string>(['finalized_at', 'updated_at'] satisfies ColumnName<'filled_forms'>[]);

/** A finalised form is only read, or deleted: a device that had not heard of it can't replace its answers. */
const judgeFinalised = ({ table, before, change, unseen }: DraftedRow, after: AnyRow): AnyRow => {
  if (table !== 'filled_forms' || !before?.finalized_at) return after;
  const isChanged = (name: string) => unseen.has(name) || after[name] !== before[name];
  if (Object.keys(after).some((name) => !HARMLESS_IN_FINALISED.has(name) && isChanged(name))) {
    throw new Refusal(RefusalCode.DoesNotFit, 'اعتُمد هذا النموذج في هذه الأثناء، فبقيت أجوبته كما اعتُمدت.', change);
  }
  return before;
};

/** The row as it may be written. Throws the refusal of the whole transaction. */
export const judgeRow = (draft: Draft, uploader: Uploader, sent: DraftedRow): AnyRow | undefined => {
  // The treatment of a payment that a device brings back may only follow later: until then the payment is refused.
  const kept = uploader.restores ? undefined : keepMoneyOfGone(draft, sent);
  const row = { ...sent, after: kept ?? sent.after };
  const organizationId = judgeClinic(draft, row);
  judgeRights(draft, uploader, row, organizationId, kept ? GONE : undefined);
  const after = judgeReferences(draft, row, organizationId);
  return after && guardValues(uploader, row, judgeFinalised(row, judgeMoney(draft, row, after)), organizationId);
};
