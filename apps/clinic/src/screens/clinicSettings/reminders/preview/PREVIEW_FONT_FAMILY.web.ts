import type { TextStyle } from 'react-native';

/** The application's own font: the Arabic fonts of computers differ too much. */
export const PREVIEW_FONT_FAMILY: string | undefined = 'var(--font-sans), sans-serif';
export const PREVIEW_BOLD: TextStyle = { fontFamily: 'var(--font-semibold), sans-serif' };
