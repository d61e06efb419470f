import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { withUniwind } from 'uniwind';
import type { KeyboardAwareFormScrollViewProps } from './KeyboardAwareFormScrollView.types';

const Scrolling = withUniwind(KeyboardAwareScrollView);

/** A page that is one form: the field that is being written in stays above the keyboard. */
export const KeyboardAwareFormScrollView = (props: KeyboardAwareFormScrollViewProps) => (
  <Scrolling bottomOffset={24} keyboardShouldPersistTaps="handled" keyboardDismissMode="on-drag" {...props} />
);
