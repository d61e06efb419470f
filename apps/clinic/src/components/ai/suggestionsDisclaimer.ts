/** Stands beside whatever was suggested. The mark keeps the line right to left: it begins with a Latin name. */
export const AI_SUGGESTIONS_DISCLAIMER = '\u200fOrvitex ذكاء صناعيّ وقد يُخطئ. تحقّق من صحّة الاقتراحات بنفسك.';
