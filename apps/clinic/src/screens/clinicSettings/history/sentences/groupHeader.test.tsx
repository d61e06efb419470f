/*
 * Renders groups of payment audit rows in a test clinic and compares the visible text, line by
 * line, with the Arabic that staff should read. Each case goes through `tellPayment`, which builds
 * entries, groups them with the real grouping code, shows the first visible group and reads back
 * its list items. The first line is the headline from `useGroupHeader`, the second the relative
 * time, and the rest are the payment's rows. The cases share one clinic, opened before them and
 * closed after them, whose added wallet the transfer cases refer to.
 */
import type { AuditLogRow } from '@quorvelane/domain/auditEntries';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { screen } from '@testing-library/react';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { type AuditRowGroup, groupAuditRows, visibleAuditGroups } from '../model/groups';
import { AuditRowV2 } from './AuditRowV2';
import { isWalletTransferGroup, useGroupHeader } from './groupHeader';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeAll(async () => {
  clinic = await openTestClinic();
  // Archived on purpose: the first transfer case expects this wallet's name in its headline all
  // the same. `received` points to it by the id `bank`.
  const wallet = {
    id: 'bank',
    organization_id: 'clinic',
    name: 'الحساب المصرفي',
    currency: 'USD',
    archived_at: '2026-12-01',
  };
  await clinic.db.insertInto('wallets').values(wallet).execute();
});
afterAll(() => clinic.close());

/**
 * A component, because `useGroupHeader` is a hook and can't be called from the test body.
 */
function Group({ group }: { group: AuditRowGroup }) {
  const { header, relative } = useGroupHeader(group, group.rows);
  // A transfer gets no row lines, so its cases expect just two lines: headline and time.
  const lines = isWalletTransferGroup(group) ? [] : group.rows;
  return (
    <ul>
      <li>{header}</li>
      <li>{relative}</li>
      {lines.map((row) => (
        <li key={row.id}>
          <AuditRowV2 row={row} payment={group.payment} />
        </li>
      ))}
    </ul>
  );
}

/**
 * Default names for each entry. A part's own `related` is merged over them key by key at the top
 * level, so `crown` adds a treatment type and keeps the patient. Her gender is what turns "المريض"
 * into "المريضة" in the expected lines.
 */
const related = {
  patient: { id: 'layan', firstName: 'ليان', lastName: 'درويش', gender: 'female' },
  lab: { name: 'النور' },
  memberNames: { samer: 'سامر عيد' },
};
const crown = { treatmentType: { name: 'تاج زيركون' } };

type Part = { snapshot: object; related?: object };

/** What the page shows of a payment that Salma made or deleted, line by line. */
const tellPayment = async (kind: string, operation: 'INSERT' | 'DELETE', parts: readonly Part[]) => {
  // Dated four minutes back, which gives "قبل 4 دقائق" in each case.
  const entry = (id: string, table_name: string, { snapshot, related: more }: Part) => ({
    id,
    table_name,
    operation,
    created_at: new Date(Date.now() - 4 * MINUTE_MS).toISOString(),
    client_change_id: Number(id),
    batch_id: 'batch',
    performed_by_user_name: 'سلمى خوري',
    metadata: { v: 2, actor: { gender: 'female' }, snapshot, related: { ...related, ...more } },
  });
  // Entry 0 is the payment itself, and the parts follow as transactions 1, 2 and so on, tied to it
  // by `payment_group_id`. A part's snapshot is spread last, so it can replace the default
  // currency, as the EUR leg does. The cast hides absent columns from the type checker.
  const rows = [
    entry('0', 'payment_groups', { snapshot: { id: 'payment', kind } }),
    ...parts.map(({ snapshot, ...part }, index) =>
      entry(`${index + 1}`, 'transactions', {
        snapshot: { payment_group_id: 'payment', currency: 'USD', ...snapshot },
        ...part,
      }),
    ),
  ] as unknown as AuditLogRow[];
  const [group] = visibleAuditGroups(groupAuditRows(rows));
  // The key differs between neighbouring cases, so React mounts a new `Group` instead of updating
  // the previous one.
  await clinic.show(group && <Group key={`${kind}${operation}`} group={group} />);
  // The last list in document order is the group's own only as long as its rows contain no lists
  // themselves.
  const list = screen.getAllByRole('list').at(-1);
  // Drops the invisible marks for text direction and turns no-break spaces into plain ones, so
  // that the expected lines can be typed normally.
  return [...(list?.children ?? [])].map(({ textContent }) =>
    textContent?.replace(/[\u200e\u200f\u2066-\u2069]/g, '').replaceAll('\u00a0', ' '),
  );
};

/**
 * Three shares of one payment: for a treatment, to the patient's credit, and without a treatment.
 * Each must get its own wording.
 */
const paid = [
  { snapshot: { kind: 'paid_by_patient_to_organization', amount: 150, treatment_id: 'crown' }, related: crown },
  { snapshot: { kind: 'paid_by_patient_as_credit', amount: 20 } },
  { snapshot: { kind: 'paid_by_patient_to_organization', amount: 5 } },
];
/**
 * Without a wallet id, so the headline has to fall back on the currency: "محفظة دولار".
 */
const sent = { kind: 'transferred_out_of_wallet', amount: 500 };
const received = { kind: 'transferred_into_wallet', amount: 500, wallet_id: 'bank' };
const payout = { kind: 'paid_by_organization_to_organization_member', amount: 70, treatment_id: 'crown' };

// Whole arrays are compared, so an extra, absent or reordered line fails as well as a wrong word.
it.each<[string, 'INSERT' | 'DELETE', Part[], string[]]>([
  [
    'patient_payment',
    'INSERT',
    paid,
    [
      'سجّلت سلمى خوري دفعة من المريضة ليان درويش',
      'قبل 4 دقائق',
      '150 US$ لمعالجة تاج زيركون',
      '20 US$ إلى رصيد المريضة',
      '5 US$ دون تحديد معالجة',
    ],
  ],
  [
    'patient_payment',
    'DELETE',
    paid.slice(0, 1),
    ['حذفت سلمى خوري دفعة من المريضة ليان درويش', 'قبل 4 دقائق', '150 US$ كانت لمعالجة تاج زيركون'],
  ],
  [
    'wallet_transfer',
    'INSERT',
    [{ snapshot: sent }, { snapshot: received }],
    ['حوّلت سلمى خوري 500 US$ من محفظة دولار إلى الحساب المصرفي (دولار)', 'قبل 4 دقائق'],
  ],
  [
    'wallet_transfer',
    'DELETE',
    [{ snapshot: sent }, { snapshot: { ...received, amount: 450, currency: 'EUR', wallet_id: null } }],
    ['حذفت سلمى خوري تحويل 500 US$ من محفظة دولار إلى محفظة يورو (450 €)', 'قبل 4 دقائق'],
  ],
  [
    'wallet_transfer',
    'INSERT',
    [
      { snapshot: sent },
      { snapshot: { ...received, wallet_id: 'gone' }, related: { names: { gone: 'صندوق الطوارئ' } } },
    ],
    ['حوّلت سلمى خوري 500 US$ من محفظة دولار إلى صندوق الطوارئ', 'قبل 4 دقائق'],
  ],
  [
    'credit_settlement',
    'INSERT',
    [{ snapshot: { kind: 'patient_credit_applied_to_treatment', amount: 5, treatment_id: 'crown' }, related: crown }],
    ['سجّلت سلمى خوري تسديدًا من رصيد المريضة ليان درويش', 'قبل 4 دقائق', '5 US$ من رصيد المريضة لمعالجة تاج زيركون'],
  ],
  [
    'member_payout',
    'INSERT',
    [{ snapshot: { ...payout, payee_organization_association_id: 'samer' }, related: crown }],
    ['سجّلت سلمى خوري دفعة إلى سامر عيد', 'قبل 4 دقائق', '70 US$ لمعالجة تاج زيركون'],
  ],
  [
    'lab_payment',
    'DELETE',
    [{ snapshot: { kind: 'paid_by_organization_as_expense', amount: 40, lab_work_item_id: 'work' } }],
    ['حذفت سلمى خوري دفعة إلى مخبر النور', 'قبل 4 دقائق', '40 US$ كانت لعمل مخبري'],
  ],
])('shows a payment under one headline: %s, %s', async (kind, operation, parts, lines) =>
  expect(await tellPayment(kind, operation, parts)).toEqual(lines),
);
