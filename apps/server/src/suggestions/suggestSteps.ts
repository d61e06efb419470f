import { foldText } from '@quorvelane/domain/arabic';

export type StepSuggestion = {
  name: string;
  description: string | null;
  default_duration_minutes: number;
  sort_order: number;
};

type UsualStep = readonly [name: string, minutes: number, description?: string];

/** The usual steps of services whose names contain one of the words, which are folded. */
const USUAL: readonly { words: readonly string[]; steps: readonly UsualStep[] }[] = [
  {
    words: ['لبيه', 'عصب', 'اعصاب', 'قناه', 'اقنيه', 'canal', 'canals'],
    steps: [
      ['فتح الحجرة وتحديد الطول', 60, 'مع صورة ذروية'],
      ['تحضير الأقنية وتعقيمها', 60],
      ['حشو الأقنية', 45, 'مع صورة بعد الحشو'],
    ],
  },
  {
    words: ['تاج', 'تيجان', 'crown', 'crowns'],
    steps: [
      ['تحضير السن وأخذ الطبعة', 60, 'مع تاج مؤقّت'],
      ['تجربة التاج', 30],
      ['تثبيت التاج', 30],
    ],
  },
  {
    words: ['زرعه', 'زرعات', 'زرع', 'زراعه', 'implant', 'implants'],
    steps: [
      ['زرع الجذر', 90],
      ['كشف الزرعة وأخذ الطبعة', 45, 'بعد اندماجها مع العظم'],
      ['تركيب التاج', 30],
    ],
  },
  {
    words: ['طقم', 'اطقم', 'بدله', 'denture', 'dentures'],
    steps: [
      ['الطبعة الأولية', 30],
      ['الطبعة النهائية', 45],
      ['تسجيل العضّة', 30],
      ['تجربة الأسنان على الشمع', 30],
      ['تسليم الطقم', 30],
    ],
  },
];

const GENERAL: readonly UsualStep[] = [
  ['فحص وخطّة العلاج', 30],
  ['المعالجة', 60],
  ['مراجعة', 15],
];

const wordsOf = (name: string) =>
  foldText(name)
    .split(/[^\p{L}]+/u)
    .map((word) => word.replace(/^(?:و?ال|لل)(?=..)/, ''));

/**
 * Stands in for a language model: what such a service usually takes, but for the steps that it has. The first word that
 * says something decides: "تاج على زرعة" is a crown.
 */
export const suggestSteps = (serviceName: string, existing: readonly string[]): StepSuggestion[] => {
  const known = wordsOf(serviceName).flatMap((word) => USUAL.filter(({ words }) => words.includes(word)));
  const taken = new Set(existing.map((name) => foldText(name).trim()));
  return (known[0]?.steps ?? GENERAL)
    .filter(([name]) => !taken.has(foldText(name)))
    .map(([name, minutes, description = null], index) => ({
      name,
      description,
      default_duration_minutes: minutes,
      sort_order: index,
    }));
};
