/** Where in the mouth a service is done. */
export type ToothPlace = 'front' | 'back' | 'any' | 'wisdom' | 'milk';

export type Service = {
  /** What it is called in the catalogue that all clinics share, which has it, too: the clinic hides that one. */
  base?: string;
  name: string;
  category: string;
  /** In US dollars; of a tooth when it is done `perTooth`. */
  price: number;
  place?: ToothPlace;
  perTooth?: true;
  minutes: number;
  /** How often it is done, compared with the others. */
  weight: number;
  /** One visit unless said otherwise, some days or weeks apart. */
  visits?: number;
  daysBetween?: readonly [number, number];
  steps?: readonly string[];
  /** The lab's work that it needs, and what the lab takes for it, in US dollars; some bill in what people pay with. */
  lab?: { service: string; price: number; isBilledInCash?: true };
  /** What it uses up, in US dollars. */
  material?: { name: string; price: number };
  adultsOnly?: true;
};

export const SERVICES: readonly Service[] = [
  {
    base: 'Consultation',
    name: 'معاينة واستشارة',
    category: 'تشخيص',
    price: 10,
    minutes: 20,
    weight: 10,
  },
  { base: 'Panoramic X-ray', name: 'صورة بانوراما', category: 'تشخيص', price: 15, minutes: 15, weight: 4 },
  { base: 'Scaling and polishing', name: 'تنظيف وتلميع', category: 'وقاية', price: 25, minutes: 30, weight: 14 },
  { base: 'Fluoride treatment', name: 'علاج وقائي بالفلورايد', category: 'وقاية', price: 15, minutes: 20, weight: 3 },
  {
    base: 'Composite filling',
    name: 'حشوة تجميلية كمبوزيت',
    category: 'ترميم',
    price: 30,
    place: 'any',
    perTooth: true,
    minutes: 45,
    weight: 24,
  },
  {
    base: 'Root canal treatment',
    name: 'معالجة لبّية',
    category: 'لبّية',
    price: 60,
    place: 'any',
    perTooth: true,
    minutes: 60,
    weight: 14,
    visits: 2,
    steps: ['فتح الحجرة وتحديد الطول', 'تحضير الأقنية وحشوها'],
  },
  {
    base: 'Zirconia crown',
    name: 'تاج زيركون',
    category: 'تعويضات',
    price: 140,
    place: 'back',
    perTooth: true,
    minutes: 60,
    weight: 8,
    visits: 3,
    steps: ['تحضير وطبعة', 'تجربة', 'تثبيت'],
    lab: { service: 'تاج زيركون', price: 35 },
  },
  {
    base: 'Porcelain bridge, three units',
    name: 'جسر ثلاثي خزفي',
    category: 'تعويضات',
    price: 240,
    place: 'back',
    minutes: 60,
    weight: 2,
    visits: 3,
    lab: { service: 'جسر خزف معدني، ثلاث قطع', price: 54 },
  },
  {
    base: 'Full denture',
    name: 'طقم أسنان كامل',
    category: 'تعويضات',
    price: 250,
    minutes: 45,
    weight: 2,
    visits: 4,
    lab: { service: 'طقم كامل أكريل', price: 70, isBilledInCash: true },
    adultsOnly: true,
  },
  {
    base: 'Simple extraction',
    name: 'قلع سن بسيط',
    category: 'جراحة',
    price: 20,
    place: 'any',
    perTooth: true,
    minutes: 30,
    weight: 7,
  },
  {
    base: 'Surgical extraction of a wisdom tooth',
    name: 'قلع ضرس عقل جراحي',
    category: 'جراحة',
    price: 50,
    place: 'wisdom',
    perTooth: true,
    minutes: 60,
    weight: 4,
  },
  {
    base: 'Dental implant',
    name: 'زرعة سنّية',
    category: 'جراحة',
    price: 450,
    place: 'back',
    perTooth: true,
    minutes: 90,
    weight: 2,
    visits: 3,
    daysBetween: [30, 60],
    steps: ['غرس', 'كشف', 'تاج الزرعة'],
    material: { name: 'طقم زرعة', price: 95 },
  },
  {
    base: 'Laser whitening',
    name: 'تبييض أسنان بالليزر',
    category: 'تجميل',
    price: 150,
    minutes: 75,
    weight: 3,
    adultsOnly: true,
  },
  {
    base: 'Porcelain veneer',
    name: 'فينير خزفي',
    category: 'تجميل',
    price: 130,
    place: 'front',
    perTooth: true,
    minutes: 60,
    weight: 2,
    visits: 2,
    lab: { service: 'قشرة خزفية', price: 40 },
  },
  {
    base: 'Fixed metal braces',
    name: 'تقويم معدني ثابت',
    category: 'تقويم',
    price: 900,
    minutes: 30,
    weight: 2,
    visits: 9,
    daysBetween: [28, 42],
  },
  {
    base: 'Filling of a milk tooth',
    name: 'حشوة سن لبني',
    category: 'أطفال',
    price: 20,
    place: 'milk',
    perTooth: true,
    minutes: 30,
    weight: 14,
  },
  {
    base: 'Extraction of a milk tooth',
    name: 'قلع سن لبني',
    category: 'أطفال',
    price: 12,
    place: 'milk',
    perTooth: true,
    minutes: 20,
    weight: 8,
  },
  { name: 'واقية ليلية', category: 'وقاية', price: 60, minutes: 30, weight: 2, visits: 2, adultsOnly: true },
  { name: 'متابعة بعد الجراحة', category: 'جراحة', price: 5, minutes: 15, weight: 4 },
];

/** In the shared catalogue, but not done in the demonstration clinic: name there, Arabic name. */
export const OTHER_SHARED_SERVICES = [
  ['Amalgam filling', 'حشوة أملغم'],
  ['Ceramic inlay', 'ترميم بالإنليه الخزفي'],
  ['Porcelain crown', 'تاج خزفي'],
  ['Removable partial denture', 'طقم أسنان جزئي متحرك'],
  ['Clear aligners', 'تقويم شفاف'],
  ['Steel crown for a milk tooth', 'تلبيس معدني للأسنان اللبنية'],
  ['Space maintainer', 'حافظة مسافة'],
] as const;

export const TREATMENT_NOTES = [
  'تخدير موضعي، لا نزف.',
  'يحتاج صورة ذروية بعد ستّة أشهر.',
  'اللون A2 حسب الدليل.',
  'ألم خفيف عند القرع، وُصف مسكّن.',
  'شُرحت الخطّة للمريض ووافق عليها.',
];
