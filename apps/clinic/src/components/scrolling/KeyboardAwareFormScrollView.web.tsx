import { ScrollView } from 'react-native';
import type { KeyboardAwareFormScrollViewProps } from './KeyboardAwareFormScrollView.types';

/** A browser keeps the field in sight by itself. */
export const KeyboardAwareFormScrollView = (props: KeyboardAwareFormScrollViewProps) => (
  <ScrollView keyboardShouldPersistTaps="handled" {...props} />
);
