/** Only Android needs something there. */
export const ANDROID_TEXT_CUT_OFF_WORKAROUND = '';
