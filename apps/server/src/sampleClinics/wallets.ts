/*
 * Sets up the clinic's wallets and then moves money between them so that the balances look lived
 * in. `addWallets` comes first, as its ids are needed for payments and movements.
 * `addWalletMovements` works from what the cash book says is spare at a given time, so it belongs
 * after the payments that the wallets have to cover. Within it the order counts too: a wallet is
 * filled up before money is taken out of it.
 */
import { MONTH } from './calendar.ts';
import type { CashBook, WalletKey } from './cashBook.ts';
import { NEW_POUND_SINCE, poundOn } from './content/currencies.ts';
import type { Currency, Draft } from './draft.ts';

export type Wallets = {
  safe: string;
  bank: string;
  /** Not in every country. */
  mobile: string | null;
  /** The wallet that a payment goes to; null for the one that its currency has by itself. */
  forPayment(paidIn: Currency, at: string): string | null;
};

const MOBILE_SINCE = -200;

/** The clinic's wallets beside those that each currency has by itself. */
export const addWallets = (
  { add, random, calendar, clinicId, country }: Draft,
  memberId: string,
  accountHolder: string,
): Wallets => {
  const { bank: bankName, cashBoxes, currency, mobileWallet } = country;
  const wallet = { organization_id: clinicId, created_by_member_id: memberId };
  for (const [boxCurrency, name] of cashBoxes) {
    add('default_wallet_names', { organization_id: clinicId, currency: boxCurrency, name });
  }
  // Both the start of the mobile wallet and the end of the old cash box; payments up to then don't
  // go to the mobile one.
  const mobileSince = calendar.at(MOBILE_SINCE, 9 * 60);
  const safe = add('wallets', { ...wallet, name: 'الخزنة', kind: 'cash_box', currency, sort_order: 0 });
  const bank = add('wallets', { ...wallet, name: 'حساب البنك', kind: 'bank_account', currency, sort_order: 1 });
  const mobile = mobileWallet
    ? add('wallets', { ...wallet, ...mobileWallet, kind: 'digital', sort_order: 2, created_at: mobileSince })
    : null;
  const closed = { name: 'صندوق الفرع القديم', kind: 'other', currency, sort_order: 3 };
  add('wallets', { ...wallet, ...closed, archived_at: mobileSince });
  add('wallet_bank_details', { wallet_id: bank, bank_name: bankName, account_holder: accountHolder });
  return {
    safe,
    bank,
    mobile,
    // A quarter of the payments in the mobile wallet's currency go there. In a country without one
    // the comparison fails before a random number is drawn, and the result is null.
    forPayment: (paidIn, at) =>
      paidIn === mobileWallet?.currency && at > mobileSince && random.chance(0.25) ? mobile : null,
  };
};

/**
 * Rounds towards minus infinity, which `fillUp` uses to round a shortfall up: -2300 with a step of
 * 1000 gives -3000, so 3000 is put in.
 */
const roundDown = (amount: number, step: number) => Math.floor(amount / step) * step;

/**
 * Money put in so that no wallet was ever empty, changed into the clinic's own currency, and taken to the safe and the
 * bank.
 */
export const addWalletMovements = (draft: Draft, cashBook: CashBook, wallets: Wallets, recordedBy: string): void => {
  const { calendar, country, firstDay } = draft;
  const atNoon = (day: number) => calendar.past(day, 12 * 60);
  // The first day is a month after `from`. With a `MONTH` of 30, -100 to 0 gives -70, -40 and -10;
  // a span shorter than a month, or one that runs backwards, gives none.
  const monthsBetween = (from: number, to: number) =>
    Array.from({ length: Math.floor((to - from) / MONTH) }, (_, month) => from + (month + 1) * MONTH);

  const fillUp = (currency: Currency, at: string, step: number) => {
    // A negative spare amount is what the wallet would lack. If nothing is lacking, no row is
    // written.
    const missing = -cashBook.spareAt(currency, at);
    if (missing <= 0) return;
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
      // Of 10000 spare, 7000 are moved with a step of 1000. The amount is asked for anew each
      // month, and anything under two steps, negative ones included, is left alone.
      const amount = roundDown(cashBook.spareAt(wallet, at) * 0.7, step);
      if (amount < 2 * step) continue;
      // A wallet key is either a currency, for that currency's own wallet, or a wallet id. The
      // cash book's transfer takes null for the former.
      const walletId = wallet === currency ? null : wallet;
      cashBook.transfer({ walletId, amount, currency }, to, { at, recordedBy, notes });
    }
  };

  const opening = calendar.at(firstDay, 9 * 60 + 45);
  const main = { walletId: null, currency: country.currency };
  if (wallets.mobile) {
    // Kept between the first day and 1. The value 1 means that the new pound is still to come, and
    // the steps that check for `newPoundDay <= 0` are skipped.
    const newPoundDay = Math.min(1, Math.max(firstDay, calendar.dayOf(NEW_POUND_SINCE)));
    const changed = 'صرف ليرات إلى دولار';
    if (poundOn(opening) === 'SYP') {
      fillUp('SYP', opening, 100_000);
      // Ends the day before the changeover, so no monthly exchange of old pounds falls after the
      // rest has been swapped.
      moveMonthly({ wallet: 'SYP', currency: 'SYP', step: 100_000 }, main, [firstDay, newPoundDay - 1], changed);
      const at = calendar.at(newPoundDay, 9 * 60);
      // The whole remainder is swapped at 9:00, before new pounds are filled up at 9:45, so that
      // only what is still missing is added.
      const left = cashBook.balanceAt('SYP', at);
      if (newPoundDay <= 0 && left > 0) {
        const newPounds = { walletId: null, currency: 'SYP_adjusted2026' } as const;
        const notes = 'استبدال العملة القديمة';
        cashBook.transfer({ walletId: null, amount: left, currency: 'SYP' }, newPounds, { at, recordedBy, notes });
      }
    }
    if (newPoundDay <= 0) {
      const newPound = 'SYP_adjusted2026';
      fillUp(newPound, calendar.at(newPoundDay, 9 * 60 + 45), 1000);
      moveMonthly({ wallet: newPound, currency: newPound, step: 1000 }, main, [newPoundDay, 0], changed);
      const own = { walletId: null, currency: newPound } as const;
      const notes = 'سحب من شام كاش';
      moveMonthly({ wallet: wallets.mobile, currency: newPound, step: 1000 }, own, [MOBILE_SINCE, 0], notes);
    }
  }
  const { currency, deposit: step } = country;
  // Comes after the exchanges above, which pay into this currency's wallet and so can lower what
  // has to be put in.
  fillUp(currency, opening, step);
  const fromTill = { wallet: currency, currency, step };
  // For a first day of -800 this is -100: money goes to the bank up to then and to the safe
  // afterwards.
  const lately = Math.floor(firstDay / 8);
  moveMonthly(fromTill, { walletId: wallets.bank, currency }, [firstDay, lately], 'إيداع في البنك');
  moveMonthly(fromTill, { walletId: wallets.safe, currency }, [lately, 0], 'إيداع في الخزنة');

  // Two counting differences in the safe that cancel out: with a step of 1000, 50 are added on day
  // -20 and taken off on day -5.
  const counted = { paidIn: currency, recordedBy, notes: 'فرق جرد', walletId: wallets.safe };
  const difference = { amount: step / 20, currency };
  cashBook.record({ ...difference, kind: 'added_to_organization_capital' }, { ...counted, at: atNoon(-20) });
  cashBook.record({ ...difference, kind: 'deducted_from_organization_capital' }, { ...counted, at: atNoon(-5) });
};
