import type { TextStyle } from 'react-native';

/** Undefined is the phone's own font, in which messages are read. */
export const PREVIEW_FONT_FAMILY: string | undefined = undefined;
export const PREVIEW_BOLD: TextStyle = { fontWeight: '600' };
