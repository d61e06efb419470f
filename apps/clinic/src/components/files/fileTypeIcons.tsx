/*
 * Gathers the icons for file types under one set of names. Some are passed on from the icon
 * library; the others are drawn here by `lettered`, which places letters from `LETTERS` below the
 * upper part of a sheet.
 */
import { Path } from 'react-native-svg';
import type { IconProps } from '../Icon';
import { LineDrawing } from '../icons/LineDrawing';

export { default as ImageX3ds } from 'lucide-react-native/icons/box';
export { default as Unknown } from 'lucide-react-native/icons/file';
export { default as AudioXGeneric } from 'lucide-react-native/icons/file-music';
export { default as TextPlain } from 'lucide-react-native/icons/file-text';
export { default as ImageXGeneric } from 'lucide-react-native/icons/image';
export { default as TextPresentation } from 'lucide-react-native/icons/presentation';
export { default as ImageSvgIcon } from 'lucide-react-native/icons/shapes';

/** SVG paths of letters, each 3 wide and 5 high, from its upper left corner. */
const LETTERS = {
  C: 'm3 1.3a1.5 1.5 0 0 0-3 .2v2a1.5 1.5 0 0 0 3 .2',
  D: 'v5h1a2 2 0 0 0 2-2v-1a2 2 0 0 0-2-2z',
  F: 'v5m0-5h3m-3 2.5h2.3',
  I: 'm1.5 0v5',
  L: 'v5h3',
  O: 'm1.5 0a1.5 1.5 0 0 1 1.5 1.5v2a1.5 1.5 0 0 1-3 0v-2a1.5 1.5 0 0 1 1.5-1.5z',
  P: 'v5m0-5h1.5a1.5 1.5 0 0 1 0 3h-1.5',
  R: 'v5m0-5h1.5a1.5 1.5 0 0 1 0 3h-1.5m1.4 0l1.6 2',
  S: 'm2.9.6c-.4-.4-.8-.6-1.4-.6a1.25 1.25 0 0 0 0 2.5h.1a1.25 1.25 0 0 1 0 2.5c-.6 0-1.1-.2-1.5-.6',
  T: 'h3m-1.5 0v5',
  X: 'l3 5m0-5l-3 5',
  Z: 'h3l-3 5h3',
};

/** The icon of a file type: a sheet of paper with its three letters. */
const lettered = (letters: string) => {
  // Letters start 5 units apart, at 5.5, 10.5 and 15.5, so the last ends at 18.5; they reach from
  // 16 down to 21, below the sheet's outline, which stops at 12. The cast hides a missing letter
  // from the type checker, so each one used must be in `LETTERS`.
  const path = [...letters]
    .map((letter, at) => `M${5.5 + at * 5} 16${LETTERS[letter as keyof typeof LETTERS]}`)
    .join('');
  return (props: IconProps) => (
    <LineDrawing {...props}>
      <Path d="M5 12V4a2 2 0 0 1 2-2h7l5 5v5M14 2v4a1 1 0 0 0 1 1h4" />
      <Path d={path} strokeWidth={1.5} />
    </LineDrawing>
  );
};

/**
 * Made once, when the module loads: a component created during a render would be mounted anew each
 * time.
 */
export const Pdf = lettered('PDF');
export const ApplicationMsexcel = lettered('XLS');
export const ApplicationMsword = lettered('DOC');
export const ApplicationMspowerpoint = lettered('PPT');
export const ApplicationRtf = lettered('RTF');
export const ApplicationZip = lettered('ZIP');
