import { ScrollView } from 'react-native';
import type { KeyboardAwareFormScrollViewProps } from './KeyboardAwareFormScrollView.types';

/** In browsers, which keep the focused field visible by themselves, a plain scroller. */
export const KeyboardAwareFormScrollView = (props: KeyboardAwareFormScrollViewProps) => (
  <ScrollView keyboardShouldPersistTaps="handled" {...props} />
);
