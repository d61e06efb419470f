import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { withUniwind } from 'uniwind';
import type { KeyboardAwareFormScrollViewProps } from './KeyboardAwareFormScrollView.types';

const Scrolling = withUniwind(KeyboardAwareScrollView);

/** The scroller of a page that is one form: it keeps the focused field above the keyboard. */
export const KeyboardAwareFormScrollView = (props: KeyboardAwareFormScrollViewProps) => (
  <Scrolling bottomOffset={24} keyboardShouldPersistTaps="handled" keyboardDismissMode="on-drag" {...props} />
);
