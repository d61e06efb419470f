/*
 * Fills the made-up clinic's books with wallets, patient payments, expenses, lab bills, a payout
 * and transfers. Days count from today: 0 is today, negative days are past, and `calendar.at`
 * takes a day and the minutes after midnight. Rows go in through the draft's `add`, whose returned
 * id links later rows to earlier ones, so a payment group is added before its transactions. The
 * treatments come from the caller, and `addWalletMovements` needs the ids that `addWallets`
 * returns.
 */
import type { Catalogue } from './catalogue.ts';
import { EXPENSES, LAB_EXPENSES } from './content/catalogue.ts';
import type { Draft } from './draft.ts';
import type { Treatment } from './visits.ts';

type Wallets = { cashBox: string; bank: string };

const PAID_AT = 17 * 60;

/** The clinic's cash boxes beside those that each currency has by itself. */
export const addWallets = ({ add, clinicId }: Draft, memberId: string): Wallets => {
  const wallet = { organization_id: clinicId, currency: 'USD', created_by_member_id: memberId } as const;
  add('default_wallet_names', { organization_id: clinicId, currency: 'USD', name: 'صندوق الدولار' });
  add('default_wallet_names', { organization_id: clinicId, currency: 'SYP_adjusted2026', name: 'صندوق الليرة' });
  const cashBox = add('wallets', { ...wallet, name: 'الخزنة', kind: 'cash_box', sort_order: 0 });
  const bank = add('wallets', { ...wallet, name: 'حساب بنك بيمو', kind: 'bank_account', sort_order: 1 });
  add('wallet_bank_details', {
    wallet_id: bank,
    bank_name: 'بنك بيمو السعودي الفرنسي',
    account_holder: 'عيادة الياسمين',
  });
  return { cashBox, bank };
};

/** Patients pay: mostly all of it, sometimes a part, now and then too much, for two treatments at once, or in advance. */
export const addPatientPayments = (
  draft: Draft,
  treatments: readonly Treatment[],
  receivedBy: string,
  { byInstalments = false } = {},
) => {
  const { add, random, calendar, clinicId } = draft;
  // Adds one payment of a share of the price, rounded to cents: 0.7 of 45.55 becomes 31.89. A day
  // up to 0 counts as paid, while a later one leaves `paid_at` null and sets `due_at`, so it is
  // only a promise. `created_at` is held at today, because a promise can't have been entered in
  // the future. `values` is spread last and so overrides the fields above.
  const pay = (treatment: Treatment, share: number, day: number, values: object = {}) => {
    const paid_at = day <= 0 ? calendar.at(day, PAID_AT) : null;
    return add('transactions', {
      organization_id: clinicId,
      kind: 'paid_by_patient_to_organization',
      amount: Math.round(treatment.amount * share * 100) / 100,
      currency: treatment.currency,
      treatment_id: treatment.id,
      patient_profile_id: treatment.patientId,
      created_by_member_id: receivedBy,
      paid_at,
      due_at: paid_at ? null : calendar.at(day, PAID_AT),
      created_at: calendar.at(Math.min(day, 0), PAID_AT),
      ...values,
    });
  };

  let previous: Treatment | undefined;
  for (const treatment of treatments.filter(({ startDay }) => startDay <= 0)) {
    const day = treatment.endDay ?? treatment.startDay;
    // Draws up to 60 pay in full, up to 75 half, up to 78 a fifth too much, up to 84 in a group
    // and up to 88 from credit; above that nothing is paid. A draw of 80 without a previous
    // treatment in the same currency falls through to the credit case.
    const mood = random.whole(1, 100);
    if (mood <= 60) {
      // Many pay in pounds what is priced in dollars.
      const entered = treatment.currency === 'USD' && random.chance(0.2) ? 'SYP_adjusted2026' : null;
      // Instalments are a week apart and never later than today. With four parts, a treatment of
      // 100 on day -10 is paid as 25 on days -10 and -3, then twice 25 on day 0.
      const parts = byInstalments ? random.pick([1, 4]) : 1;
      for (let part = 0; part < parts; part++) {
        pay(treatment, 1 / parts, Math.min(day + part * 7, 0), { preferred_display_currency: entered });
      }
    } else if (mood <= 75) {
      pay(treatment, 0.5, treatment.startDay);
      // The day is in the future, so `pay` records the other half as due and not as paid.
      if (random.chance(0.4)) pay(treatment, 0.5, random.whole(3, 30));
    } else if (mood <= 78) pay(treatment, 1.2, day);
    else if (mood <= 84 && previous && previous.currency === treatment.currency) {
      const created_at = calendar.at(day, PAID_AT);
      // The group holds a single currency, as the condition above demands, and a single patient:
      // the previous treatment joins only if it is the same patient's. Otherwise the group has
      // just this treatment's 70 % and the advance, which names no treatment.
      const group = add('payment_groups', {
        organization_id: clinicId,
        kind: 'patient_payment',
        created_by_member_id: receivedBy,
        created_at,
      });
      const paidTogether = { payment_group_id: group, patient_profile_id: treatment.patientId };
      if (previous.patientId === treatment.patientId) pay(previous, 0.3, day, paidTogether);
      pay(treatment, 0.7, day, paidTogether);
      add('transactions', {
        organization_id: clinicId,
        kind: 'paid_by_patient_as_credit',
        amount: treatment.currency === 'USD' ? 20 : 2000,
        currency: treatment.currency,
        patient_profile_id: treatment.patientId,
        payment_group_id: group,
        created_by_member_id: receivedBy,
        paid_at: created_at,
        created_at,
      });
    } else if (mood <= 88) settleFromCredit(draft, treatment, day, receivedBy);
    // Set whatever the draw was, so a group can take in the treatment just before this one even if
    // that was already paid.
    previous = treatment;
  }
};

const settleFromCredit = (
  { add, calendar, clinicId }: Draft,
  { amount, currency, id, patientId }: Treatment,
  day: number,
  memberId: string,
) => {
  // Both rows share this amount, so the credit paid in is used up exactly by the treatment.
  const row = {
    organization_id: clinicId,
    amount,
    currency,
    patient_profile_id: patientId,
    created_by_member_id: memberId,
  };
  // The deposit comes three days before its use: for a treatment settled on day -5 it is dated day
  // -8. It names no treatment; only the second row ties the money to one.
  const deposited = calendar.at(day - 3, PAID_AT);
  add('transactions', { ...row, kind: 'paid_by_patient_as_credit', paid_at: deposited, created_at: deposited });
  const created_at = calendar.at(day, PAID_AT);
  const payment_group_id = add('payment_groups', {
    organization_id: clinicId,
    kind: 'credit_settlement',
    created_by_member_id: memberId,
    created_at,
  });
  const kind = 'patient_credit_applied_to_treatment';
  add('transactions', { ...row, kind, treatment_id: id, payment_group_id, paid_at: created_at, created_at });
};

/** Rent, wages, power and material, month by month. */
export const addExpenses = (
  { add, random, calendar, firstDay, clinicId }: Draft,
  { expenseCategories }: Catalogue,
  memberId: string,
) => {
  // Only whole months count: a `firstDay` of -200 gives six, and month 0 is the latest.
  for (let month = 0; month < Math.floor(-firstDay / 30); month++) {
    for (const { name, amount, currency, perMonth } of EXPENSES) {
      for (let time = 0; time < perMonth; time++) {
        // Month 5 falls on days -150 to -175. The offset of at most 25 days stays within the 30 of
        // its month, so no expense is older than `firstDay`.
        const paid_at = calendar.at(-month * 30 - random.whole(0, 25), 13 * 60);
        // The amount varies by up to 15 % either way and is rounded to a whole number: 200 becomes
        // 170 to 230.
        add('transactions', {
          organization_id: clinicId,
          kind: 'paid_by_organization_as_expense',
          amount: Math.round(amount * (0.85 + random.whole(0, 30) / 100)),
          currency,
          expense_category_id: expenseCategories[name],
          created_by_member_id: memberId,
          paid_at,
          created_at: paid_at,
        });
      }
    }
  }
};

/** Labs are paid for what they finished; one of them got too much by mistake. */
export const addLabPayments = (
  { add, random, calendar, clinicId }: Draft,
  { expenseCategories }: Catalogue,
  treatments: readonly Treatment[],
  memberId: string,
) => {
  const finished = treatments.filter(({ lab }) => lab?.isDone);
  for (const [index, { id, patientId, lab, startDay }] of finished.entries()) {
    // The first finished work is always paid, since it carries the 15 too much; about a quarter of
    // the others stay unpaid. The check of `lab` is there for the types, as the filter has already
    // dropped treatments without one.
    if (!lab || (index > 0 && random.chance(0.25))) continue;
    // Paid 25 days after the start, but not in the future: a start on day -40 gives -15, one on
    // day -10 gives 0.
    const paid_at = calendar.at(Math.min(0, startDay + 25), 13 * 60);
    add('transactions', {
      organization_id: clinicId,
      kind: 'paid_by_organization_as_expense',
      amount: index === 0 ? lab.amount + 15 : lab.amount,
      currency: 'USD',
      expense_category_id: expenseCategories[LAB_EXPENSES[0]],
      lab_work_item_id: lab.itemId,
      treatment_id: id,
      patient_profile_id: patientId,
      created_by_member_id: memberId,
      paid_at,
      created_at: paid_at,
    });
  }
};

/** A doctor's share of a whole season, paid in one go. */
export const addPayout = (
  { add, calendar, clinicId }: Draft,
  treatments: readonly Treatment[],
  payeeId: string,
  memberId: string,
) => {
  // Only ended treatments in dollars count, because the rows below are written in USD, and 80 of
  // them at most.
  const earned = treatments
    .filter(({ doctor, endDay, currency }) => doctor.memberId === payeeId && endDay !== null && currency === 'USD')
    .slice(0, 80);
  const paid_at = calendar.at(-12, 18 * 60);
  const group = { organization_id: clinicId, created_by_member_id: memberId, created_at: paid_at };
  const payment_group_id = add('payment_groups', { ...group, kind: 'member_payout', notes: 'مستحقّات الموسم' });
  for (const { id, patientId, amount, doctor } of earned) {
    add('transactions', {
      ...group,
      kind: 'paid_by_organization_to_organization_member',
      amount: Math.round(amount * doctor.profitShare * 100) / 100,
      currency: 'USD',
      treatment_id: id,
      patient_profile_id: patientId,
      payee_organization_association_id: payeeId,
      payment_group_id,
      paid_at,
    });
  }
};

/** Money put in at the start, taken out since, and moved from the cash box to the bank. */
export const addWalletMovements = (
  { add, calendar, firstDay, clinicId }: Draft,
  { cashBox, bank }: Wallets,
  memberId: string,
) => {
  // Rows without a `wallet_id` belong to none of the wallets made here: the 3000 and the 40 name
  // no wallet, while the 1500 goes into the cash box.
  const row = { organization_id: clinicId, currency: 'USD', created_by_member_id: memberId } as const;
  const at = (day: number) => ({ paid_at: calendar.at(day, 18 * 60), created_at: calendar.at(day, 18 * 60) });
  add('transactions', {
    ...row,
    kind: 'added_to_organization_capital',
    amount: 3000,
    notes: 'رصيد افتتاحي',
    ...at(firstDay + 1),
  });
  add('transactions', {
    ...row,
    kind: 'added_to_organization_capital',
    amount: 1500,
    wallet_id: cashBox,
    ...at(firstDay + 1),
  });
  add('transactions', { ...row, kind: 'deducted_from_organization_capital', amount: 40, notes: 'فرق جرد', ...at(-95) });
  // These days are fixed while the opening money depends on `firstDay`, so the history has to
  // begin before day -201 for the cash box to be filled first. Three transfers of 300 then leave
  // 600 of its 1500.
  for (const day of [-200, -110, -35]) {
    const payment_group_id = add('payment_groups', {
      organization_id: clinicId,
      kind: 'wallet_transfer',
      notes: 'إيداع في البنك',
      created_by_member_id: memberId,
      created_at: at(day).created_at,
    });
    // Both legs share amount and group, so what leaves the cash box is what reaches the bank.
    const leg = { ...row, amount: 300, notes: 'إيداع في البنك', payment_group_id, transfer_group_id: payment_group_id };
    add('transactions', { ...leg, kind: 'transferred_out_of_wallet', wallet_id: cashBox, ...at(day) });
    add('transactions', { ...leg, kind: 'transferred_into_wallet', wallet_id: bank, ...at(day) });
  }
};
