import { createElement } from 'react';

/**
 * Stands for react-native-svg in browsers: they draw these elements themselves, several times as fast as the package
 * makes them. What is drawn uses what both know: `transform` as a text, no presses.
 */
export const Circle = 'circle';
export const ClipPath = 'clipPath';
export const Defs = 'defs';
export const Ellipse = 'ellipse';
export const G = 'g';
export const Line = 'line';
export const LinearGradient = 'linearGradient';
export const Path = 'path';
export const Pattern = 'pattern';
export const Polygon = 'polygon';
export const Polyline = 'polyline';
export const Rect = 'rect';
export const Stop = 'stop';
export const Svg = ({ testID, ...props }) => createElement('svg', { ...props, 'data-testid': testID });
