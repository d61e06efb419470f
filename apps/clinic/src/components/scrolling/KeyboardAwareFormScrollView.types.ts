/*
 * Limits the native and the web form scroller to the same props.
 */
import type { ScrollViewProps } from 'react-native';

export type KeyboardAwareFormScrollViewProps = Pick<
  ScrollViewProps,
  'children' | 'className' | 'contentContainerClassName'
>;
