/*
 * Suggests up to five questions for a patient or treatment form from a fixed Arabic list, without
 * those that the form already has. Questions are compared by their folded words, and the order of
 * the list decides which come first. Nothing is kept between calls.
 */
import { foldText } from '@quorvelane/domain/arabic';

/**
 * Also the keys of USUAL: a new type doesn't compile until it has a list there.
 */
export type TemplateType = 'patient' | 'treatment';

/** Items of a questionnaire, as the application stores them. */
export type QuestionSuggestion = {
  text: string;
  type: string;
  required?: boolean;
  answerOption?: { valueCoding: { code: string; display: string } }[];
};

/** More at once would have to be read before the first could be kept. */
const MOST_AT_ONCE = 5;

/**
 * The code comes from the displayed text, with hyphens for spaces: 'ارتفاع الضغط' gets
 * 'ارتفاع-الضغط'. Rewording an answer therefore changes its code too.
 */
const options = (...displays: string[]) =>
  displays.map((display) => ({ valueCoding: { code: display.replace(/\s+/g, '-'), display } }));

/** What matters most comes first. */
const USUAL: Record<TemplateType, readonly QuestionSuggestion[]> = {
  patient: [
    { text: 'هل لديك حساسية من دواء؟', type: 'boolean', required: true },
    {
      text: 'هل لديك أمراض مزمنة؟',
      type: 'open-choice',
      answerOption: options('لا', 'السكّري', 'ارتفاع الضغط', 'مرض قلبي', 'الربو'),
    },
    { text: 'هل لديك دواء مميّع للدم؟', type: 'boolean', required: true },
    { text: 'ما أدويتك اليومية؟', type: 'text' },
    { text: 'هل يوجد حمل حاليًا؟', type: 'choice', answerOption: options('لا', 'نعم', 'لا ينطبق') },
    { text: 'هل حدث نزف طويل بعد قلع سن أو جراحة؟', type: 'boolean' },
    { text: 'هل سبّب لك التخدير الموضعي مشكلة من قبل؟', type: 'boolean' },
    { text: 'هل لديك مرض معدٍ، مثل التهاب الكبد؟', type: 'boolean' },
    { text: 'التدخين', type: 'choice', answerOption: options('لا', 'أحيانًا', 'يوميًا') },
    { text: 'آخر زيارة لطبيب أسنان', type: 'date' },
    { text: 'ما سبب زيارتك اليوم؟', type: 'text' },
    { text: 'هل تنزف لثتك عند التنظيف؟', type: 'boolean' },
    { text: 'هل لديك خوف من علاج الأسنان؟', type: 'choice', answerOption: options('لا', 'قليلًا', 'كثيرًا') },
  ],
  treatment: [
    { text: 'الشكوى الرئيسية', type: 'text', required: true },
    { text: 'نوع الألم', type: 'choice', answerOption: options('لا ألم', 'حادّ', 'نابض', 'مستمرّ') },
    { text: 'ما يثير الألم', type: 'open-choice', answerOption: options('البارد', 'الساخن', 'الحلو', 'المضغ') },
    { text: 'حيوية السن', type: 'choice', answerOption: options('حيّ', 'متموّت', 'غير محدّد') },
    { text: 'التشخيص', type: 'text', required: true },
    { text: 'ألم عند القرع', type: 'boolean' },
    { text: 'عمق الجيب (مم)', type: 'integer' },
    { text: 'حركة السن', type: 'choice', answerOption: options('لا حركة', 'درجة أولى', 'درجة ثانية', 'درجة ثالثة') },
    { text: 'انتفاخ أو ناسور', type: 'boolean' },
    { text: 'ما يظهر في الصورة الشعاعية', type: 'text' },
    { text: 'خطّة العلاج', type: 'text' },
  ],
};

/**
 * Reduces a question to its letters and digits, with one space between words, so punctuation and
 * spacing don't count in a comparison. Text without any gives undefined, which equals no usual
 * question. Reworded questions count as different.
 */
const wordsOf = (text: string) =>
  foldText(text)
    .match(/[\p{L}\p{N}]+/gu)
    ?.join(' ');

/** Stands in for a language model: what such a form usually asks, but for the questions that it has. */
export const suggestQuestions = (formType: TemplateType, existing: readonly string[]): QuestionSuggestion[] => {
  const taken = new Set(existing.map(wordsOf));
  // Filters before it cuts, so taken questions make room for later ones: a patient form with the
  // first two gets the third to the seventh. Fewer than five come back near the end of the list,
  // and none when all are taken. The objects are those of USUAL itself, so callers must not change
  // them.
  return USUAL[formType].filter(({ text }) => !taken.has(wordsOf(text))).slice(0, MOST_AT_ONCE);
};
