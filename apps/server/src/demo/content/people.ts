import type { Enum } from '@quorvelane/domain/enums';

export type Person = { first_name: string; last_name: string; gender: Enum<'user_gender'> };
export type KnownPatient = Person & { id?: string; phones: readonly string[]; note?: string };

export type Colleague = Person & {
  key: string;
  roles: readonly Enum<'user_organization_roles'>[];
  signsIn?: true;
  hasLeft?: true;
};

export const TEAM: readonly Colleague[] = [
  { key: 'owner', first_name: 'رنا', last_name: 'الحلبي', gender: 'f', roles: ['owner', 'doctor'], signsIn: true },
  { key: 'doctor', first_name: 'سامر', last_name: 'عيد', gender: 'm', roles: ['doctor'], signsIn: true },
  { key: 'assistant', first_name: 'هدى', last_name: 'منصور', gender: 'f', roles: ['assistant'], signsIn: true },
  { key: 'second-doctor', first_name: 'فادي', last_name: 'خوري', gender: 'm', roles: ['doctor'] },
];

export const RECEPTIONIST: Colleague = {
  key: 'receptionist',
  first_name: 'سلمى',
  last_name: 'الرفاعي',
  gender: 'f',
  roles: ['assistant'],
  signsIn: true,
};

/** The first patients: between them, every way in which a name or a number may surprise a screen or a search. */
export const FIRST_PATIENTS: readonly [KnownPatient, ...KnownPatient[]] = [
  { first_name: 'محمّد', last_name: 'الخطيب', gender: 'm', phones: ['+963933214587'], note: 'حسّاس للبنسلين' },
  { first_name: 'أحمد', last_name: 'العلي', gender: 'm', phones: ['+963944120365', '+963112284190'] },
  { first_name: 'احمد', last_name: 'العلي', gender: 'm', phones: ['+963988417720'] },
  { first_name: 'وائل', last_name: 'مدرسة', gender: 'm', phones: ['+963955630218'] },
  { first_name: 'هبة الله', last_name: 'السيّد', gender: 'f', phones: ['+963991745063'] },
  { first_name: 'عبد الرحمن', last_name: 'شيخ الأرض الحسيني الجزائري', gender: 'm', phones: ['+963936502841'] },
  { first_name: 'نور الهدى', last_name: 'أبو زيد', gender: 'f', phones: [], note: 'بلا هاتف، تُبلَّغ عبر جارتها أم كريم' },
  {
    first_name: 'زينب',
    last_name: 'الجبوري',
    gender: 'f',
    phones: ['+9647701234875'],
    note: 'مقيمة في بغداد، تأتي كل صيف',
  },
  { first_name: 'ليان', last_name: '', gender: 'f', phones: ['+963967318254'] },
];

export const MEN = [
  'محمّد',
  'أحمد',
  'احمد',
  'عبد الرحمن',
  'يوسف',
  'كريم',
  'أنس',
  'باسل',
  'عمر',
  'وليد',
  'فادي',
  'سامر',
  'وائل',
  'إياد',
  'محمد نور الدين',
  'مازن',
  'طارق',
  'حسّان',
  'رامي',
  'زياد',
  'عبدالله',
  'إبراهيم',
  'خالد',
  'ماهر',
  'جورج',
  'إلياس',
  'نزار',
  'هيثم',
  'بشّار',
  'غسان',
];
export const WOMEN = [
  'هبة الله',
  'ليان',
  'سميرة',
  'نور الهدى',
  'مريم',
  'رغد',
  'دعاء',
  'جنى',
  'تالا',
  'لينا',
  'رنا',
  'سارة',
  'آلاء',
  'إيمان',
  'أُميمة',
  'هدى',
  'سلمى',
  'ريم',
  'ديمة',
  'غادة',
  'نسرين',
  'سوسن',
  'ميّ',
  'لمى',
  'كارلا',
  'ربى',
  'شذى',
  'وفاء',
  'فاطمة الزهراء',
  'بتول',
];
export const FAMILIES = [
  'الخطيب',
  'السيّد',
  'قبّاني',
  'درويش',
  'الأحمد',
  'العلي',
  'حدّاد',
  'مصطفى',
  'الزعبي',
  'الشامي',
  'الصالح',
  'منصور',
  'الحسن',
  'البيطار',
  'العبد الله',
  'الحموي',
  'نجّار',
  'خوري',
  'مدرسة',
  'الحلبي',
  'أبو زيد',
  'القصّار',
  'الرفاعي',
  'شيخ الأرض',
  'الإدلبي',
  'عيد',
  'سلّوم',
  'الكيلاني',
  'المالح',
  'اليوسف',
];
export const PLACES = [
  'المزة، فيلات غربية',
  'المالكي',
  'أبو رمانة',
  'كفرسوسة',
  'ركن الدين',
  'باب توما',
  'جرمانا',
  'الميدان',
  'دمّر، مشروع دمّر',
  'قدسيا',
];
export const PATIENT_NOTES = [
  'حسّاس للبنسلين',
  'يتناول مميّعًا للدم، يُراجع طبيب القلب قبل القلع',
  'يفضّل المواعيد المسائية',
  'يخاف من الإبرة، تخدير موضعي سطحي أولًا',
  'سكّري مضبوط',
  'أرسله د. فادي خوري',
  'يُفضّل الاتصال به بعد الرابعة',
];
