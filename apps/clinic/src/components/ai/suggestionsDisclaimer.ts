/** Shown beside all suggestions. It begins with a Latin name: the direction mark keeps the line right to left. */
export const AI_SUGGESTIONS_DISCLAIMER = '\u200fOrvitex ذكاء صناعيّ وقد يُخطئ. تحقّق من صحّة الاقتراحات بنفسك.';
