import type { CountryPreset } from '@quorvelane/domain/countryPresets';
import { COUNTRY_PRESETS } from '@quorvelane/domain/countryPresets';
import type { Enum } from '@quorvelane/domain/enums';
import type { Random } from '../random.ts';
import { EXPENSES, type Expense } from './clinic.ts';
import { poundOn } from './currencies.ts';
import { FAMILIES, MEN, PLACES, WOMEN } from './people.ts';

type Currency = Enum<'Currency'>;
type Lab = { name: string; address: string; phones: readonly string[] };

/** All that a made-up clinic has from where it is. */
export type Country = Pick<CountryPreset, 'timezone' | 'locale' | 'intlLocale'> & {
  code: Enum<'country_code'>;
  /** The currency of prices. */
  currency: Currency;
  /** The currency in which many pay all the same, at that moment. */
  cashOn(instant: string): Currency;
  /** What people call the cash box of each currency. */
  cashBoxes: readonly (readonly [Currency, string])[];
  /** The least that is worth a way to the bank. */
  deposit: number;
  /** Some pay by phone. */
  mobileWallet?: { name: string; currency: Currency };
  bank: string;
  /** Made up, and of a form that the country has. */
  makeMobile(random: Random): string;
  makeLandline(random: Random): string;
  men: readonly string[];
  women: readonly string[];
  families: readonly string[];
  places: readonly string[];
  labs: readonly Lab[];
  /** They get no work: one is new and has no telephone yet, the other has closed. */
  idleLabs: readonly (Lab & { closedOn: number | null })[];
  expenses: readonly Expense[];
};

const presetOf = (code: Country['code']) => {
  const { timezone, locale, intlLocale } = COUNTRY_PRESETS[code] as CountryPreset;
  return { code, timezone, locale, intlLocale };
};

export const SYRIA: Country = {
  ...presetOf('SY'),
  currency: 'USD',
  cashOn: poundOn,
  cashBoxes: [
    ['USD', 'صندوق الدولار'],
    ['SYP_adjusted2026', 'صندوق الليرة'],
  ],
  deposit: 100,
  mobileWallet: { name: 'شام كاش', currency: 'SYP_adjusted2026' },
  bank: 'بنك بيمو السعودي الفرنسي',
  makeMobile: (random) =>
    `+9639${random.pick(['33', '44', '55', '66', '88', '91', '92', '99'])}${random.whole(100_000, 999_999)}`,
  makeLandline: (random) => `+96311${random.whole(2_000_000, 6_999_999)}`,
  men: MEN,
  women: WOMEN,
  families: FAMILIES,
  places: PLACES,
  labs: [
    { name: 'مخبر النور للتعويضات', address: 'دمشق، البرامكة', phones: ['+963112123456', '+963933550012'] },
    { name: 'مخبر الفن السنّي', address: 'دمشق، الحريقة', phones: ['+963112654321'] },
  ],
  idleLabs: [
    { name: 'مخبر ابتسامة الشام', address: 'دمشق، المزّة', phones: [], closedOn: null },
    { name: 'مخبر الأندلس', address: 'دمشق، باب توما', phones: ['+963115412300'], closedOn: -150 },
  ],
  expenses: EXPENSES,
};

/** What countries other than Syria have in common: one currency, and a bill for electricity instead of a generator. */
const withOneCurrency = (currency: Currency, cashBox: string, deposit: number) => ({
  currency,
  cashOn: () => currency,
  cashBoxes: [[currency, cashBox]] as const,
  deposit,
  bank: 'مصرف الواحة',
  expenses: EXPENSES.map((expense) =>
    expense.name === 'كهرباء وماء' ? { ...expense, notes: 'فاتورة الشهر' } : expense,
  ),
});

/** Makes up numbers with many zeros in a row, which are assigned last: no country reserves any for fiction. */
const startingWith = (prefix: string) => (random: Random) =>
  `${prefix}${String(random.whole(0, 9999)).padStart(4, '0')}`;

const labsIn = (city: string, [first, second, third]: readonly [string, string, string], phone: string) => ({
  labs: [
    { name: 'مخبر النور للتعويضات', address: `${city}، ${first}`, phones: [`${phone}0101`] },
    { name: 'مخبر الفن السنّي', address: `${city}، ${second}`, phones: [`${phone}0102`] },
  ],
  idleLabs: [{ name: 'مخبر الابتسامة', address: `${city}، ${third}`, phones: [], closedOn: null }],
});

const GULF_PEOPLE = {
  men: ['محمد', 'عبدالله', 'فهد', 'سلطان', 'خالد', 'ناصر', 'فيصل', 'أحمد', 'سالم', 'راشد', 'ماجد', 'عبد العزيز'],
  women: ['نورة', 'سارة', 'فاطمة', 'موزة', 'شيخة', 'ريم', 'لطيفة', 'هند', 'منيرة', 'عائشة', 'مريم', 'العنود'],
};

export const EMIRATES: Country = {
  ...presetOf('AE'),
  ...withOneCurrency('AED', 'صندوق الدرهم', 1000),
  ...GULF_PEOPLE,
  makeMobile: startingWith('+97153000'),
  makeLandline: startingWith('+9714200'),
  families: ['المنصوري', 'الشامسي', 'المزروعي', 'الكعبي', 'النعيمي', 'الزعابي', 'الحمّادي', 'السويدي', 'البلوشي'],
  places: ['الجميرا', 'ديرة', 'البرشاء', 'القرهود', 'مردف', 'الخوانيج', 'ند الشبا'],
  ...labsIn('دبي', ['القرهود', 'ديرة', 'البرشاء'], '+9714200'),
};

export const SAUDI_ARABIA: Country = {
  ...presetOf('SA'),
  ...withOneCurrency('SAR', 'صندوق الريال', 1000),
  ...GULF_PEOPLE,
  makeMobile: startingWith('+96651900'),
  makeLandline: startingWith('+96611000'),
  families: ['العتيبي', 'القحطاني', 'الدوسري', 'الشهري', 'الغامدي', 'الحربي', 'المطيري', 'الزهراني', 'السبيعي'],
  places: ['العليا', 'الملز', 'النخيل', 'الياسمين', 'السليمانية', 'الروضة', 'حطين'],
  ...labsIn('الرياض', ['العليا', 'الملز', 'الروضة'], '+96611000'),
};

export const EGYPT: Country = {
  ...presetOf('EG'),
  ...withOneCurrency('EGP', 'صندوق الجنيه', 5000),
  makeMobile: startingWith('+20159000'),
  makeLandline: startingWith('+2022000'),
  men: ['محمد', 'محمود', 'مصطفى', 'كريم', 'عمرو', 'شريف', 'طارق', 'أحمد', 'إسلام', 'حسام', 'يوسف', 'مينا'],
  women: ['منى', 'دينا', 'ياسمين', 'شيماء', 'نهى', 'مروة', 'هبة', 'سلمى', 'آية', 'إيمان', 'نيفين', 'فاطمة'],
  families: ['السيد', 'النجار', 'الشناوي', 'عبد الرحمن', 'جابر', 'سليمان', 'رمضان', 'المصري', 'البدري', 'شوقي'],
  places: ['مدينة نصر', 'المعادي', 'الدقي', 'الزمالك', 'مصر الجديدة', 'حلوان', 'شبرا'],
  ...labsIn('القاهرة', ['الدقي', 'شبرا', 'المعادي'], '+2022000'),
};
