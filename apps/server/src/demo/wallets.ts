/*
 * Sets up a clinic's wallets and then moves money between them so that the books look lived in.
 * `addWallets` comes first, as its ids and `forPayment` decide where payments go;
 * `addWalletMovements` works on a cash book and reads from it what can be spared. Its order
 * matters: old pounds are exchanged first, then new pounds, and dollars are topped up and taken
 * away last, once the exchanged money is in the book.
 */
import { MONTH } from './calendar.ts';
import type { CashBook, WalletKey } from './cashBook.ts';
import { NEW_POUND_SINCE, poundOn } from './content/currencies.ts';
import type { Currency, Draft } from './draft.ts';

export type Wallets = {
  safe: string;
  bank: string;
  mobile: string;
  /** The wallet that a payment goes to; null for the one that its currency has by itself. */
  forPayment(paidIn: Currency, at: string): string | null;
};

const MOBILE_SINCE = -200;

/** The clinic's wallets beside those that each currency has by itself. */
export const addWallets = ({ add, random, calendar, clinicId }: Draft, memberId: string): Wallets => {
  const wallet = { organization_id: clinicId, created_by_member_id: memberId };
  for (const [currency, name] of [
    ['USD', 'صندوق الدولار'],
    ['SYP_adjusted2026', 'صندوق الليرة'],
  ]) {
    add('default_wallet_names', { organization_id: clinicId, currency, name });
  }
  // Both the opening of the mobile wallet and the archiving of the old branch's cash box happen at
  // this moment.
  const mobileSince = calendar.at(MOBILE_SINCE, 9 * 60);
  const safe = add('wallets', { ...wallet, name: 'الخزنة', kind: 'cash_box', currency: 'USD', sort_order: 0 });
  const bank = add('wallets', { ...wallet, name: 'حساب البنك', kind: 'bank_account', currency: 'USD', sort_order: 1 });
  const mobile = add('wallets', {
    ...wallet,
    name: 'شام كاش',
    kind: 'digital',
    currency: 'SYP_adjusted2026',
    sort_order: 2,
    created_at: mobileSince,
  });
  const closed = { name: 'صندوق الفرع القديم', kind: 'other', currency: 'USD', sort_order: 3 };
  // The id is not kept, so no later movement here can use the archived wallet.
  add('wallets', { ...wallet, ...closed, archived_at: mobileSince });
  add('wallet_bank_details', { wallet_id: bank, bank_name: 'بنك بيمو السعودي الفرنسي', account_holder: 'رنا الحلبي' });
  return {
    safe,
    bank,
    mobile,
    // Timestamps are compared as text, which needs both in the same format. About a quarter of the
    // payments in new pounds since then go to the mobile wallet.
    forPayment: (paidIn, at) =>
      paidIn === 'SYP_adjusted2026' && at > mobileSince && random.chance(0.25) ? mobile : null,
  };
};

/**
 * Rounds towards minus infinity, also below zero: with a step of 100, 250 becomes 200 and -250
 * becomes -300.
 */
const roundDown = (amount: number, step: number) => Math.floor(amount / step) * step;

/** Money put in so that no wallet was ever empty, changed into dollars, and taken to the safe and the bank. */
export const addWalletMovements = (draft: Draft, cashBook: CashBook, wallets: Wallets, recordedBy: string): void => {
  const { calendar, firstDay } = draft;
  const atNoon = (day: number) => calendar.past(day, 12 * 60);
  // Starts one month after `from` and does not go past `to`. A span shorter than a month, or a
  // negative one, gives an empty list.
  const monthsBetween = (from: number, to: number) =>
    Array.from({ length: Math.floor((to - from) / MONTH) }, (_, month) => from + (month + 1) * MONTH);

  const fillUp = (currency: Currency, at: string, step: number) => {
    // A negative spare amount is a shortfall; otherwise nothing is put in.
    const missing = -cashBook.spareAt(currency, at);
    if (missing <= 0) return;
    // The two minus signs turn rounding down into rounding up, so the shortfall is covered in
    // full: 250 missing with a step of 100 adds 300.
    const row = { kind: 'added_to_organization_capital', amount: -roundDown(-missing, step), currency } as const;
    cashBook.record(row, { at, paidIn: currency, recordedBy, notes: 'رصيد افتتاحي' });
  };

  /** Once a month, most of what isn't needed before long. */
  const moveMonthly = (
    from: { wallet: WalletKey; currency: Currency; step: number },
    to: { walletId: string | null; currency: Currency },
    [start, end]: readonly [number, number],
    notes: string,
  ) => {
    const { wallet, currency, step } = from;
    for (const day of monthsBetween(start, end)) {
      const at = atNoon(day);
      // With a step of 100, a spare 1000 moves 700. A spare 250 gives 175, rounded to 100, which
      // is below two steps and is skipped.
      const amount = roundDown(cashBook.spareAt(wallet, at) * 0.7, step);
      if (amount < 2 * step) continue;
      // A currency's own wallet goes by the currency as its key and has no id, so the transfer
      // gets null.
      const walletId = wallet === currency ? null : wallet;
      cashBook.transfer({ walletId, amount, currency }, to, { at, recordedBy, notes });
    }
  };

  // Kept between the first day and 1, where 1 means that the new pound has not come yet. With a
  // first day of -400, a change on day -900 becomes -400 and one on day 20 becomes 1.
  const newPoundDay = Math.min(1, Math.max(firstDay, calendar.dayOf(NEW_POUND_SINCE)));
  const opening = calendar.at(firstDay, 9 * 60 + 45);
  const dollars = { walletId: null, currency: 'USD' } as const;
  const changed = 'صرف ليرات إلى دولار';
  if (poundOn(opening) === 'SYP') {
    fillUp('SYP', opening, 100_000);
    moveMonthly({ wallet: 'SYP', currency: 'SYP', step: 100_000 }, dollars, [firstDay, newPoundDay - 1], changed);
    const at = calendar.at(newPoundDay, 9 * 60);
    // Read after the monthly exchanges, so that the whole remainder is swapped and no old pounds
    // stay behind.
    const left = cashBook.balanceAt('SYP', at);
    if (newPoundDay <= 0 && left > 0) {
      const newPounds = { walletId: null, currency: 'SYP_adjusted2026' } as const;
      const notes = 'استبدال العملة القديمة';
      cashBook.transfer({ walletId: null, amount: left, currency: 'SYP' }, newPounds, { at, recordedBy, notes });
    }
  }
  if (newPoundDay <= 0) {
    const newPound = 'SYP_adjusted2026';
    // At 9:45, after the swap at 9:00, so the swapped money already counts towards what is needed.
    fillUp(newPound, calendar.at(newPoundDay, 9 * 60 + 45), 1000);
    moveMonthly({ wallet: newPound, currency: newPound, step: 1000 }, dollars, [newPoundDay, 0], changed);
    const own = { walletId: null, currency: newPound } as const;
    const notes = 'سحب من شام كاش';
    moveMonthly({ wallet: wallets.mobile, currency: newPound, step: 1000 }, own, [MOBILE_SINCE, 0], notes);
  }
  fillUp('USD', opening, 100);
  const fromDollars = { wallet: 'USD', currency: 'USD', step: 100 } as const;
  // Divides the time at an eighth before today: with a first day of -400, dollars go to the bank
  // until day -50 and to the safe after that.
  const lately = Math.floor(firstDay / 8);
  moveMonthly(fromDollars, { walletId: wallets.bank, currency: 'USD' }, [firstDay, lately], 'إيداع في البنك');
  moveMonthly(fromDollars, { walletId: wallets.safe, currency: 'USD' }, [lately, 0], 'إيداع في الخزنة');

  const counted = { paidIn: 'USD', recordedBy, notes: 'فرق جرد', walletId: wallets.safe } as const;
  // The same 5 dollars are added on day -20 and deducted on day -5, so the two corrections of the
  // safe cancel out.
  const difference = { amount: 5, currency: 'USD' } as const;
  cashBook.record({ ...difference, kind: 'added_to_organization_capital' }, { ...counted, at: atNoon(-20) });
  cashBook.record({ ...difference, kind: 'deducted_from_organization_capital' }, { ...counted, at: atNoon(-5) });
};
