import type { TextStyle } from 'react-native';

/** What a computer has for Arabic differs too much: the page's own fonts are always there. */
export const PREVIEW_FONT_FAMILY: string | undefined = 'var(--font-sans), sans-serif';
export const PREVIEW_BOLD: TextStyle = { fontFamily: 'var(--font-semibold), sans-serif' };
