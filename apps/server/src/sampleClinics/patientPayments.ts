import { roundToCents } from '@quorvelane/domain/currencies';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { CashBook, MoneyRow, Payment } from './cashBook.ts';
import type { Currency, Draft, Drafting } from './draft.ts';
import type { Patient } from './patients.ts';
import type { Treatment } from './treatments.ts';
import type { Wallets } from './wallets.ts';

/** A patient leaves after a visit of a treatment; `isLast` when nothing is left to do. */
type Visit = { treatment: Treatment; at: string; isLast: boolean };
type Part = { treatment: Treatment; amount: number };

/** Lists show payments that are due above all others: hundreds of promises would hide the clinic's days. */
const MAX_PROMISES = 10;

const sumOf = (sums: readonly { amount: number }[]) => sums.reduce((total, { amount }) => total + amount, 0);
const owed = ({ quoted, paid }: Treatment) => roundToCents(quoted - sumOf(paid));

const visitsOf = ({ treatments }: Patient): Visit[] =>
  treatments
    .flatMap((treatment) =>
      treatment.visits.map((at, index) => ({
        treatment,
        at,
        isLast: treatment.isDone && index === treatment.visits.length - 1,
      })),
    )
    .sort((a, b) => (a.at < b.at ? -1 : 1));

/** What patients pay on their way out, each in their own manner. */
export function* addPatientPayments(
  draft: Draft,
  cashBook: CashBook,
  patients: readonly Patient[],
  { wallets, recordedBy }: { wallets: Wallets; recordedBy: string },
): Drafting {
  const { random, calendar, convert, country, currencies } = draft;

  const rowOf = ({ treatment, amount }: Part): MoneyRow => ({
    kind: 'paid_by_patient_to_organization',
    amount,
    currency: treatment.currency,
    treatment_id: treatment.id,
    patient_profile_id: treatment.patient.id,
  });

  /** Mostly the treatment's currency; some have only other cash with them, or come from abroad. */
  const handedOver = ({ currency }: Treatment, at: string): Currency => {
    if (random.chance(0.03) && currencies.includes('EUR')) return 'EUR';
    return currency === country.currency && random.chance(0.8) ? currency : country.cashOn(at);
  };

  const creditExcess = ({ treatment, amount }: Part, payment: Payment) => {
    const notes = `تم تحويل المبلغ المدفوع زيادة عن المعالجة "${treatment.service.name}" إلى رصيد المريض`;
    const kept = { kind: 'paid_by_patient_as_credit', patient_profile_id: treatment.patient.id } as const;
    const row = { ...kept, amount, currency: treatment.currency, notes };
    cashBook.payTogether('credit_conversion', [row], { ...payment, notes: null });
  };

  const pay = (parts: readonly Part[], at: string, notes?: string) => {
    const due = parts.filter(({ amount }) => amount > 0);
    const [first] = due;
    if (!first) return;
    const paidIn = handedOver(first.treatment, at);
    const payment: Payment = { at, paidIn, recordedBy, notes, walletId: wallets.forPayment(paidIn, at) };
    const rows = due.map(({ treatment, amount }) => {
      // Of what was paid before the price was lowered, some is the patient's credit by now.
      const excess = roundToCents(sumOf(treatment.paid) + amount - treatment.amount);
      const credited = excess > 0 && random.chance(0.5) ? excess : 0;
      if (credited) creditExcess({ treatment, amount: credited }, payment);
      const kept = { treatment, amount: roundToCents(amount - credited) };
      treatment.paid.push({ at, amount: kept.amount });
      return rowOf(kept);
    });
    cashBook.pay('patient_payment', rows, payment);
  };

  let promises = 0;
  const promise = (part: Part, at: string, dueAt: string) => {
    if (part.amount <= 0 || promises >= MAX_PROMISES) return;
    promises += 1;
    cashBook.expect(rowOf(part), { dueAt, at, recordedBy });
  };

  /** Pays what is owed when a treatment ends, sometimes only the next time. */
  const promptly = ({ treatment, at, isLast }: Visit) => {
    if (!isLast || random.chance(0.12)) return;
    const finished = treatment.patient.treatments.filter(({ isDone, visits }) => isDone && String(visits.at(-1)) <= at);
    pay(
      finished.map((it) => ({ treatment: it, amount: owed(it) })),
      at,
    );
  };

  /** Pays a part at each visit, and the next one is written down. */
  const byParts = ({ treatment, at, isLast }: Visit) => {
    const { quoted, service, nextVisitAt, visits } = treatment;
    const part = Math.ceil(quoted / (service.visits ?? 1));
    const amount = isLast ? owed(treatment) : Math.min(owed(treatment), part);
    pay([{ treatment, amount }], at, random.chance(0.3) ? 'دفعة على الحساب' : undefined);
    if (nextVisitAt && at === visits.at(-1)) {
      promise({ treatment, amount: Math.min(owed(treatment), part) }, at, nextVisitAt);
    }
  };

  /** Pays half at the beginning, and promises the rest for the month after. */
  const slowly = ({ treatment, at }: Visit) => {
    if (at !== treatment.visits[0]) return;
    pay([{ treatment, amount: Math.ceil(treatment.quoted / 2) }], at);
    const dueAt = new Date(Date.parse(at) + 30 * DAY_MS).toISOString();
    if (dueAt > calendar.at(-21, 0)) promise({ treatment, amount: owed(treatment) }, at, dueAt);
  };

  /** Leaves money with the clinic, and has later treatments paid out of it. */
  const ahead = () => {
    let credit = 0;
    return ({ treatment, at, isLast }: Visit) => {
      const part = { treatment, amount: owed(treatment) };
      if (!isLast || part.amount <= 0) return;
      treatment.paid.push({ at, amount: part.amount });
      const payment = { at, paidIn: country.currency, recordedBy };
      const price = convert(part.amount, treatment.currency, country.currency, at);
      if (credit >= price) {
        credit = roundToCents(credit - price);
        const applied = { ...rowOf(part), kind: 'patient_credit_applied_to_treatment' } as const;
        cashBook.payTogether('credit_settlement', [applied], payment);
        return;
      }
      const deposit = draft.price(50 * random.whole(1, 3), country.currency, at);
      credit += deposit;
      const kept = { kind: 'paid_by_patient_as_credit', patient_profile_id: treatment.patient.id } as const;
      const rows = [rowOf(part), { ...kept, amount: deposit, currency: country.currency } as const];
      cashBook.pay('patient_payment', rows, { ...payment, notes: 'الباقي رصيد للمريض' });
    };
  };

  for (const patient of patients) {
    const manner = random.whole(1, 100);
    const leave = manner <= 65 ? promptly : manner <= 82 ? byParts : manner <= 90 ? slowly : ahead();
    for (const visit of visitsOf(patient)) leave(visit);
    yield;
  }
}
