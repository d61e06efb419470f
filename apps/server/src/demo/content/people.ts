/*
 * Holds the fixed people of the demonstration clinic: its team, a receptionist, and the patients
 * who come first. The patients' tuple type promises at least one entry, so the first can be read
 * without a check for undefined.
 */
import type { Colleague, KnownPatient } from '../../sampleClinics/content/people.ts';

/**
 * The owner also has the doctor role, so three of the four treat patients. The last entry has no
 * `signsIn`, and the test of the demonstration clinic expects him to be the one member without a
 * picture.
 */
export const TEAM: readonly Colleague[] = [
  { key: 'owner', first_name: 'رنا', last_name: 'الحلبي', gender: 'f', roles: ['owner', 'doctor'], signsIn: true },
  { key: 'doctor', first_name: 'سامر', last_name: 'عيد', gender: 'm', roles: ['doctor'], signsIn: true },
  { key: 'assistant', first_name: 'هدى', last_name: 'منصور', gender: 'f', roles: ['assistant'], signsIn: true },
  { key: 'second-doctor', first_name: 'فادي', last_name: 'خوري', gender: 'm', roles: ['doctor'] },
];

/**
 * Has the same role as the team's assistant, so code that has to tell the two apart needs the key,
 * not the role.
 */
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
