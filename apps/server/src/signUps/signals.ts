import { isolateLtr } from '@quorvelane/domain/arabic';
import { currencyLongName } from '@quorvelane/domain/currencyNames';
import { countryName } from '@quorvelane/domain/places/countryName';
import { detectCountryFromPhone, phoneSupportsReminders } from '@quorvelane/phone/phoneNumbers';
import type { ReviewSignal, RiskBand } from '@quorvelane/superadmin-db/signUpReviews';
import { isAppleRelay } from '../auth/contacts.ts';
import { isNonsense } from './isNonsense.ts';
import type { Content } from './readContent.ts';
import { BURST_SIZE, type Facts } from './readFacts.ts';
import type { Amount } from './sampleOf.ts';
import { MOST_NEIGHBOURS } from './signUps.ts';
import { isThrowaway } from './throwawayDomains.ts';

const number = new Intl.NumberFormat('ar-SY');
const sayAmount = ({ amount, currency }: Amount) => `${number.format(amount)} ${currencyLongName(currency, 'ar')}`;

const plurals = new Intl.PluralRules('ar');
type Nouns = Partial<Record<Intl.LDMLPluralRule, string>> & { other: string };
/** One and two are said without a number. */
const say = (count: number, nouns: Nouns): string => {
  const rule = plurals.select(count);
  const noun = nouns[rule] ?? nouns.other;
  return rule === 'one' || rule === 'two' ? noun : `${number.format(count)} ${noun}`;
};

const OTHERS = { one: 'حساب آخر', two: 'حسابان آخران', few: 'حسابات أخرى', many: 'حسابًا آخر', other: 'حساب آخر' };
const PATIENTS = { few: 'مرضى', many: 'مريضًا', other: 'مريض' };
const SECONDS = { one: 'ثانية واحدة', two: 'ثانيتين', few: 'ثوانٍ', other: 'ثانية' };
const DAYS = { one: 'يوم واحد', two: 'يومين', few: 'أيّام', many: 'يومًا', other: 'يوم' };
const MEMBERS = { one: 'عضو واحد', two: 'عضوان', few: 'أعضاء', many: 'عضوًا', other: 'عضو' };
const INVITES = { few: 'دعوات', other: 'دعوة' };
const NAMES_WITH_LINKS = {
  one: 'اسم فيه رابط',
  two: 'اسمان فيهما رابط',
  few: 'أسماء فيها روابط',
  many: 'اسمًا فيها روابط',
  other: 'اسم فيها روابط',
};

const sayOthers = (count: number) => say(count, OTHERS) + (count < MOST_NEIGHBOURS ? '' : ' على الأقلّ');

const sum = (contents: readonly Content[], column: 'patients' | 'typed' | 'links' | 'storedBytes') =>
  contents.reduce((total, content) => total + content[column], 0);

type Counted = 'unreal' | 'repeated' | 'impossibleBirths';
/** "٣٨ من ٤٠" for the clinic where it is worst, if there are enough patients and so large a share of them. */
const sayShare = (
  { contents }: Facts,
  counted: Counted,
  of: 'sampled' | 'typed',
  { atLeast, share }: { atLeast: number; share: number },
): string | undefined => {
  const worst = contents
    .filter((content) => content[of] >= atLeast && content[counted] >= share * content[of])
    .sort((a, b) => b[counted] - a[counted])[0];
  return worst && `${number.format(worst[counted])} من ${number.format(worst[of])}`;
};

const localPartOf = (email: string | null) => email?.slice(0, email.lastIndexOf('@')) ?? '';
const domainOf = (email: string | null) => email?.slice(email.lastIndexOf('@') + 1) ?? '';

/** Neither Arabic nor Latin, nor what Armenian, Syriac and Greek dentists of the region write. */
const FOREIGN_LETTERS = /(?!\p{sc=Arab}|\p{sc=Latn}|\p{sc=Armn}|\p{sc=Syrc}|\p{sc=Grek})\p{L}/u;

const largest = (amounts: readonly Amount[], factorOf: (amount: Amount) => number, from: number) =>
  amounts.filter((amount) => factorOf(amount) >= from).sort((a, b) => factorOf(b) - factorOf(a))[0];

const medianOf = (amounts: readonly Amount[], currency: string): number | undefined => {
  const list = amounts.filter((amount) => amount.currency === currency).map(({ amount }) => amount);
  return list.length < 5 ? undefined : list.sort((a, b) => a - b)[Math.floor(list.length / 2)];
};

/** 777777 or 12345, whatever zeros follow. */
const isPattern = ({ amount }: Amount): boolean => {
  const digits = String(amount).replace(/0+$/, '');
  return digits.length > 3 && (/^(\d)\1+$/.test(digits) || '123456789 987654321'.includes(digits));
};

const countNamesWithLinks = ({ links, contents }: Facts) => links + sum(contents, 'links');

const GIGABYTE = 1e9;

type Signal = {
  /** What it adds to the score; less than 0 speaks for a real clinic. */
  logOdds: number | ((facts: Facts) => number);
  /** What was observed, in a few words for the operator; nothing where there is nothing. Never a patient's name. */
  observe: (facts: Facts) => string | false | null | undefined;
  /** Names of patients stand behind it. */
  isOfNames?: true;
};

/**
 * All that is weighed. No two of them put an account on the list, except when both are grave: dentists sign up together
 * at a congress, share a line, write their clinic's name in Latin letters, try out the first day with made-up patients,
 * and bring thousands of contacts from a phone.
 */
const SIGNALS: Readonly<Record<string, Signal>> = {
  disposable_email_domain: {
    logOdds: 2.4,
    observe: ({ email }) =>
      email && isThrowaway(domainOf(email)) && `عناوين ${isolateLtr(domainOf(email))} مؤقّتة وتُحذف بعد وقت قصير`,
  },
  email_local_part_typed: {
    logOdds: 1,
    observe: ({ email }) =>
      !isAppleRelay(email ?? '') &&
      isNonsense(localPartOf(email)) &&
      `حروف بلا معنى في البريد: ${isolateLtr(localPartOf(email))}`,
  },
  normalized_email_collision: {
    // Whoever forgot an account opens a second one, not a fourth.
    logOdds: ({ others }) => (others.sameMailbox >= 3 ? 2 : 1.2),
    observe: ({ others: { sameMailbox } }) => sameMailbox > 0 && `${sayOthers(sameMailbox)} لصندوق البريد نفسه`,
  },
  phone_not_mobile: {
    logOdds: 0.6,
    observe: ({ phone }) => phone && !phoneSupportsReminders(phone) && `ليس رقم جوّال: ${isolateLtr(phone)}`,
  },
  country_disagreement: {
    logOdds: 0.4,
    observe: ({ phone, clinic }) => {
      const country = phone ? detectCountryFromPhone(phone) : undefined;
      if (!country || !clinic?.country || country === clinic.country) return undefined;
      return `الهاتف من ${countryName(country)} والعيادة في ${countryName(clinic.country)}`;
    },
  },
  ip_velocity: {
    // Hundreds of people may share the address of a mobile network, but they don't all come on one day.
    logOdds: ({ others }) => (others.sameAddressInDay >= 100 ? 3 : 1.4),
    observe: ({ others: { sameAddressInDay: count } }) =>
      count >= 4 && `${sayOthers(count)} من عنوان الشبكة نفسه خلال يوم`,
  },
  ip_shared_with_banned: {
    // One banned account says little about the others of a hospital or a mobile network.
    logOdds: ({ others }) => (others.bannedAtAddress >= 0.5 * others.sameAddressInMonth ? 1.4 : 0.4),
    observe: ({ others: { bannedAtAddress: count, sameAddressInMonth } }) =>
      count > 0 &&
      `حسابات محظورة من عنوان الشبكة نفسه: ${number.format(count)} من ${number.format(sameAddressInMonth)}`,
  },
  signup_burst: {
    // More than a lecture hall.
    logOdds: ({ others }) => (others.sameAddressInBurst >= 60 ? 2.4 : 0.8),
    observe: ({ others: { sameAddressInBurst: count } }) =>
      count >= BURST_SIZE && `${sayOthers(count)} من عنوان الشبكة نفسه خلال عشر دقائق`,
  },
  shared_user_agent: {
    logOdds: 0.4,
    observe: ({ others: { sameBrowserInBurst: count } }) =>
      count >= BURST_SIZE && `${sayOthers(count)} بالمتصفّح نفسه خلال عشر دقائق`,
  },
  fast_onboarding: {
    // Nobody types a name in five seconds.
    logOdds: ({ clinic }) => (clinic && clinic.secondsAfterSignUp < 5 ? 2.2 : 1.8),
    observe: ({ clinic }) =>
      clinic &&
      clinic.secondsAfterSignUp < 15 &&
      `أُنشئت العيادة بعد ${say(Math.max(1, clinic.secondsAfterSignUp), SECONDS)} من التسجيل`,
  },
  org_name_structural: {
    logOdds: 1.6,
    observe: ({ clinic }) => {
      if (!clinic) return undefined;
      const letters = clinic.name.match(/\p{L}/gu)?.length ?? 0;
      if (letters < 2) return letters ? 'في اسم العيادة حرف واحد' : 'لا حروف في اسم العيادة';
      return /(\p{L})\1{3}/u.test(clinic.name) && 'حرف واحد مكرّر أربع مرّات أو أكثر في اسم العيادة';
    },
  },
  org_name_gibberish: {
    logOdds: 2,
    observe: ({ clinic }) => clinic && isNonsense(clinic.name) && 'في اسم العيادة كلمة من حروف عشوائية',
  },
  org_name_script_incoherent: {
    logOdds: 1.2,
    observe: ({ clinic }) =>
      clinic?.country &&
      FOREIGN_LETTERS.test(clinic.name) &&
      `اسم العيادة بأحرف لا تُستعمل في ${countryName(clinic.country)}`,
  },
  patient_names_gibberish: {
    logOdds: 2.4,
    isOfNames: true,
    observe: (facts) => {
      const share = sayShare(facts, 'unreal', 'sampled', { atLeast: 6, share: 0.4 });
      return share && `أسماء مرضى من حروف عشوائية: ${share}`;
    },
  },
  patients_degenerate: {
    logOdds: 1.4,
    isOfNames: true,
    observe: (facts) => {
      const share = sayShare(facts, 'repeated', 'typed', { atLeast: 10, share: 0.6 });
      return share && `مرضى بأسماء مكرّرة: ${share}`;
    },
  },
  impossible_dates: {
    logOdds: 1.2,
    observe: (facts) => {
      const share = sayShare(facts, 'impossibleBirths', 'typed', { atLeast: 6, share: 0.3 });
      return share && `تواريخ ميلاد مستحيلة: ${share}`;
    },
  },
  patient_creation_burst: {
    logOdds: 2,
    observe: ({ contents }) => {
      const [most] = contents.toSorted((a, b) => b.perMinute - a.perMinute);
      if (!most || most.perMinute < 20) return undefined;
      const about = most.sampled < most.patients ? 'نحو ' : '';
      return `${about}${say(most.perMinute, PATIENTS)} أُضيفوا في دقيقة واحدة`;
    },
  },
  amount_above_platform_p999: {
    logOdds: 0.8,
    observe: ({ contents, commonAmounts }) => {
      const factorOf = ({ amount, currency }: Amount) => amount / (commonAmounts.get(currency) ?? Infinity);
      // A large clinic has some that lie a little above it.
      const found = largest(
        contents.flatMap(({ amounts }) => amounts),
        factorOf,
        3,
      );
      const usual = found && { ...found, amount: commonAmounts.get(found.currency) ?? 0 };
      return usual && `مبلغ ${sayAmount(found)}، وأعلى المبالغ المعتادة ${sayAmount(usual)}`;
    },
  },
  amount_above_org_median: {
    logOdds: 0.6,
    observe: ({ contents }) => {
      for (const { amounts } of contents) {
        const factorOf = ({ amount, currency }: Amount) => amount / (medianOf(amounts, currency) ?? Infinity);
        // The old Syrian pound and the new one differ by a hundred.
        const found = largest(amounts, factorOf, 1000);
        const median = found && medianOf(amounts, found.currency);
        if (median) return `مبلغ ${sayAmount(found)}، ووسيط مبالغ العيادة ${sayAmount({ ...found, amount: median })}`;
      }
      return undefined;
    },
  },
  amount_digit_pattern: {
    logOdds: 0.8,
    observe: ({ contents }) => {
      const amounts = contents.flatMap((content) => content.amounts);
      const count = amounts.filter(isPattern).length;
      return (
        count >= 3 &&
        count >= 0.3 * amounts.length &&
        `مبالغ من أرقام مكرّرة أو متتالية: ${number.format(count)} من ${number.format(amounts.length)}`
      );
    },
  },
  spam_text_in_content: {
    // One may be the clinic's own page.
    logOdds: (facts) => (countNamesWithLinks(facts) >= 5 ? 3.4 : 2.6),
    observe: (facts) => countNamesWithLinks(facts) > 0 && say(countNamesWithLinks(facts), NAMES_WITH_LINKS),
  },
  invite_fanout: {
    logOdds: 1,
    observe: ({ openInvites }) => openInvites >= 20 && `${say(openInvites, INVITES)} لم يقبلها أحد`,
  },
  storage_abuse: {
    logOdds: 1.4,
    observe: ({ contents }) => {
      const bytes = sum(contents, 'storedBytes');
      return (
        bytes >= 2 * GIGABYTE &&
        sum(contents, 'patients') < 5 &&
        `ملفّات حجمها ${number.format(Math.floor(bytes / GIGABYTE))} غيغابايت، وأقلّ من خمسة مرضى`
      );
    },
  },
  zero_content: {
    logOdds: 0.4,
    observe: ({ hoursOld, isEmployed, clinic, contents }) => {
      if (hoursOld < 48 || isEmployed || sum(contents, 'patients') > 0) return undefined;
      return clinic ? 'لا مرضى في العيادة بعد يومين أو أكثر' : 'لا عيادة بعد يومين أو أكثر من التسجيل';
    },
  },

  phone_verified: {
    logOdds: -1,
    observe: ({ phone, hasProvenPhone }) =>
      phone && hasProvenPhone && phoneSupportsReminders(phone) && 'رقم جوّال أُكّد برمز',
  },
  sessions_multiple_days: {
    logOdds: -1,
    observe: ({ activeDays }) => activeDays >= 2 && `استُعمل الحساب في ${say(activeDays, DAYS)}`,
  },
  invite_accepted: {
    logOdds: -1.2,
    observe: ({ joinedMembers }) => joinedMembers > 0 && `انضمّ ${say(joinedMembers, MEMBERS)} بدعوة`,
  },
  profile_complete: {
    logOdds: -0.4,
    observe: ({ isNamed, clinic }) => isNamed && clinic?.city && 'الاسم الكامل ومدينة العيادة معروفان',
  },
  appointments_spread: {
    logOdds: -1,
    observe: ({ contents }) => {
      const days = new Set(contents.flatMap(({ appointmentDays }) => appointmentDays)).size;
      return days >= 4 && `مواعيد في ${say(days, DAYS)}`;
    },
  },
};

/** Of a hundred who open an account, about two are not who they say. */
const PRIOR = -4;
/** From log odds of 0 on, an account is more likely made up than not; from 2.2 on, nine times as likely. */
const ELEVATED = 0;
const HIGH = 2.2;
const IN_HEADLINE = 2;
/** These signals come from the same neighbours: a headline has room for one of them. */
const OF_NEIGHBOURS = ['ip_velocity', 'signup_burst', 'shared_user_agent'];

export type Score = { logOdds: number; band: RiskBand; headline: string | null; signals: ReviewSignal[] };

/** The gravest signals first. */
export const judge = (facts: Facts): Score => {
  const signals = Object.entries(SIGNALS)
    .flatMap(([id, { logOdds, observe, isOfNames }]): ReviewSignal[] => {
      const evidence = observe(facts);
      if (!evidence) return [];
      const weight = typeof logOdds === 'number' ? logOdds : logOdds(facts);
      return [{ id, logOdds: weight, evidence, ...(isOfNames && { detail: { sampleWithheld: true } }) }];
    })
    .sort((a, b) => b.logOdds - a.logOdds);
  // Sums of tenths are not exact.
  const logOdds = Math.round(signals.reduce((total, signal) => total + signal.logOdds, PRIOR) * 10) / 10;
  const ofNeighbours = signals.find(({ id }) => OF_NEIGHBOURS.includes(id));
  const headline = signals
    .filter((signal) => signal.logOdds > 0 && (signal === ofNeighbours || !OF_NEIGHBOURS.includes(signal.id)))
    .slice(0, IN_HEADLINE)
    .map(({ evidence }) => evidence)
    .join('، و');
  const band = logOdds >= HIGH ? 'high' : logOdds >= ELEVATED ? 'elevated' : 'low';
  return { logOdds, band, headline: headline || null, signals };
};
