/*
 * Resolves the bar's mode from the live window size and touch input, keeping the same object until
 * one of them changes.
 */
import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { useIsTouch } from '#/components/viewport';
import { resolveTabBarMode } from './resolveTabBarMode';

export const useTabBarMode = () => {
  const { width, height } = useWindowDimensions();
  const isTouch = useIsTouch();
  return useMemo(() => resolveTabBarMode({ width, height, isTouch }), [width, height, isTouch]);
};
