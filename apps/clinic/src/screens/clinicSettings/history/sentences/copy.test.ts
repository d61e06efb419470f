/*
 * Checks which templates the two choosing functions of `./copy` return, and which gender `pick`
 * falls back to. The tables of cases compare against entries of `COPY` itself, so rewording a
 * sentence leaves them valid, while a changed order of the conditions makes them fail. Just the
 * last test spells out Arabic text.
 */
import { expect, it } from 'vitest';
import { COPY, paymentHeadlineTemplate, pick, transactionLineTemplate } from './copy';

/**
 * The least that can be known of a transaction. Each case spreads its own facts over this, so a
 * case shows just what differs.
 */
const nothing = {
  kind: null,
  inPaymentGroup: false,
  hasPatient: false,
  hasTreatment: false,
  hasTreatmentName: false,
  hasLabWork: false,
};
const CREDIT = 'paid_by_patient_as_credit';
const APPLIED = 'patient_credit_applied_to_treatment';

// A credit deposit without a patient falls back to the general sentence, because the deposit
// sentence names the patient.
it.each<[keyof typeof COPY.rows.transactions, object]>([
  ['creditDeposit', { kind: CREDIT, hasPatient: true }],
  ['insertWithoutPatient', { kind: CREDIT }],
  ['creditApplied', { kind: APPLIED, hasPatient: true, hasTreatment: true, hasTreatmentName: true }],
  ['creditAppliedUnnamed', { kind: APPLIED, hasPatient: true, hasTreatment: true }],
  ['insertWithPatient', { kind: 'paid_by_patient_to_organization', hasPatient: true, hasTreatmentName: true }],
  ['insertWithoutPatient', {}],
])('uses "%s" for a transaction that was added outside a payment, and nothing for its deletion: %j', (entry, facts) => {
  const template = COPY.rows.transactions[entry];
  // The function builds a new object on each call, so this compares by value.
  expect(transactionLineTemplate({ ...nothing, ...facts, operation: 'INSERT' })).toEqual({
    type: 'sentence',
    template,
  });
  expect(transactionLineTemplate({ ...nothing, ...facts, operation: 'DELETE' })).toBeNull();
});

const shares = COPY.rows.paymentShare;

// The `toTreatment` case sets every treatment and lab fact, which proves that a treatment's name
// outranks the lab work. The `creditDeposit` case shows in the same way that the kind of credit
// outranks a treatment's name.
it.each<[keyof typeof shares, keyof typeof shares, object]>([
  ['creditDeposit', 'removedCreditDeposit', { kind: CREDIT, hasTreatmentName: true }],
  ['creditApplied', 'removedCreditApplied', { kind: APPLIED, hasTreatmentName: true }],
  ['creditAppliedUnnamed', 'removedCreditAppliedUnnamed', { kind: APPLIED, hasTreatment: true }],
  ['toTreatment', 'removedToTreatment', { hasTreatment: true, hasTreatmentName: true, hasLabWork: true }],
  ['toUnnamedTreatment', 'removedToUnnamedTreatment', { hasTreatment: true, hasLabWork: true }],
  ['toLabWork', 'removedToLabWork', { hasLabWork: true }],
  ['unassigned', 'removedUnassigned', { hasPatient: true }],
])('uses "%s" for an added part of a payment, and "%s" for a deleted one', (added, removed, facts) => {
  const lineOf = (operation: 'INSERT' | 'DELETE') =>
    transactionLineTemplate({ ...nothing, ...facts, operation, inPaymentGroup: true });
  expect(lineOf('INSERT')).toEqual({ type: 'share', template: shares[added] });
  expect(lineOf('DELETE')).toEqual({ type: 'share', template: shares[removed] });
});

/**
 * `delete` is a reserved word and can't name a variable, hence `deleted`.
 */
const { insert, delete: deleted, deleteWalletTransfer } = COPY.group.payment;

// The kind "constructor" proves that a name inherited from `Object.prototype` isn't taken for a
// template. The last case has a payee, which makes no difference to a deletion.
it.each([
  ['INSERT', 'wallet_transfer', false, insert.wallet_transfer],
  ['INSERT', 'patient_payment', false, insert.patient_payment],
  ['INSERT', 'member_payout', true, insert.member_payout],
  ['INSERT', 'member_payout', false, insert.member_payout_unnamed],
  ['INSERT', 'constructor', false, insert.other],
  ['INSERT', null, true, insert.other],
  ['DELETE', 'wallet_transfer', false, deleteWalletTransfer],
  ['DELETE', 'patient_payment', true, deleted],
] as const)('has a headline for a payment: %s %s, with a payee: %s', (operation, kind, hasPayee, template) =>
  expect(paymentHeadlineTemplate({ operation, kind, hasPayee })).toBe(template),
);

it('has feminine and masculine forms, and uses the masculine for an unknown gender', () => {
  const entry = COPY.rows.patient_profiles.insert;
  expect((['female', 'male', null] as const).map((gender) => pick(entry, gender))).toEqual([
    'أضافت {actor} المريض {patient}',
    'أضاف {actor} المريض {patient}',
    'أضاف {actor} المريض {patient}',
  ]);
});
