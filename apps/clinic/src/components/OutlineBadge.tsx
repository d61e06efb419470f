import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';

const tones = {
  neutral: { box: 'border-outline-300', text: 'text-typography-600' },
  success: { box: 'border-success-300', text: 'text-success-800' },
  warning: { box: 'border-warning-300', text: 'text-warning-800' },
  error: { box: 'border-error-300', text: 'text-error-800' },
  info: { box: 'border-info-300', text: 'text-info-800' },
};

type Props = { tone?: keyof typeof tones; children: string; className?: string; testID?: string };

/** A word about the text before it, quieter than a `Badge`: what kind of thing it is, or that it is in order. */
export const OutlineBadge = ({ tone = 'neutral', children, className, testID }: Props) => (
  <View
    testID={testID}
    className={mergeClasses('min-h-5 shrink-0 justify-center rounded-full border px-2', tones[tone].box, className)}
  >
    <Text numberOfLines={1} className={mergeClasses('text-xs', tones[tone].text)}>
      {children}
    </Text>
  </View>
);
