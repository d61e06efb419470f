import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { Box } from './marquee';

export type MarqueeOptions = {
  /** What contains the documents, and the box that is drawn over them. */
  area: RefObject<View | null>;
  /** What the `testID` of a document's cell begins with; its id follows. */
  mark: string;
  isEnabled: boolean;
};

/**
 * Lets a mouse draw a box over documents, and tells which of them it touches. Returns the box, from the area's upper
 * left corner, while it is drawn. Fingers scroll instead, so phones never draw one.
 */
export const useMarqueeSelection = (_options: MarqueeOptions, _onHits: (ids: string[]) => void): Box | null => null;
