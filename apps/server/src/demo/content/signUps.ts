/**
 * Lists made-up sign-ups as seen from the platform's side: some by a program, some by dentists.
 * `byProgram` fills in one shared address and browser for the first kind, and the others are
 * written out. Times are relative, in minutes before now or in seconds between steps, so the list
 * doesn't age.
 */
type Person = { email: string; phone?: string; address: string; browser: string; minutesAgo: number };

export type DemoSignUp = Person & {
  /** Set for people who have entered their name. */
  name?: readonly [first: string, last: string];
  /**
   * Left out for somebody who signed up and has opened no clinic, like the last entry. It doesn't
   * depend on `name`: the entries of `byProgram` have a clinic but no name.
   */
  clinic?: {
    name: string;
    /**
     * Empty in the entries that `byProgram` makes.
     */
    city: string;
    /** From the sign-up until the clinic is opened. */
    seconds: number;
    patients: readonly string[];
    secondsPerPatient: number;
  };
};

/**
 * In minutes, to match `minutesAgo`: `3 * DAY + 95` is 4415 minutes.
 */
const DAY = 24 * 60;

const PHONE = 'Mozilla/5.0 (Linux; Android 15; SM-A556B) AppleWebKit/537.36 Chrome/143.0.0.0 Mobile Safari/537.36';
const LAPTOP = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 Chrome/143.0.0.0 Safari/537.36';

/** From one machine, within ten minutes. */
const byProgram = (
  index: number,
  email: string,
  name: string,
  patients: string,
  times: { seconds: number; secondsPerPatient: number },
): DemoSignUp => ({
  email: `${email}@quickpost.test`,
  address: '203.0.113.77',
  browser: 'Mozilla/5.0 (X11; Linux x86_64) HeadlessChrome/139.0.0.0',
  minutesAgo: 200 - 2 * index,
  clinic: { name, city: '', patients: patients.split(' '), ...times },
});

/**
 * Goes with the two entries of `byProgram` that have one or two patients. They still share the
 * address and browser of the fast ones, so only the pace and the number of patients differ.
 */
const BY_HAND = { seconds: 70, secondsPerPatient: 25 };
const BY_PROGRAM = { seconds: 3, secondsPerPatient: 1 };

/**
 * Thirty words, split at single spaces into one patient each. The space that ends the first part
 * is needed: without it, the words on both sides of the join would become one name.
 */
const MANY_LATIN =
  'asdkjh qwezxc vbnmgf hgfdkj zxmcnv qpwoei dfgkjh wrtplk bvcxmn jhgfds kdjfhg zmxncb pqowix sdfkjw xcvbgh ' +
  'rtyfgh lkjhgq mznxbc fdsgjk qwrtzx cvbdfg hjklmw tgbnhy wsxedc rfvtgb yhnujm plmkoi gfdsxz nbvcqw ztrewq';
const MANY_ARABIC =
  'شسضصثق ضصقثفغ طظزذدغ ثقفغشض خحجصضث ضثصقشط ظطكمنض صضثشسق غفقثصض ذدزظطغ ضصثخحج شضصطظق ثصضقفش طكظذزض قثصضشس ' +
  'ضشصثطق غقثضصش ظضصثقف خجحضصث صثقضشغ';

/** Five that a program opened, and three of dentists, one of whom has not come far yet. */
export const SIGN_UPS: readonly DemoSignUp[] = [
  byProgram(0, 'asdkjh', 'asdkjh clinic', MANY_LATIN, BY_PROGRAM),
  byProgram(1, 'qwezxc81', 'qwezxc dental', MANY_LATIN.split(' ').reverse().join(' '), BY_PROGRAM),
  byProgram(2, 'dentalpro7731', 'Dental Pro 7731', MANY_ARABIC, BY_PROGRAM),
  byProgram(3, 'poi123', 'hgfdkj dent', 'qwezxc asdkjh', BY_HAND),
  byProgram(4, 'vbnmgf', 'عيادة شسضصثق', 'شسضصثق', BY_HAND),
  {
    email: 'dr.wael.khoury@demo.quorvelane.test',
    phone: '963944700101',
    address: '198.51.100.14',
    browser: LAPTOP,
    minutesAgo: 3 * DAY + 95,
    name: ['وائل', 'خوري'],
    clinic: {
      name: 'Khoury Dental Care',
      city: 'حمص',
      seconds: 240,
      patients: ['تجربة', 'test', 'مريض أول', 'سامر حدّاد', 'لينا'],
      secondsPerPatient: 50,
    },
  },
  {
    email: 'nadine.alhalabi@demo.quorvelane.test',
    phone: '963944700102',
    address: '198.51.100.52',
    browser: PHONE,
    minutesAgo: DAY + 310,
    name: ['نادين', 'الحلبي'],
    clinic: {
      name: 'عيادة الدكتورة نادين الحلبي',
      city: 'اللاذقية',
      seconds: 180,
      patients: ['هالة منصور', 'كرم العلي', 'رنا إسماعيل', 'يوسف ديب', 'سلاف حسن', 'بشار عيسى', 'ميساء يوسف'],
      secondsPerPatient: 600,
    },
  },
  {
    email: 'm.kanaan@demo.quorvelane.test',
    address: '198.51.100.90',
    browser: PHONE,
    minutesAgo: 2 * DAY + 130,
  },
];
