/** One message, so many minutes after the conversation began. */
type Line = { after: number; text: string; by?: 'assistant' | 'person'; hasPicture?: boolean };

/**
 * A line without `by` comes from the one who asks. The last line here is such a thank-you, so no
 * answer is left standing at the end.
 */
export const ANSWERED: readonly Line[] = [
  { after: 0, text: 'كيف أحصل على قائمة المرضى في ملف Excel؟' },
  {
    after: 1,
    by: 'assistant',
    text: 'من صفحة المرضى:\n1. فتح قائمة الخيارات.\n2. اختيار «تصدير» ثم Excel.\n\nويضم الملف ما تعرضه القائمة: تصفيتها أولًا تختصره.',
  },
  { after: 6, text: 'ممتاز، شكرًا لكم.' },
];

/**
 * Ends with two answers in a row, the first of them with the picture. The test of the
 * demonstration clinic looks for an open conversation with two unread answers and a picture on the
 * last message but one, so a line added at the end, or a picture moved, would break it.
 */
export const PRINTER: readonly Line[] = [
  { after: 0, text: 'مرحبًا، لا تُطبع قائمة المواعيد منذ الصباح.' },
  { after: 1, by: 'assistant', text: 'أهلًا دكتورة رنا. هل تظهر رسالة خطأ؟' },
  { after: 4, text: 'لا، تُفتح نافذة الطباعة ولا تخرج أي ورقة.' },
  {
    after: 21,
    by: 'person',
    text: 'شكرًا، وجدنا السبب. جرّبي ما يلي:\n- أعيدي تشغيل الطابعة.\n- اختاريها من القائمة التي في أعلى نافذة الطباعة، كما في الصورة.\n\nوهنا شرح الطباعة من المتصفح: https://support.google.com/chrome/answer/1069693?hl=ar',
    hasPicture: true,
  },
  { after: 22, by: 'person', text: 'هل تخرج الورقة الآن؟' },
];

/** A long conversation repeats these. */
export const SMALL_TALK: readonly (readonly [question: string, answer: string])[] = [
  ['صباح الخير، متى تُنشر الميزة الجديدة؟', 'صباح النور. نعمل عليها، وسيظهر الخبر في «ما الجديد؟».'],
  ['هل تصل التذكيرات إلى المرضى يوم الجمعة أيضًا؟', 'نعم، في كل يوم يسبق موعدًا.'],
  ['أضفنا طبيبًا جديدًا اليوم.', 'أهلًا به! صلاحياته في صفحته ضمن «الفريق الطبي»، وتتغيّر متى أردتم.'],
  ['عملنا ساعتين دون إنترنت، هل ضاع شيء؟', 'لا يضيع شيء:\n- ما سُجّل محفوظ على الجهاز.\n- ويُرسَل وحده عند عودة الشبكة.'],
  ['شكرًا', 'على الرحب والسعة.'],
];
