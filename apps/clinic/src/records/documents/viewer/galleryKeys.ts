import type { KeyPress } from '#/device/keyboard';
import type { GalleryCommand, KeyState } from './zoom/galleryControl';

/** `page` counts in reading direction: 1 is the next one. */
type KeyAction = GalleryCommand | { type: 'page'; by: 1 | -1 } | { type: 'end'; at: 'first' | 'last' };

const pans: Record<string, GalleryCommand> = {
  ArrowLeft: { type: 'pan', x: -1, y: 0 },
  ArrowRight: { type: 'pan', x: 1, y: 0 },
  ArrowUp: { type: 'pan', x: 0, y: -1 },
  ArrowDown: { type: 'pan', x: 0, y: 1 },
};

const zooms: Record<string, GalleryCommand> = {
  '+': { type: 'zoom', dir: 'in' },
  '-': { type: 'zoom', dir: 'out' },
  '0': { type: 'zoom', dir: 'reset' },
};
/** The same keys by their place on the keyboard (`code`), since on some layouts they type other characters. */
const zoomPlaces: Record<string, string> = { Equal: '+', Minus: '-', Digit0: '0' };

/** What a key does in the gallery. With Control, Command or Alt it is the browser's, as for enlarging the page. */
export const keyAction = (
  { key, code, ctrlKey, metaKey, altKey }: KeyPress,
  { handlesHorizontal, handlesVertical }: KeyState,
  isRtl: boolean,
): KeyAction | undefined => {
  if (ctrlKey || metaKey || altKey) return undefined;
  const isSideways = key === 'ArrowLeft' || key === 'ArrowRight';
  if (isSideways ? handlesHorizontal : handlesVertical && key in pans) return pans[key];
  if (isSideways) return { type: 'page', by: (key === 'ArrowLeft') === isRtl ? 1 : -1 };
  if (key === 'Home' || key === 'End') return { type: 'end', at: key === 'Home' ? 'first' : 'last' };
  return zooms[key] ?? zooms[zoomPlaces[code] ?? ''];
};
