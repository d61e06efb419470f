/**
 * Ends a text that is as wide as its words: Android measures some Arabic ones too short, and cuts off their last
 * letter.
 */
export const ANDROID_TEXT_CUT_OFF_WORKAROUND = '\u200a';
