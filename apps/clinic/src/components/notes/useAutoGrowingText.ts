import { useCallback, useState } from 'react';
import type { TextInputContentSizeChangeEvent } from 'react-native';

type Options = {
  /** Resets the height once it is empty: browsers don't report when a text becomes shorter. */
  text?: string;
  minHeight?: number;
  maxHeight?: number;
  initialHeight?: number;
};

/** The height of a box that grows with its text, up to a limit. */
export const useAutoGrowingText = ({ text, minHeight = 40, maxHeight = 160, initialHeight }: Options = {}) => {
  const clamp = useCallback(
    (height: number) => Math.min(Math.max(height, minHeight), maxHeight),
    [minHeight, maxHeight],
  );
  const [height, setHeight] = useState(() => clamp(initialHeight ?? minHeight));
  if (text === '' && height !== minHeight) setHeight(minHeight);
  const onContentSizeChange = useCallback(
    ({ nativeEvent }: TextInputContentSizeChangeEvent) => {
      const reported = nativeEvent.contentSize?.height;
      if (Number.isFinite(reported)) setHeight(clamp(reported));
    },
    [clamp],
  );
  return { height, onContentSizeChange };
};
