import type { TextStyle } from 'react-native';

/** On a phone a message is read in the phone's own font. */
export const PREVIEW_FONT_FAMILY: string | undefined = undefined;
export const PREVIEW_BOLD: TextStyle = { fontWeight: '600' };
