/** Browsers measure well. */
export const ANDROID_TEXT_CUT_OFF_WORKAROUND = '';
