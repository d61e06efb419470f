/*
 * Records the money that leaves the clinic: running costs and material, lab work, and the doctors'
 * parts. The generators share the treatments and change them on the way: expenses and lab payments
 * append to `spent`, and lab payments also set `paidAt`. Payouts read both, so they have to run
 * last, or doctors would get too much and treatments with lab work would count as unsettled. They
 * yield between batches, so the caller has to run them to the end.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import { MONTH } from './calendar.ts';
import type { CashBook, MoneyRow } from './cashBook.ts';
import type { Catalogue } from './catalogue.ts';
import { LAB_EXPENSES, MATERIAL, RENT } from './content/clinic.ts';
import { makeRound } from './content/currencies.ts';
import type { Draft, Drafting } from './draft.ts';
import type { Doctor, Sum, Treatment } from './treatments.ts';

/**
 * Times are compared as strings, so both sides need the same sortable format. A sum at exactly
 * `at` is included.
 */
const sumUntil = (sums: readonly Sum[], at: string) =>
  sums.reduce((total, sum) => (sum.at <= at ? total + sum.amount : total), 0);

/** Rent, wages, power and material month by month, and what single treatments used up. */
export function* addExpenses(
  draft: Draft,
  cashBook: CashBook,
  { expenseCategories }: Catalogue,
  treatments: readonly Treatment[],
  recordedBy: string,
): Drafting {
  const { calendar, convert, country, random, firstDay } = draft;
  // `firstDay` is negative. A clinic younger than a month still gets one month of expenses.
  const months = Math.max(1, Math.floor(-firstDay / MONTH));
  for (let month = 0; month < months; month++) {
    for (const { name, price, perMonth, isPaidInCash, notes } of country.expenses) {
      for (let time = 0; time < perMonth; time++) {
        // At least one day back, so month 0 falls on days -1 to -25 and nothing is dated today or
        // later.
        const at = calendar.at(-month * MONTH - random.whole(1, 25), 13 * 60);
        const currency = isPaidInCash ? country.cashOn(at) : country.currency;
        // Varies the price by up to 15 percent either way: 200 becomes 170 to 230 before
        // `draft.price` turns it into the currency.
        const amount = draft.price((price * random.whole(85, 115)) / 100, currency, at);
        const category = { expense_category_id: expenseCategories[name] };
        const row = { kind: 'paid_by_organization_as_expense', amount, currency, ...category } as const;
        cashBook.record(row, { at, paidIn: currency, recordedBy, notes });
      }
    }
  }
  // These bills are still ahead, so they are expected in the cash book instead of recorded as
  // paid.
  const toCome = [
    { ...RENT, day: 8, notes: 'إيجار الشهر القادم' },
    { ...MATERIAL, day: 2, notes: 'فاتورة المستودع' },
  ];
  const { currency } = country;
  for (const { name, price, day, notes } of toCome) {
    const amount = draft.price(price, currency, calendar.now);
    const bill = { amount, currency, expense_category_id: expenseCategories[name], notes } as const;
    const dates = { dueAt: calendar.at(day, 12 * 60), at: calendar.past(-2, 12 * 60) };
    cashBook.expect({ kind: 'paid_by_organization_as_expense', ...bill }, { ...dates, recordedBy });
  }

  for (const treatment of treatments) {
    const { id, currency, service, visits, units } = treatment;
    const [at] = visits;
    // Material counts as used at the first visit that has ended; until then a treatment costs
    // nothing.
    if (!service.material || !at) continue;
    // Three units at 4 dollars are 12 dollars, converted for the day of that visit.
    const amount = convert(service.material.price * units, 'USD', currency, at);
    treatment.spent.push({ at, amount });
    const links = { treatment_id: id, expense_category_id: expenseCategories[MATERIAL.name] };
    const row = { kind: 'paid_by_organization_as_expense', amount, currency, ...links } as const;
    cashBook.record(row, { at, paidIn: currency, recordedBy, notes: service.material.name });
  }
  yield;
}

/** Each month the labs get what they finished in the one before, and half of the newest work; some is forgotten. */
export function* addLabPayments(
  draft: Draft,
  cashBook: CashBook,
  { labIds, expenseCategories }: Catalogue,
  treatments: readonly Treatment[],
  recordedBy: string,
): Drafting {
  const { calendar, convert, country, random, firstDay } = draft;
  const finished = treatments.filter(({ lab }) => lab?.completedAt);
  for (let day = firstDay + MONTH; day <= -8; day += MONTH) {
    const at = calendar.at(day, 18 * 60);
    for (const labId of labIds) {
      // The chance comes last, so a random number is drawn only for work that is due; moving it
      // would change every number after it. Work that is passed over has no `paidAt` and comes up
      // again the next month.
      const due = finished.filter(
        ({ lab }) => lab?.labId === labId && !lab.paidAt && (lab.completedAt ?? '') < at && random.chance(0.95),
      );
      const rows = due.flatMap((treatment, index): MoneyRow[] => {
        const { id, lab, currency, patient } = treatment;
        if (!lab) return [];
        // Only the last of several items is halved. Of 100 due, 50 are paid, rounding aside, and
        // the other 50 stay in `lab.due`; without `paidAt` the item is found again by the next
        // run.
        const isHalf = due.length > 1 && index === due.length - 1;
        const amount = isHalf ? makeRound(lab.due / 2, lab.currency) : lab.due;
        lab.due -= amount;
        if (!isHalf) lab.paidAt = at;
        // `spent` is kept in the treatment's currency, which may differ from the lab's.
        treatment.spent.push({ at, amount: convert(amount, lab.currency, currency, at) });
        return [
          {
            kind: 'paid_by_organization_as_expense',
            amount,
            currency: lab.currency,
            expense_category_id: expenseCategories[LAB_EXPENSES.name],
            lab_work_item_id: lab.itemId,
            treatment_id: id,
            patient_profile_id: patient.id,
          },
        ];
      });
      const paidIn = random.chance(0.3) ? country.cashOn(at) : country.currency;
      if (rows.length > 0) cashBook.pay('lab_payment', rows, { at, paidIn, recordedBy, notes: 'تسوية الشهر' });
      yield;
    }
  }
}

/** A doctor's part of what patients paid, less their part of what the treatment cost the clinic. */
const shareOf = ({ doctor, paid, spent }: Treatment, at: string) =>
  Math.max(0, (sumUntil(paid, at) - sumUntil(spent, at)) * doctor.share);

/** How many of the newest treatments are paid in half, until the patient is content. */
const HALF_PAID = 2;
/** How many were paid too much the last time. */
const OVERPAID = 2;

/** Doctors get their part of the treatments that are finished and whose lab is paid, every so many days. */
export function* addPayouts(
  draft: Draft,
  cashBook: CashBook,
  treatments: readonly Treatment[],
  { memberId, paidEveryDays: everyDays }: Doctor,
  recordedBy: string,
): Drafting {
  const { aside, calendar, country, firstDay } = draft;
  // What earlier payouts gave for a treatment, to be taken off the doctor's part the next time.
  const paidOut = new Map<Treatment, number>();
  const rowOf = (treatment: Treatment, amount: number): MoneyRow => ({
    kind: 'paid_by_organization_to_organization_member',
    amount,
    currency: treatment.currency,
    treatment_id: treatment.id,
    payee_organization_association_id: memberId,
  });
  const open = new Set(treatments.filter(({ doctor, isDone }) => isDone && doctor.memberId === memberId));
  const isPaidMonthly = everyDays <= MONTH;
  // Half a year's dues at once would make this month one of losses.
  const lastPayout = isPaidMonthly ? -12 : -12 - 2 * MONTH;
  // Starts at the earliest day from which whole steps lead exactly to `lastPayout`. With
  // `firstDay` -100, a step of 30 and a last payout on -12, the days are -72, -42 and -12. If the
  // clinic opened after `lastPayout`, the start lies beyond it.
  for (let day = lastPayout - Math.floor((lastPayout - firstDay) / everyDays) * everyDays; day <= 0; day += everyDays) {
    const at = calendar.at(day, 19 * 60);
    const due = [...open].flatMap((treatment) => {
      const amount = roundToCents(shareOf(treatment, at) - (paidOut.get(treatment) ?? 0));
      // Unpaid lab work is treated as paid now, which is not before a payout in the past, so the
      // treatment waits.
      const isSettled = !treatment.lab || (treatment.lab.paidAt ?? calendar.now) < at;
      // Treatments that are skipped stay in `open` and are looked at again in the next round, when
      // the patient may have paid more.
      return (treatment.visits.at(-1) ?? '') > at || amount <= 0 || !isSettled ? [] : [{ treatment, amount }];
    });
    const rows = due.map(({ treatment, amount }, index) => {
      const { currency } = treatment;
      // Of five due treatments the last two are halved, of two only the second, and a single one
      // is paid in full. A treatment that already had a half isn't halved again; it gets the rest
      // and leaves `open`.
      const isHalf = index >= Math.max(1, due.length - HALF_PAID) && !paidOut.has(treatment);
      if (!isHalf) open.delete(treatment);
      // True only in the last round, for the first two rows. Halving takes precedence; otherwise
      // 100 becomes 120 before rounding.
      const isOverpaid = day + everyDays > 0 && index < OVERPAID;
      const paid = isHalf ? roundToCents(amount / 2) : isOverpaid ? makeRound(amount * 1.2, currency) : amount;
      // Replaces the earlier amount instead of adding to it. That is enough, because a second
      // payment closes the treatment and the entry isn't read again.
      paidOut.set(treatment, paid);
      return rowOf(treatment, paid);
    });
    const notes = isPaidMonthly ? 'مستحقّات الشهر' : 'مستحقّات الموسم';
    const paidIn = aside.chance(0.2) ? country.cashOn(at) : country.currency;
    if (rows.length > 0) cashBook.pay('member_payout', rows, { at, paidIn, recordedBy, notes });
    yield;
  }
}
